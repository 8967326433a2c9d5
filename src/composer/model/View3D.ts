import type { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
import type { Scene } from "@babylonjs/core/scene";
import { type LocalizedName, View } from "./View";
import type { ViewModel2D } from "./ViewModel2D";

export type SceneFactory = (
  engine: AbstractEngine,
  canvas: HTMLCanvasElement,
  printModel: ViewModel2D,
) => Promise<Scene>;

/** The product as a 3D model, with the images of its print views on it. */
export class View3D extends View {
  constructor(
    name: LocalizedName,
    private readonly sceneFactory: SceneFactory,
  ) {
    super(name);
  }

  /** Builds a new scene of the design as it is now. The caller disposes of it. */
  createScene(
    engine: AbstractEngine,
    canvas: HTMLCanvasElement,
    printModel: ViewModel2D,
  ): Promise<Scene> {
    return this.sceneFactory(engine, canvas, printModel);
  }
}
