import type { ArcRotateCamera } from "@babylonjs/core/Cameras/arcRotateCamera";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import type { Scene } from "@babylonjs/core/scene";
import { toRadians } from "@/zirca/math";
import { get3DEngine, getMeshTags, getWorldBoundsForMeshes } from "./scene3DHelpers";

/** Tags count their angles from the view straight at the front, in degrees. */
const toAlpha = (degrees: number) => toRadians(degrees - 90);
const toBeta = (degrees: number) => toRadians(degrees + 90);
const toRadius = (units: number) => units;

const CAMERA_TAGS = [
  ["cameraLowerAlphaLimit", "lowerAlphaLimit", toAlpha],
  ["cameraUpperAlphaLimit", "upperAlphaLimit", toAlpha],
  ["cameraLowerBetaLimit", "lowerBetaLimit", toBeta],
  ["cameraUpperBetaLimit", "upperBetaLimit", toBeta],
  ["cameraLowerRadiusLimit", "lowerRadiusLimit", toRadius],
  ["cameraUpperRadiusLimit", "upperRadiusLimit", toRadius],
  ["cameraAlpha", "alpha", toAlpha],
  ["cameraBeta", "beta", toBeta],
  ["cameraRadius", "radius", toRadius],
] as const;

/** A camera that the user moves around the product. It takes the place of the scene file's own. */
export function createOrbitCamera(scene: Scene, canvas: HTMLCanvasElement): ArcRotateCamera {
  const { ArcRotateCamera, Vector3 } = get3DEngine();
  const fileCamera = scene.cameras.at(0);
  const targets = scene.getMeshesByTags("target || composition || composition=0");
  const target = targets.at(0);
  const { radius } = getWorldBoundsForMeshes(target ? targets : scene.meshes).boundingSphere;
  const center = target?.getAbsolutePosition().clone() ?? Vector3.Zero();

  const camera = new ArcRotateCamera("camera", toAlpha(0), toBeta(0), 500, center, scene);
  if (fileCamera === undefined) {
    camera.radius = Math.abs(radius / Math.sin(camera.fov / 2));
  } else {
    camera.setPosition(fileCamera.computeWorldMatrix().getTranslation());
    fileCamera.dispose();
  }
  camera.lowerRadiusLimit = 1.1 * radius;
  camera.upperRadiusLimit = 1.5 * camera.radius;
  if (target !== undefined) applyTags(camera, target);

  camera.wheelPrecision = 500 / camera.radius;
  camera.maxZ = 2 * radius + camera.upperRadiusLimit;
  camera.minZ = camera.lowerRadiusLimit / 15;
  camera.panningSensibility = 0;
  Object.assign(camera.inputs.attached.pointers, {
    multiTouchPanning: false,
    multiTouchPanAndZoom: false,
  });
  // The field of view spans the canvas's shorter side, or an upright phone would cut the product off.
  scene.onBeforeRenderObservable.add(() => {
    const { FOVMODE_HORIZONTAL_FIXED, FOVMODE_VERTICAL_FIXED } = ArcRotateCamera;
    camera.fovMode =
      canvas.width < canvas.height ? FOVMODE_HORIZONTAL_FIXED : FOVMODE_VERTICAL_FIXED;
  });
  camera.attachControl(canvas, true);
  scene.activeCamera ??= camera;
  return camera;
}

function applyTags(camera: ArcRotateCamera, target: AbstractMesh): void {
  const tags = getMeshTags(target);
  for (const [tag, setting, convert] of CAMERA_TAGS) {
    if (tags.has(tag)) camera[setting] = convert(Number(tags.get(tag)));
  }
  const isCalm = matchMedia("(prefers-reduced-motion: reduce)").matches;
  camera.useAutoRotationBehavior = tags.has("cameraAutoRotation") && !isCalm;
  const rotation = camera.autoRotationBehavior;
  if (rotation) {
    rotation.idleRotationSpeed = 0.2;
    rotation.idleRotationWaitTime = 1000;
    rotation.idleRotationSpinupTime = 2000;
    rotation.zoomStopsAnimation = true;
  }
}
