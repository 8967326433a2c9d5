import { isWebGLSupported } from "@/picture/filters/webgl";
import { Config } from "@/zirca/Config";

export { isWebGLSupported };

const config = new Config("composer");

/** Whether the retailer offers 3D previews, and the device can show them. */
export function isPreview3DAvailable(): boolean {
  return config.getBoolean("preview3D", false) && isWebGLSupported();
}

/** Of a file that comes with the application, such as "images/kitchen.hdr". */
export function getAssetUrl(path: string): string {
  return config.getString("assetsBaseUrl", "") + path;
}

/** Whether the definition has settings for the materials of its scene. */
export function isSceneProductDefinition(definition: { readonly sceneOptions?: unknown }): boolean {
  return definition.sceneOptions !== undefined && definition.sceneOptions !== null;
}
