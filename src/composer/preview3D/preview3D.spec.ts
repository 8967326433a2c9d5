// The engine loads its textures in another way where zones have replaced the class of promises.
import "zone.js";
import type { ArcRotateCamera } from "@babylonjs/core/Cameras/arcRotateCamera";
import type { Engine } from "@babylonjs/core/Engines/engine";
import type { Scene } from "@babylonjs/core/scene";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { loadShop } from "@/picture/testing/olderLibraries";
import { Config } from "@/zirca/Config";
import { createCanvas } from "@/zirca/graphics";
import { toDegrees } from "@/zirca/math";
import type { ProductDefinition } from "../definition/productDefinition";
import { addPicture } from "../testing/designs";
import { createQuarters, getColors } from "../testing/drawings";
import { createProject } from "../testing/projects";
import { getMeshTagValue, getWorldBoundsForMesh, load3DEngine } from "./scene3DHelpers";

(await loadShop()).useShop();

const config = new Config("composer").setBoolean("preview3D", true);
let canvas: HTMLCanvasElement;
let engine: Engine;

beforeEach(async () => {
  config.setString("assetsBaseUrl", "/src/app/public/");
  canvas = createCanvas(200, 200);
  engine = new (await load3DEngine()).Engine(canvas, false, { preserveDrawingBuffer: true });
});
afterEach(() => engine.dispose());

const fileOf = (path: string) => qem.getAbsoluteUrl(`/qem/productDefinition/${path}`);
const wallPicture = (more = {}) => ({
  template: "canvas",
  size: "400x200",
  edgeSize: 30,
  depth: 20,
  ...more,
});

function open(definition: ProductDefinition): Promise<Scene> {
  const project = createProject(definition);
  const page = project.getComposition().getPage(0);
  const [width, height] = [page.getWidth(), page.getHeight()];
  addPicture(page, [width / 2, height / 2, width, height], createQuarters());
  const models = project.getViewModels();
  return models
    .getFirst("preview3D")
    .getViews()[0]
    .createScene(engine, canvas, models.getFirst("print"));
}

/** The colours around the middle, from the top left clockwise. */
async function lookFromFront(scene: Scene): Promise<string> {
  Object.assign(scene.activeCamera as ArcRotateCamera, { alpha: -Math.PI / 2, beta: Math.PI / 2 });
  await scene.whenReadyAsync();
  scene.render();
  return getColors(canvas, 85, 85, 115, 85, 115, 115, 85, 115);
}

describe("the 3D preview", () => {
  it("shows the print upright on a mug, with the camera that its tags describe", async () => {
    const scene = await open({
      template: "simple",
      printSize: "204x94",
      scene: fileOf("mug/scene.glb"),
    });
    expect(toDegrees((scene.activeCamera as ArcRotateCamera).alpha)).toBeCloseTo(-25);
    expect(getMeshTagValue(scene.getMeshByName("print")!, "cameraAutoRotation")).toBe("");
    expect(await lookFromFront(scene)).toBe("red green blue black");
  });

  it("stretches a frame to the canvas, whose edge reaches around to the back", async () => {
    const frameScene = fileOf("canvas/frame.glb");
    const scene = await open(wallPicture({ frameWidth: 20, frameOverlap: 5, frameScene }));
    const { maximum } = getWorldBoundsForMesh(scene.getMeshByName("frame")!);
    expect([maximum.x, maximum.y]).toEqual([215, 115]);
    expect(scene.getMeshByName("leftBack")?.position.asArray()).toEqual([-195, 0, 20]);
    expect(await lookFromFront(scene)).toBe("red green blue black");
  });

  it("shows no stretcher through the prints of far panels", async () => {
    const scene = await open(wallPicture({ size: "300x200", multiPanel: { columns: 3 } }));
    await scene.whenReadyAsync();
    scene.render();
    const row = Array.from({ length: 200 }, (_, x) => [x, 95]).flat();
    const seen = new Set(getColors(canvas, ...row).split(" "));
    expect(seen).toEqual(new Set(["black", "red", "green"]));
  });

  it("leaves nothing behind after an opening in each material", async () => {
    for (const canvasType of ["canvas", "alu", "alu-white", "acryl"]) {
      (await open(wallPicture({ canvasType }))).dispose();
    }
    expect(engine.scenes.length).toBe(0);
  });

  it.each([
    ["scene file", "/src/app/public/", "mug/missing.glb"],
    ["light", "/qem/missing/", "mug/scene.glb"],
  ])("fails without its %s, and leaves no scene", async (_, assets, path) => {
    config.setString("assetsBaseUrl", assets);
    await expect(open({ template: "simple", scene: fileOf(path) })).rejects.toThrow();
    expect(engine.scenes.length).toBe(0);
  });
});
