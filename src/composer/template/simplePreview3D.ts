/*
 * Renders the views of a print model one after another and lays each image as a texture on the
 * meshes tagged with the index of the view. If the product is rotated, the meshes are turned first
 * and each new texture gets a quarter turn as well.
 */
import type { Scene } from "@babylonjs/core/scene";
import type { ViewModel2D } from "../model/ViewModel2D";
import { get3DEngine, getMeshTagValue, loadTexture } from "../preview3D/scene3DHelpers";

/** Pixels of the longer side. */
const TEXTURE_SIZE = 1024;

/** Puts the print views on the meshes of a product's scene that are tagged for them. */
export async function showPrintInScene(
  scene: Scene,
  printModel: ViewModel2D,
  rotated: boolean,
): Promise<void> {
  const { PBRMaterial, Tags } = get3DEngine();
  // Imported on demand, so the renderer is loaded only when a print is shown.
  const { ViewImageLoader } = await import("../rendering/image/ViewImageLoader");
  if (rotated) turnScene(scene);

  for (const [index, view] of printModel.getViews().entries()) {
    let meshes = scene.getMeshesByTags(`composition=${index}`);
    // Only the first view may fall back to the tag without an index; a later view without meshes
    // of its own is skipped before anything is rendered.
    if (meshes.length === 0 && index === 0) meshes = scene.getMeshesByTags("composition");
    if (meshes.length === 0) continue;

    const image = await ViewImageLoader.loadImage(view, {
      size: TEXTURE_SIZE,
      type: "image/webp+jpeg",
      noImageBitmap: true,
    });
    for (const mesh of meshes) {
      const { material } = mesh;
      // The scene's own texture tells how an image lies on the mesh.
      if (!(material instanceof PBRMaterial) || !material.albedoTexture) continue;
      const texture = await loadTexture(scene, image.src, Tags.MatchesQuery(mesh, "invert-y"));
      if (rotated) texture.wAng = -Math.PI / 2;
      texture.coordinatesIndex = material.albedoTexture.coordinatesIndex;
      texture.coordinatesMode = material.albedoTexture.coordinatesMode;
      // Assigned last, since the lines above still read the mapping from the old texture.
      material.albedoTexture = texture;
    }
  }
}

function turnScene(scene: Scene): void {
  // The first mesh found names the axis for the whole scene; without one it is x.
  const [target] = scene.getMeshesByTags("target || composition || composition=0");
  const name = target ? getMeshTagValue(target, "rotationAxis", "x") : "x";
  const { Vector3 } = get3DEngine();
  const axis = name === "y" ? Vector3.Up() : name === "z" ? Vector3.Forward() : Vector3.Right();
  for (const mesh of scene.meshes) {
    // The root stays as it is, because the meshes below it would inherit its turn on top of their
    // own.
    if (mesh.id !== "hdrSkyBox" && mesh.id !== "__root__") mesh.rotate(axis, Math.PI / 2);
  }
}
