/*
 * Registers a 3D model whose single view builds one body per panel, plus a frame if there is one,
 * at places computed around the middle of the wall. Nothing is drawn here: the functions hand
 * named image, texture, material and mesh callbacks to the view factory, which runs them later in
 * that order. The pieces find each other by name: `composition-0` is the image, the texture and
 * the material of the first panel's print, kept in separate registries. A box forms the core of a
 * panel, and thin planes cut from the print's texture are laid around it.
 */
import type { ArcRotateCamera } from "@babylonjs/core/Cameras/arcRotateCamera";
import type { PBRMaterial } from "@babylonjs/core/Materials/PBR/pbrMaterial";
import type { BaseTexture } from "@babylonjs/core/Materials/Textures/baseTexture";
import type { Scene } from "@babylonjs/core/scene";
import type { DrawableImage } from "@/imagecache/CachedImage";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { UrlImageLoader } from "@/imagecache/UrlImageLoader";
import { Color } from "@/zirca/Color";
import { toRadians } from "@/zirca/math";
import { Dimension } from "@/zirca/math/Dimension";
import { SimpleUrlImage } from "../composition/background/SimpleUrlImage";
import {
  createColor,
  get3DEngine,
  hasTag,
  loadMesh,
  loadTexture,
} from "../preview3D/scene3DHelpers";
import { getAssetUrl, isPreview3DAvailable } from "../preview3D/support";
import { type CanvasMeasures, getHanging, getPanels } from "./canvasMeasures";
import type { Lookup, View3DFactory } from "./factories/View3DFactory";
import type { ViewModelsFactory } from "./factories/ViewModelsFactory";
import {
  drawAluminium,
  drawWhiteInkBump,
  drawWhiteInkMetallic,
  METAL_TEXTURE_SIZE,
} from "./metalTextures";

/** A part of a texture, whose lower left corner is (0, 0). */
type TextureRectangle = readonly [left: number, lower: number, right: number, upper: number];

/** A flat piece of a panel's print. */
interface Plane {
  /**
   * Goes to the mesh as its name. Panels repeat it, since no index is added.
   */
  readonly name: string;
  /**
   * Before the turn, so for the left edge the width runs along the depth of the stretcher.
   */
  readonly size: readonly [width: number, height: number];
  /**
   * Counted from the middle of the panel's front, with z growing towards the wall.
   */
  readonly center: readonly [x: number, y: number, z: number];
  /** In degrees. */
  readonly turn?: { readonly x?: number; readonly y?: number };
  /**
   * In fractions of the print including its edges, and in the orientation the plane has before its
   * turn.
   */
  readonly texture: TextureRectangle;
}

/** Where a panel hangs. */
interface Place {
  /**
   * The position in the list from getPanels, which also selects the print view and the material.
   */
  readonly index: number;
  /**
   * The middle of the panel, counted from the middle of the whole arrangement.
   */
  readonly x: number;
  readonly y: number;
}

/**
 * Gives all corners of a face the same texture point, so the face takes one flat colour.
 */
const NO_TEXTURE: TextureRectangle = [0, 0, 0, 0];
/**
 * The image of the core holds two strips side by side. The rectangles stop 0.01 short of the
 * middle, so that texture filtering doesn't mix one strip into the other.
 */
const LEFT_HALF: TextureRectangle = [0.01, 0.02, 0.49, 0.98];
const RIGHT_HALF: TextureRectangle = [0.51, 0.02, 0.99, 0.98];
/** Back, front, right, left, top and bottom. */
const BOX_FACES = [NO_TEXTURE, NO_TEXTURE, LEFT_HALF, LEFT_HALF, RIGHT_HALF, RIGHT_HALF];

/** Draws the body a little deeper: on far panels its clearance is too fine to tell from the print. */
const BEHIND_PRINT = { zOffset: 1, zOffsetUnits: 8 };

/**
 * Describes the wall picture in 3D, in millimetres: y runs upwards, the fronts lie at z = 0 and the
 * wall behind them. A framed one can be shown only with a model of its frame.
 */
export function addCanvasPreview3D(factory: ViewModelsFactory, canvas: CanvasMeasures): void {
  // A frame width of 0 stands for no frame, and then a missing scene doesn't matter.
  const isFramed = canvas.frameWidth > 0;
  if ((isFramed && !canvas.frameScene) || !isPreview3DAvailable()) return;
  // The room around a front is set by whichever sticks out further. With an edge of 20, a frame of
  // 30 and an overlap of 5, it is max(20, 25) = 25.
  const margin = Math.max(canvas.edgeSize, canvas.frameWidth - canvas.frameOverlap);
  const { width, height, gap } = getHanging(canvas, margin);

  factory.addModel3D((model) => {
    model.id = "preview3D";
    model.addView((view) => {
      view.width = width;
      view.height = height;
      view.printSize = new Dimension(canvas.width, canvas.height);
      // Needs the camera, so it can't be applied here: the view runs it after creating one.
      view.scenePostProcessor = lookFromTheSide;
      // Shared by the panels, hence outside the loop. The order relative to addPrintMaterial is
      // free, because images are made before textures and textures before materials, however they
      // were added.
      addSharedMaterials(view, canvas.canvasType);
      for (const [index, { column, row }] of getPanels(canvas).entries()) {
        // Centres the columns on x = 0: three columns get the factors -1, 0 and 1, two get -0.5
        // and 0.5.
        const x = (width + gap) * (column - (canvas.columns - 1) / 2);
        // Rows count downwards but y runs upwards, so the row is subtracted: of two rows, row 0
        // gets 0.5 and hangs above row 1 with -0.5.
        const y = (height + gap) * ((canvas.rows - 1) / 2 - row);
        addPrintMaterial(view, canvas.canvasType, index);
        // The early return has already ruled out a frame without a scene. Asking again lets the
        // compiler see a string inside this callback.
        if (isFramed && canvas.frameScene) {
          addFrame(view, canvas.frameScene, canvas.depth, { index, x, y });
        }
        addBody(view, canvas, { index, x, y });
      }
    });
  });
}

/** So that the depth can be seen at once. The user can't get behind the wall. */
function lookFromTheSide(scene: Scene): void {
  // The cast relies on the view's own camera being the active one by now, which holds because
  // post-processing follows createCamera.
  const camera = scene.activeCamera as ArcRotateCamera;
  camera.alpha -= toRadians(35);
  // In an ArcRotateCamera z follows the sine of alpha, which is not positive between -π and 0.
  // That keeps the camera on the side of z <= 0, in front of the prints.
  camera.lowerAlphaLimit = -Math.PI;
  camera.upperAlphaLimit = 0;
}

// Materials

function addSharedMaterials(view: View3DFactory, canvasType: string): void {
  view.addTexture("canvas-ambient", (scene) => loadAssetTexture(scene, "canvas-ambient.jpeg"));
  // Loaded as images and not as textures, because the metal textures are drawn from them together
  // with the print.
  if (canvasType === "alu") view.addImage("canvas-alu", () => loadAssetImage("canvas-alu.jpeg"));
  if (canvasType === "alu-white") {
    view.addImage("canvas-alu-white-noise", () => loadAssetImage("noise.png"));
  }
  view.addMaterial("back", (scene) =>
    createMaterial(scene, "back", {
      albedoColor: createColor(Color.fromString("BurlyWood")),
      metallic: 0.2,
      roughness: 0.8,
      ...BEHIND_PRINT,
    }),
  );
  // A stretched canvas has the "back" material on its body. Other types continue to "side", and
  // addBody makes the same distinction, so the two must change together.
  if (canvasType === "canvas") return;

  // Both aluminium types share one core image; "acryl" and other types get canvas-side-forex.png.
  const core = canvasType === "alu" || canvasType === "alu-white" ? "alu" : "forex";
  view.addTexture("canvas-side", (scene) => loadAssetTexture(scene, `canvas-side-${core}.png`));
  view.addMaterial("side", (scene, getTexture) =>
    createMaterial(scene, "side", {
      albedoColor: createColor(Color.fromString("White")),
      albedoTexture: getTexture("canvas-side"),
      metallic: 0,
      roughness: 1,
      microSurface: 0,
      ...BEHIND_PRINT,
    }),
  );
}

/**
 * Registers what one panel's print needs. The textures added here for a canvas type must match
 * those that getFinish asks for, since looking up an unknown name throws.
 */
function addPrintMaterial(view: View3DFactory, canvasType: string, index: number): void {
  const name = `composition-${index}`;
  // Adds a texture computed from images. Drawing waits until the texture stage, when getImage can
  // already deliver the print.
  const addDrawn = (suffix: string, draw: (getImage: Lookup<DrawableImage>) => HTMLCanvasElement) =>
    view.addTexture(name + suffix, (scene, getImage) => {
      const texture = new (get3DEngine().DynamicTexture)(
        name + suffix,
        draw(getImage),
        scene,
        true,
      );
      // Uploads the drawn pixels to the GPU; until then the texture has no content to show.
      texture.update();
      return texture;
    });

  // Renders the panel's print view. The loader is imported on demand, so its code isn't fetched
  // before a 3D view is really built.
  view.addImage(name, async (printModel) => {
    const { ViewImageLoader } = await import("../rendering/image/ViewImageLoader");
    // An ImageBitmap has no `src`, but the texture below is loaded from one, hence noImageBitmap.
    const options = { size: 2048, type: "image/webp+jpeg", noImageBitmap: true };
    // Print views must be in the order of getPanels, or panels would show each other's parts.
    return ViewImageLoader.loadImage(printModel.getViews()[index], options);
  });
  view.addTexture(name, (scene, getImage) =>
    loadTexture(scene, (getImage(name) as HTMLImageElement).src),
  );
  if (canvasType === "alu") {
    addDrawn("-alu", (getImage) => drawAluminium(getImage(name), getImage("canvas-alu")));
  } else if (canvasType === "alu-white") {
    addDrawn("-alu-white-metallic", (getImage) => drawWhiteInkMetallic(getImage(name)));
    addDrawn("-alu-white-bump", (getImage) =>
      drawWhiteInkBump(getImage(name), getImage("canvas-alu-white-noise")),
    );
  }
  view.addMaterial(name, (scene, getTexture) =>
    createMaterial(scene, name, {
      albedoTexture: getTexture(name),
      ...getFinish(canvasType, name, getTexture),
    }),
  );
}

/**
 * Chooses how the surface reflects light. The result is spread over the print material after its
 * albedo texture, so a key given here would win over one set there.
 */
function getFinish(
  canvasType: string,
  name: string,
  getTexture: Lookup<BaseTexture>,
): Partial<PBRMaterial> {
  switch (canvasType) {
    case "alu":
      return { metallicTexture: getTexture(`${name}-alu`), environmentIntensity: 1.1 };
    case "alu-white":
      // Babylon reads roughness from the alpha channel of a metallic texture unless told
      // otherwise. Here it comes from green, while "alu" keeps the default.
      return {
        useRoughnessFromMetallicTextureAlpha: false,
        useRoughnessFromMetallicTextureGreen: true,
        metallicTexture: getTexture(`${name}-alu-white-metallic`),
        bumpTexture: getTexture(`${name}-alu-white-bump`),
        environmentIntensity: 1,
      };
    case "canvas":
      return {
        ambientTexture: getTexture("canvas-ambient"),
        metallic: 0,
        roughness: 1,
        microSurface: 0,
      };
    default:
      // The lower roughness makes acrylic reflect clearly; remaining types are fully matt.
      return { metallic: 0, roughness: canvasType === "acryl" ? 0.2 : 1 };
  }
}

/**
 * Assigning goes through the material's setters, so settings behave as if set one by one after
 * construction.
 */
function createMaterial(scene: Scene, name: string, settings: Partial<PBRMaterial>): PBRMaterial {
  return Object.assign(new (get3DEngine().PBRMaterial)(name, scene), settings);
}

function loadAssetTexture(scene: Scene, file: string): Promise<BaseTexture> {
  return loadTexture(scene, getAssetUrl(`images/${file}`));
}

/**
 * Asks for a square of METAL_TEXTURE_SIZE, the size constant of the module that draws the metal
 * textures, and shares the result through the global cache.
 */
function loadAssetImage(file: string): Promise<DrawableImage> {
  const size = METAL_TEXTURE_SIZE;
  const image = new SimpleUrlImage(size, size, getAssetUrl(`images/${file}`));
  return new UrlImageLoader().loadImage(image, size, GlobalImageCache.getInstance()).getPromise();
}

// Meshes

function addFrame(view: View3DFactory, url: string, depth: number, place: Place): void {
  view.addMesh(async (scene) => {
    const frame = await loadMesh(scene, view.resolveURL(url));
    // Adds to the position instead of replacing it, so an offset stored in the frame's model
    // survives.
    frame.position.addInPlaceFromFloats(place.x, place.y, 0);
    // Tells the frames of several panels apart, as in "frame-0" and "frame-1"; a nameless one
    // stays nameless.
    if (frame.name) frame.name += `-${place.index}`;
    for (const part of frame.getChildMeshes()) {
      // Lets one model fit stretchers of different depths: such a part, modelled at a local z of
      // 0, moves to 20 for a depth of 20.
      if (hasTag(part, "fromBehind")) part.position.z += depth;
    }
    return frame;
  });
}

function addBody(view: View3DFactory, canvas: CanvasMeasures, { index, x, y }: Place): void {
  // Surfaces that lie in one plane would flicker.
  const clearance = Math.max(canvas.width, canvas.height) / 10000;
  view.addMesh((scene, getMaterial) => {
    const { CreateBox, Vector4 } = get3DEngine();
    // Shrinks the core on all sides to keep it inside the print. A front of 500 by 700 has a
    // clearance of 0.07, so the height becomes 700 - 0.14 = 699.86.
    const [width, height, depth] = [canvas.width, canvas.height, canvas.depth].map(
      (side) => side - 2 * clearance,
    );
    const faceUV = BOX_FACES.map((face) => new Vector4(...face));
    const box = CreateBox("base", { width, height, depth, faceUV }, scene);
    // The box is centred on its position, so half the depth puts its front just behind z = 0.
    box.position.set(x, y, canvas.depth / 2);
    box.material = getMaterial(canvas.canvasType === "canvas" ? "back" : "side");
    return box;
  });

  // The planes are computed once, and each becomes a mesh of its own with the panel's print
  // material.
  for (const { name, size, center, turn, texture } of getPlanes(canvas, clearance)) {
    view.addMesh((scene, getMaterial) => {
      const { CreatePlane, Mesh, Vector4 } = get3DEngine();
      const [width, height] = size;
      const frontUVs = new Vector4(...texture);
      const options = { width, height, sideOrientation: Mesh.DOUBLESIDE, frontUVs };
      const plane = CreatePlane(name, options, scene);
      plane.position.set(x + center[0], y + center[1], center[2]);
      // An unturned plane faces the viewer, towards negative z. Turning it by 90 degrees around y
      // makes it face left, by 180 degrees makes it face the wall.
      plane.rotation.set(toRadians(turn?.x ?? 0), toRadians(turn?.y ?? 0), 0);
      plane.material = getMaterial(`composition-${index}`);
      return plane;
    });
  }
}

/** The front, the edge on the sides, and what is left of the edge on the back. */
function getPlanes(canvas: CanvasMeasures, clearance: number): Plane[] {
  const { width, height, edgeSize, depth } = canvas;
  // The edge first covers the side of the stretcher, and the rest folds onto the back. An edge of
  // 30 on a depth of 20 gives side 20 and back 10; an edge of 10 gives side 10 and back 0.
  const side = Math.min(edgeSize, depth);
  const back = Math.max(0, edgeSize - depth);
  // The texture spans the front and both edges, like the print view. For a width of 400 and an
  // edge of 30 that is 460, so with 10 on the back uBack is 10 / 460, about 0.022, and uWrap 30 /
  // 460, about 0.065.
  const uBack = back / (width + 2 * edgeSize);
  const vBack = back / (height + 2 * edgeSize);
  const uWrap = edgeSize / (width + 2 * edgeSize);
  const vWrap = edgeSize / (height + 2 * edgeSize);
  // The strips on the back overlap at the corners. Those at top and bottom lie this clearance
  // further back than the left and right ones, and the top and bottom edges are lengthened to meet
  // them.
  const reach = side + clearance;

  const front: Plane = {
    name: "front",
    size: [width, height],
    center: [0, 0, 0],
    texture: [uWrap, vWrap, 1 - uWrap, 1 - vWrap],
  };
  // Each texture rectangle is oriented so that its uWrap or vWrap border meets the front and the
  // print runs on across the fold.
  const sides: Plane[] = [
    {
      name: "leftEdge",
      size: [side, height],
      center: [-width / 2, 0, side / 2],
      turn: { y: 90 },
      texture: [uBack, vWrap, uWrap, 1 - vWrap],
    },
    {
      name: "rightEdge",
      size: [side, height],
      center: [width / 2, 0, side / 2],
      turn: { y: -90 },
      texture: [1 - uWrap, vWrap, 1 - uBack, 1 - vWrap],
    },
    {
      name: "topEdge",
      size: [width, reach],
      center: [0, height / 2, reach / 2],
      turn: { x: 90 },
      texture: [uWrap, 1 - vWrap, 1 - uWrap, 1 - vBack],
    },
    {
      name: "bottomEdge",
      size: [width, reach],
      center: [0, -height / 2, reach / 2],
      turn: { x: -90 },
      texture: [uWrap, vBack, 1 - uWrap, vWrap],
    },
  ];
  // The outer end of each strip continues at uBack or vBack, where the side stops, and the inner
  // end is the rim of the print. The corners of the print are not shown by these planes.
  const backs: Plane[] = [
    {
      name: "leftBack",
      size: [back, height],
      center: [-(width - back) / 2, 0, side],
      turn: { y: 180 },
      texture: [0, vWrap, uBack, 1 - vWrap],
    },
    {
      name: "rightBack",
      size: [back, height],
      center: [(width - back) / 2, 0, side],
      turn: { y: 180 },
      texture: [1 - uBack, vWrap, 1, 1 - vWrap],
    },
    {
      name: "topBack",
      size: [width, back],
      center: [0, (height - back) / 2, reach],
      turn: { x: 180 },
      texture: [uWrap, 1 - vBack, 1 - uWrap, 1],
    },
    {
      name: "bottomBack",
      size: [width, back],
      center: [0, -(height - back) / 2, reach],
      turn: { x: 180 },
      texture: [uWrap, 0, 1 - uWrap, vBack],
    },
  ];
  // Leaves out planes that would have no area, as with an edge of 0.
  return [front, ...(side > 0 ? sides : []), ...(back > 0 ? backs : [])];
}
