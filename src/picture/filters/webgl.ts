import { createCanvas } from "@/zirca/graphics";

/** The WebGL 1 context of a canvas, or null. */
export function getWebGLContext(
  canvas: HTMLCanvasElement,
  attributes?: WebGLContextAttributes,
): WebGLRenderingContext | null {
  const context =
    canvas.getContext("webgl", attributes) ?? canvas.getContext("experimental-webgl", attributes);
  const type = globalThis.WebGLRenderingContext;
  return type !== undefined && context instanceof type ? context : null;
}

let isSupported: boolean | undefined;

/** Tried once. */
export function isWebGLSupported(): boolean {
  isSupported ??= tryWebGL();
  return isSupported;
}

function tryWebGL(): boolean {
  const context = getWebGLContext(createCanvas(64, 64), { antialias: false });
  if (context) destroyContext(context);
  return context !== null;
}

/** Frees what the context holds on the graphics card. Browsers allow only a few contexts a page. */
export function destroyContext(context: WebGLRenderingContext): void {
  context.getExtension("WEBGL_lose_context")?.loseContext();
}
