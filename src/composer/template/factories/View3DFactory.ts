/*
 * Collects callbacks that describe a 3D view and, when the View3D asks for it, runs them to
 * furnish a scene. Each stage gets a lookup into the stage before: textures find images, materials
 * find textures, meshes find materials. After that come the tagged meshes, camera and environment,
 * the post-processor and finally the chosen materials. A failure in furnishing disposes of the
 * scene and is passed on.
 */
import type { ArcRotateCamera } from "@babylonjs/core/Cameras/arcRotateCamera";
import type { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
import type { Material } from "@babylonjs/core/Materials/material";
import type { BaseTexture } from "@babylonjs/core/Materials/Textures/baseTexture";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import type { Scene } from "@babylonjs/core/scene";
import type { DrawableImage } from "@/imagecache/CachedImage";
import { Color } from "@/zirca/Color";
import { IllegalStateError } from "@/zirca/errors";
import type { Dimension } from "@/zirca/math/Dimension";
import { resolveURI } from "@/zirca/URI";
import { resolve } from "../../definition/optionMappings";
import { EMPTY_NAME, type LocalizedName } from "../../model/View";
import { View3D } from "../../model/View3D";
import type { ViewModel2D } from "../../model/ViewModel2D";
import { createOrbitCamera } from "../../preview3D/camera";
import { addEnvironment } from "../../preview3D/environment";
import {
  createColor,
  disposeUnfinished,
  get3DEngine,
  getMaterialsByName,
  load3DEngine,
  loadScene,
  loadTexture,
  resizeMesh,
} from "../../preview3D/scene3DHelpers";
import type { ViewModel3DFactory } from "./ViewModel3DFactory";

/** Finds what an earlier factory has made. */
export type Lookup<T> = (name: string) => T;
/**
 * Lets a factory answer directly or with a promise; the callers await both.
 */
type Made<T> = T | Promise<T>;

export type ImageFactory = (printModel: ViewModel2D) => Made<DrawableImage>;
export type TextureFactory = (scene: Scene, getImage: Lookup<DrawableImage>) => Made<BaseTexture>;
/**
 * Has to return the material at once, unlike the other kinds, so loading belongs in an image or
 * texture factory.
 */
export type MaterialFactory = (scene: Scene, getTexture: Lookup<BaseTexture>) => Material;
export type MeshFactory = (scene: Scene, getMaterial: Lookup<Material>) => Made<AbstractMesh>;
export type ScenePostProcessor = (
  scene: Scene,
  canvas: HTMLCanvasElement,
  printModel: ViewModel2D,
  getMaterial: Lookup<Material>,
  getTexture: Lookup<BaseTexture>,
) => Made<void>;

/**
 * Describes a 3D view: a scene file, and images, textures, materials and meshes to add to it, which
 * are made in that order. Nothing is loaded until the view is shown.
 */
export class View3DFactory {
  name: LocalizedName = EMPTY_NAME;
  /** In millimetres, for the templates' own use. */
  width = 0;
  height = 0;
  /** It may be relative to the product definition. Without one, the scene starts empty. */
  sceneURL: string | null = null;
  /** What meshes tagged "resize" are stretched to. */
  printSize: Dimension | null = null;
  /** Runs once camera and light are there. */
  scenePostProcessor: ScenePostProcessor | null = null;

  /**
   * Adding a name again replaces its factory but keeps its old place in the order, as a Map does.
   */
  private readonly imageFactories = new Map<string, ImageFactory>();
  private readonly textureFactories = new Map<string, TextureFactory>();
  private readonly materialFactories = new Map<string, MaterialFactory>();
  /**
   * Meshes have no names here, since no later factory looks them up.
   */
  private readonly meshFactories: MeshFactory[] = [];

  /**
   * Asked for options and product definition when the scene is built, so it has to stay usable
   * after create().
   */
  constructor(private readonly modelFactory: ViewModel3DFactory) {}

  addImage(name: string, factory: ImageFactory): this {
    this.imageFactories.set(name, factory);
    return this;
  }

  addTexture(name: string, factory: TextureFactory): this {
    this.textureFactories.set(name, factory);
    return this;
  }

  addMaterial(name: string, factory: MaterialFactory): this {
    this.materialFactories.set(name, factory);
    return this;
  }

  addMesh(factory: MeshFactory): this {
    this.meshFactories.push(factory);
    return this;
  }

  create(): View3D {
    return new View3D(this.name, async (engine, canvas, printModel) => {
      // Stands outside the `try`, because if this fails there is no scene to dispose of.
      const scene = await this.createScene(engine);
      try {
        await this.furnish(scene, canvas, printModel);
        return scene;
      } catch (error) {
        disposeUnfinished(scene);
        throw error;
      }
    });
  }

  async createScene(engine: AbstractEngine): Promise<Scene> {
    // Waiting here lets the factories call get3DEngine() without waiting themselves.
    const { Scene } = await load3DEngine();
    const { sceneURL } = this;
    return sceneURL === null ? new Scene(engine) : loadScene(engine, this.resolveURL(sceneURL));
  }

  createCamera(scene: Scene, canvas: HTMLCanvasElement): ArcRotateCamera {
    return createOrbitCamera(scene, canvas);
  }

  /** Of a file that the product definition names. */
  resolveURL(url: string): string {
    return resolveURI(url, this.modelFactory.productDefinition.baseURI);
  }

  private async furnish(
    scene: Scene,
    canvas: HTMLCanvasElement,
    printModel: ViewModel2D,
  ): Promise<void> {
    // Each lookup exists only once its whole stage is finished. A factory therefore can't look up
    // something of its own kind.
    const getImage = await make("Image", this.imageFactories, printModel);
    const getTexture = await make("Texture", this.textureFactories, scene, getImage);
    const getMaterial = await make("Material", this.materialFactories, scene, getTexture);
    for (const factory of this.meshFactories) {
      // Brings the matrix up to date with the position just set, instead of leaving that to the
      // first rendering.
      (await factory(scene, getMaterial)).computeWorldMatrix(true);
    }

    // Follows the mesh factories, so meshes they add can carry the tag too. In Babylon, disposing
    // of a mesh also removes its children.
    for (const mesh of scene.getMeshesByTags("hidden")) mesh.dispose();
    const { printSize } = this;
    if (printSize !== null) {
      for (const mesh of scene.getMeshesByTags("resize")) {
        resizeMesh(mesh, printSize.getWidth(), printSize.getHeight());
      }
    }

    // Must precede the post-processor, which may change the camera.
    this.createCamera(scene, canvas);
    await addEnvironment(scene);
    await this.scenePostProcessor?.(scene, canvas, printModel, getMaterial, getTexture);
    // Comes last, so that colours and textures chosen in the options override what the factories
    // and the post-processor have set.
    await this.applySceneOptions(scene);
  }

  /** Gives materials the colours and textures that the chosen options ask for. */
  private async applySceneOptions(scene: Scene): Promise<void> {
    const { PBRMaterial } = get3DEngine();
    const { productDefinition, options } = this.modelFactory;
    for (const [name, look] of Object.entries(productDefinition.sceneOptions?.materials ?? {})) {
      // Several materials may share a name, and the look applies to all of them.
      for (const material of getMaterialsByName(scene, name)) {
        // Other material classes lack the albedo properties set below.
        if (!(material instanceof PBRMaterial)) continue;
        const color = resolve(look?.baseColor, options);
        const url = resolve(look?.baseTexture, options);
        // Without a value for the chosen options, the material keeps the colour it has; the same
        // goes for the texture.
        if (color) material.albedoColor = createColor(Color.fromString(color));
        if (url) material.albedoTexture = await loadTexture(scene, this.resolveURL(url));
      }
    }
  }
}

/** Runs the factories one after the other. */
async function make<Args extends unknown[], Result>(
  kind: string,
  factories: ReadonlyMap<string, (...args: Args) => Made<Result>>,
  ...args: Args
): Promise<Lookup<Result>> {
  const results = new Map<string, Result>();
  // Waits for each result before starting the next. The first failure ends the stage and reaches
  // create(), which cleans up.
  for (const [name, factory] of factories) results.set(name, await factory(...args));
  return (name) => {
    const result = results.get(name);
    // Makes a misspelt or unregistered name fail at once with its kind, as in "Texture
    // 'canvas-side' not found".
    if (result === undefined) throw new IllegalStateError(`${kind} '${name}' not found`);
    return result;
  };
}
