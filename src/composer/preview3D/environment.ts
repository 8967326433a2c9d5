import type { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
import type { Scene } from "@babylonjs/core/scene";
import { IOError } from "@/zirca/errors";
import { toRadians } from "@/zirca/math";
import { get3DEngine } from "./scene3DHelpers";
import { getAssetUrl } from "./support";

const CUBE_SIZE = 256;

/** Lights a scene with a room, which itself stays out of sight. Completes when that is loaded. */
export function addEnvironment(scene: Scene): Promise<void> {
  scene.imageProcessingConfiguration.exposure = 0.23;
  scene.imageProcessingConfiguration.contrast = 1.5;

  const { HDRCubeTexture } = get3DEngine();
  const url = getAssetUrl("images/kitchen.hdr");
  return new Promise((resolve, reject) => {
    const fail = (_?: string, cause?: unknown) =>
      reject(new IOError(`Unable to load texture: ${url}`, cause));
    const texture = withZonePromises(
      scene.getEngine(),
      fail,
      () => new HDRCubeTexture(url, scene, CUBE_SIZE, false, true, false, false, resolve, fail),
    );
    texture.level = 0.3;
    texture.rotationY = toRadians(200);
    scene.environmentTexture = texture;
  });
}

/**
 * The engine tests the result of its own async function with `instanceof Promise`. Where zone.js has
 * replaced that class, the test fails, and the texture never loads.
 */
function withZonePromises<T>(
  engine: AbstractEngine,
  fail: (message: undefined, cause: unknown) => void,
  create: () => T,
): T {
  const original = engine.createRawCubeTextureFromUrl;
  engine.createRawCubeTextureFromUrl = new Proxy(original, {
    apply(target, _, args: Parameters<typeof original>) {
      const read = args[6];
      args[6] = (data) =>
        new Promise((resolve) => {
          // The engine would not hear of a damaged file either.
          Promise.resolve(read(data)).then(
            (faces) => resolve(faces ?? []),
            (error: unknown) => fail(undefined, error),
          );
        });
      return target.apply(engine, args);
    },
  });
  try {
    return create();
  } finally {
    engine.createRawCubeTextureFromUrl = original;
  }
}
