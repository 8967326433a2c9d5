import { Scene } from "@/duvane/scene/Scene";
import type { DrawableImage } from "@/imagecache/CachedImage";
import { ImageCache } from "@/imagecache/ImageCache";
import { RemotePicture } from "@/picture/RemotePicture";
import { Thumbnails } from "@/picture/Thumbnails";
import { createCanvasContext2D } from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { Rectangle } from "@/zirca/math/Rectangle";
import { Signal } from "@/zirca/Signal";
import { createRandomUUID } from "@/zirca/uuid";
import type { PageElement } from "../composition/PageElement";
import type { PageGroup } from "../composition/PageGroup";
import { PageGroupArea } from "../model/areas/PageGroupArea";
import { EMPTY_NAME } from "../model/View";
import { View2D } from "../model/View2D";
import { ComposerConfig } from "../rendering/ComposerConfig";
import { createSVG } from "../rendering/image/createSVG";
import { type SceneEditor, SceneInteractor } from "../rendering/SceneInteractor";
import { ViewNode } from "../rendering/view/ViewNode";

// Pictures and design content that can really be drawn, and ways to look at the result.

/** Red, green, blue and black, from the top left clockwise, as the pixels are stored. */
export function createQuarters(orientation = ExifOrientation.NORMAL, url?: string): RemotePicture {
  const context = createCanvasContext2D(400, 200);
  for (const [index, color] of ["red", "lime", "black", "blue"].entries()) {
    context.fillStyle = color;
    context.fillRect((index % 2) * 200, index < 2 ? 0 : 100, 200, 100);
  }
  const source = url ?? context.canvas.toDataURL();
  const thumbnails = new Thumbnails([{ size: 400, url: source }]);
  const transform = ExifOrientation.toTransform(orientation, 400, 200);
  const id = createRandomUUID();
  return new RemotePicture(
    id,
    id,
    source,
    400,
    200,
    1,
    new Date(0),
    "image/png",
    thumbnails,
    transform,
  );
}

/** The record of a design content's file. */
export function createArtwork(width: number, height: number, content: string) {
  const url = createSVG(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`,
  );
  return { mimeType: "image/svg+xml", url, previewUrl: url };
}

export function createSpreadView(group: PageGroup): View2D {
  const size = group.getSize();
  const target = new Rectangle(
    size.getWidth() / 2,
    size.getHeight() / 2,
    size.getWidth(),
    size.getHeight(),
  );
  return new View2D(EMPTY_NAME, size, [new PageGroupArea(target, group, group.getBounds())]);
}

const COLOR_NAMES = ["black", "red", "green", "yellow", "blue", "magenta", "cyan", "white"];

/** The nearest plain colours at pixels given as x, y, x, y and so on; "none" where nothing is drawn. */
export function getColors(image: DrawableImage, ...points: number[]): string {
  const context = createCanvasContext2D(image);
  return Array.from({ length: points.length / 2 }, (_, index) => {
    const { data } = context.getImageData(points[2 * index], points[2 * index + 1], 1, 1);
    const [red, green, blue, alpha] = Array.from(data, (level) => Number(level > 127));
    return alpha ? COLOR_NAMES[red + 2 * green + 4 * blue] : "none";
  }).join(" ");
}

/** The least of an editor that shows a view, at one pixel a millimetre. */
export class ViewStage implements SceneEditor {
  readonly onPrintResolutionChange = new Signal<number>();
  readonly onElementWarningTap: SceneEditor["onElementWarningTap"] = new Signal();
  readonly config = new ComposerConfig();
  readonly interactor = new SceneInteractor(this);
  readonly scene = new Scene(new ImageCache());
  readonly viewNode: ViewNode;
  bleedShown = false;
  zoom = 1;
  printResolution = 0.1;
  selected: PageElement | null = null;

  constructor(view: View2D) {
    this.viewNode = new ViewNode(view, this.config, this.interactor);
    this.viewNode.setInteractive(true);
    this.scene.getRootNode().appendChild(this.viewNode);
  }

  getConfig = () => this.config;
  isBleedShown = () => this.bleedShown;
  getZoom = () => this.zoom;
  getPrintResolution = () => this.printResolution;
  getElementNode = (element: PageElement) => this.viewNode.getElementNode(element);
  isElementSelected = (element: PageElement) => element === this.selected;

  setSelectedElement(element: PageElement): void {
    this.selected = element;
  }

  /** Draws frames, as the screen would, until one is final. */
  async draw(): Promise<HTMLCanvasElement> {
    const width = this.viewNode.getView().getWidth();
    const height = this.viewNode.getView().getHeight();
    for (;;) {
      const context = createCanvasContext2D(width, height);
      this.scene.update(width, height);
      if (this.scene.draw(context) && this.scene.isValid()) return context.canvas;
      await new Promise(requestAnimationFrame);
    }
  }
}
