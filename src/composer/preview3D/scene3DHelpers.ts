import type { BoundingInfo } from "@babylonjs/core/Culling/boundingInfo";
import type { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
import type { Material } from "@babylonjs/core/Materials/material";
import type { Texture } from "@babylonjs/core/Materials/Textures/texture";
import type { Color3 } from "@babylonjs/core/Maths/math.color";
import type { Vector3 } from "@babylonjs/core/Maths/math.vector";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import type { Scene } from "@babylonjs/core/scene";
import type { Color } from "@/zirca/Color";
import { IllegalArgumentError, IllegalStateError, IOError } from "@/zirca/errors";

export type Engine3D = typeof import("./engine");

interface FileNode {
  readonly name?: string;
  readonly extras?: { readonly tag?: unknown } | null;
}

let loadedEngine: Engine3D | null = null;

/** Completes with the classes of the 3D engine, which are fetched when they are first needed. */
export async function load3DEngine(): Promise<Engine3D> {
  loadedEngine ??= await import("./engine");
  return loadedEngine;
}

/** For code that has a scene or a mesh in hand, and so comes after `load3DEngine`. */
export function get3DEngine(): Engine3D {
  if (loadedEngine === null) throw new IllegalStateError("The 3D engine is not loaded");
  return loadedEngine;
}

// Files

/** A new scene of a glTF or OBJ file. A failure leaves nothing behind in the engine. */
export async function loadScene(engine: AbstractEngine, url: string): Promise<Scene> {
  const { AppendSceneAsync, Scene } = await load3DEngine();
  const scene = new Scene(engine);
  try {
    await loadWithTags(scene, (options) => AppendSceneAsync(url, scene, options));
    return scene;
  } catch (error) {
    disposeUnfinished(scene);
    throw error;
  }
}

export function disposeUnfinished(scene: Scene): void {
  // The loading screen waits for the scene to get ready.
  scene.getEngine().hideLoadingUI();
  scene.dispose();
}

/** Adds all meshes of a file to the scene, and completes with the first. */
export async function loadMesh(scene: Scene, url: string): Promise<AbstractMesh> {
  const { ImportMeshAsync } = await load3DEngine();
  const { meshes } = await loadWithTags(scene, (options) => ImportMeshAsync(url, scene, options));
  return meshes[0];
}

/** Completes when the image is there. With `invertY`, its top lies at v = 1. */
export function loadTexture(scene: Scene, url: string, invertY = true): Promise<Texture> {
  const { Texture } = get3DEngine();
  return new Promise((resolve, reject) => {
    const texture: Texture = new Texture(url, scene, {
      invertY,
      onLoad: () => resolve(texture),
      onError: (_, cause) =>
        reject(new IOError(`Unable to load texture: ${url.slice(0, 200)}`, cause)),
    });
  });
}

async function loadWithTags<Result>(
  scene: Scene,
  load: (options: Parameters<Engine3D["AppendSceneAsync"]>[2]) => Promise<Result>,
): Promise<Result> {
  let fileNodes: readonly FileNode[] = [];
  const onParsed = ({ json }: { json: { nodes?: readonly FileNode[] } }) => {
    fileNodes = json.nodes ?? [];
  };
  // Instances share their vertices, which would then be stretched once for each.
  const result = await load({ pluginOptions: { gltf: { onParsed, createInstances: false } } });

  const { Tags } = get3DEngine();
  // A node of several materials has no mesh of its own, but one child for each.
  const nodes = [...scene.meshes, ...scene.transformNodes];
  for (const { name, extras } of fileNodes) {
    if (typeof extras?.tag !== "string") continue;
    const tags = extras.tag.trim().split(/\s+/).join(" ");
    for (const node of nodes.filter(({ id }) => id === name)) {
      for (const tagged of [node, ...node.getChildren()]) Tags.AddTagsTo(tagged, tags);
    }
  }
  return result;
}

// Tags: a name, or a name and a value joined by "=" or ":"

export function getMeshTags(mesh: AbstractMesh): Map<string, string> {
  const tags: string = get3DEngine().Tags.GetTags(mesh, true) ?? "";
  const entries = (tags.match(/\S+/g) ?? []).map((tag) => tag.split(/[=:]/));
  return new Map(entries.map(([name, value = ""]) => [name, value]));
}

/** The value is read as what the default is. */
export function getMeshTagValue(mesh: AbstractMesh, name: string, defaultValue: number): number;
export function getMeshTagValue(mesh: AbstractMesh, name: string, defaultValue: boolean): boolean;
export function getMeshTagValue(mesh: AbstractMesh, name: string, defaultValue: string): string;
export function getMeshTagValue(mesh: AbstractMesh, name: string): string | null;
export function getMeshTagValue(
  mesh: AbstractMesh,
  name: string,
  defaultValue: number | boolean | string | null = null,
): number | boolean | string | null {
  const value = getMeshTags(mesh).get(name);
  if (value === undefined) return defaultValue;
  if (typeof defaultValue === "boolean") return value === "true";
  return typeof defaultValue === "number" ? Number(value) : value;
}

export function hasTag(mesh: AbstractMesh, name: string): boolean {
  return getMeshTags(mesh).has(name);
}

// Geometry

/**
 * Stretches a mesh to a print size in millimetres: what lies between its split planes keeps its
 * size, and what lies beyond moves, so that the bars of a frame get longer but not wider.
 */
export function resizeMesh(mesh: AbstractMesh, width: number, height: number): void {
  const positions = mesh.getVerticesData("position")?.slice();
  if (positions === undefined) return;
  const { minimum, maximum } = mesh.getBoundingInfo().boundingBox;
  const axes = [
    ["x", width, "width", "printWidth", "splitLeft", "splitRight"],
    ["y", height, "height", "printHeight", "splitTop", "splitBottom"],
  ] as const;
  for (const [offset, [axis, size, sizeTag, printTag, lowTag, highTag]] of axes.entries()) {
    const extent = Math.abs(maximum[axis] - minimum[axis]);
    const center = (minimum[axis] + maximum[axis]) / 2;
    const ownSize = getMeshTagValue(mesh, sizeTag, extent);
    const unitsPerMillimeter = ownSize === 0 ? 1 : extent / ownSize;
    const shift = ((size - getMeshTagValue(mesh, printTag, ownSize)) / 2) * unitsPerMillimeter;
    const low = getMeshTagValue(mesh, lowTag, center);
    const high = getMeshTagValue(mesh, highTag, center);
    for (let index = offset; index < positions.length; index += 3) {
      if (positions[index] < low) positions[index] -= shift;
      else if (positions[index] > high) positions[index] += shift;
    }
  }
  mesh.setVerticesData("position", positions);
  mesh.refreshBoundingInfo({});
}

/** The world bounds of the meshes and all their descendants. */
export function createBoundingInfo2(meshes: readonly AbstractMesh[]): BoundingInfo {
  return enclose(meshes.flatMap(withDescendants));
}

export function getWorldBoundsForMesh(mesh: AbstractMesh): BoundingInfo {
  return createBoundingInfo2([mesh]);
}

/** Of the first mesh alone, and of the others with their descendants. */
export function getWorldBoundsForMeshes(meshes: readonly AbstractMesh[]): BoundingInfo {
  return enclose([...meshes.slice(0, 1), ...meshes.slice(1).flatMap(withDescendants)]);
}

function withDescendants(mesh: AbstractMesh): AbstractMesh[] {
  return [mesh, ...mesh.getChildMeshes()];
}

function enclose(meshes: readonly AbstractMesh[]): BoundingInfo {
  if (meshes.length === 0) throw new IllegalArgumentError("There is no mesh to take the bounds of");
  const { BoundingInfo, Vector3 } = get3DEngine();
  const boxes = meshes.map((mesh) => {
    mesh.computeWorldMatrix(true);
    return mesh.getBoundingInfo().boundingBox;
  });
  return new BoundingInfo(
    boxes.map((box) => box.minimumWorld).reduce((a, b) => Vector3.Minimize(a, b)),
    boxes.map((box) => box.maximumWorld).reduce((a, b) => Vector3.Maximize(a, b)),
  );
}

export function scaleVector(vector: Vector3, scaling: Vector3): Vector3 {
  return vector.multiply(scaling);
}

// Materials

export function createColor(color: Color): Color3 {
  const rgb = color.toRGB();
  return new (get3DEngine().Color3)(rgb.getRed(), rgb.getGreen(), rgb.getBlue());
}

export function getMaterialsByName(scene: Scene, name: string): Material[] {
  return scene.materials.filter((material) => material.name === name);
}
