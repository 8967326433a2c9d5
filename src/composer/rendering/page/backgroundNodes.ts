/*
 * Turns a background into a node that paints it: a colour or a gradient as a filled rectangle, an
 * image as a scaled child within a clip. createBackgroundNode picks the class by the type of the
 * background. Colours and gradients read the node's size at each draw, so a new size needs no
 * further work there. The image node has to adapt its children and does so through the resize
 * signal.
 */
import { Path } from "@/duvane/geometry/Path";
import type { Polygon2 } from "@/duvane/geometry/Polygon2";
import { ClipNode } from "@/duvane/scene/ClipNode";
import { SizedNode } from "@/duvane/scene/SizedNode";
import { ImageNode } from "@/duvane/shape/ImageNode";
import { UnsupportedOperationError } from "@/zirca/errors";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { Direction } from "@/zirca/math/Direction";
import type { Background } from "../../composition/background/Background";
import type { BackgroundImage } from "../../composition/background/BackgroundImage";
import { ColorBackground } from "../../composition/background/ColorBackground";
import { GradientBackground } from "../../composition/background/GradientBackground";
import { ImageBackground } from "../../composition/background/ImageBackground";
import { BackgroundImageLoader } from "./BackgroundImageLoader";

/** Draws a background from the origin to the node's width and height. */
export abstract class BackgroundNode<Kind extends Background = Background> extends SizedNode {
  /**
   * Takes no more than the size from the parent. Adding the node to it, and placing it, is up to
   * the caller.
   */
  constructor(
    parent: SizedNode,
    protected readonly background: Kind,
  ) {
    super(parent.getWidth(), parent.getHeight());
  }

  getBackground(): Kind {
    return this.background;
  }

  override updateBoundsPolygon(bounds: Polygon2): void {
    bounds.setRectangle(0, 0, this.getWidth(), this.getHeight());
  }

  protected fill(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    style: string | CanvasGradient,
  ): void {
    context.save();
    // The rectangle and a gradient's points are both in the node's coordinates, so the transform
    // has to be in force when the fill is made.
    transform.apply(context);
    context.fillStyle = style;
    context.fillRect(0, 0, this.getWidth(), this.getHeight());
    context.restore();
  }
}

export class ColorBackgroundNode extends BackgroundNode<ColorBackground> {
  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    this.fill(context, transform, this.background.getColor().toRGBA().toCSS());
  }
}

export class GradientBackgroundNode extends BackgroundNode<GradientBackground> {
  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    // Can be created before the transform is applied, since a canvas gradient follows the
    // transform at the time of the fill.
    const gradient = this.createGradient(context);
    gradient.addColorStop(0, this.background.getStartColor().toRGBA().toCSS());
    gradient.addColorStop(1, this.background.getEndColor().toRGBA().toCSS());
    this.fill(context, transform, gradient);
  }

  private createGradient(context: AnyCanvasContext2D): CanvasGradient {
    const width = this.getWidth();
    const height = this.getHeight();
    const direction = this.background.getDirection();
    // The outer circle is given first, so the start colour lies at the rim and the end colour in
    // the middle. A node of 700 by 700 gets a radius of 350 / 0.7 = 500, and its corners are about
    // 495 from the centre.
    if (direction === Direction.CENTER) {
      // A little more than half the diagonal of a square, so that the circle takes in the corners.
      const radius = Math.max(width, height) / 2 / 0.7;
      const x = width / 2;
      const y = height / 2;
      return context.createRadialGradient(x, y, radius, x, y + 0.01, 0);
    }
    // The direction is a set of bits and tells where the end colour lies. In a node of 400 by 300,
    // north runs from 0, 300 to 0, 0, and north with east from 0, 300 to 400, 0. Should opposite
    // bits be set together, north and west win.
    const isNorth = (direction & Direction.NORTH) !== 0;
    const isWest = (direction & Direction.WEST) !== 0;
    return context.createLinearGradient(
      isWest ? width : 0,
      isNorth ? height : 0,
      !isWest && direction & Direction.EAST ? width : 0,
      !isNorth && direction & Direction.SOUTH ? height : 0,
    );
  }
}

/** Covers the node with the image, centred, and cuts off what overhangs. */
export class ImageBackgroundNode extends BackgroundNode<ImageBackground> {
  private readonly clipNode = new ClipNode();
  private readonly imageNode: ImageNode<BackgroundImage>;

  constructor(parent: SizedNode, background: ImageBackground) {
    super(parent, background);
    const image = background.getImage();
    const size = image.getOriginalSize();
    const loader = BackgroundImageLoader.getInstance();
    // Keeps the image's original size from here on; cover fits it to the node by scaling alone.
    this.imageNode = new ImageNode(size.getWidth(), size.getHeight(), loader, image);
    this.clipNode.appendChild(this.imageNode);
    this.appendChild(this.clipNode);
    this.onResize.connect(this.cover, this);
    // The size was set in the super constructor, before the signal was connected, so the first fit
    // has to be made by hand.
    this.cover();
  }

  private cover(): void {
    const { imageNode } = this;
    const width = this.getWidth();
    const height = this.getHeight();
    this.clipNode.setPath(new Path(0, 0, width, height));
    // The larger ratio fills both sides. An image of 1000 by 500 in a node of 400 by 400 is scaled
    // by max(0.4, 0.8) = 0.8 to 800 by 400, and 200 are cut off on the left and on the right.
    imageNode
      .getTransform()
      .setTranslate(width / 2, height / 2)
      .scale(Math.max(width / imageNode.getWidth(), height / imageNode.getHeight()));
  }
}

/**
 * A new class of background needs a branch here. For an unknown one this throws, and
 * NodeWithBackground has already removed the former node by then.
 */
export function createBackgroundNode(parent: SizedNode, background: Background): BackgroundNode {
  if (background instanceof ImageBackground) return new ImageBackgroundNode(parent, background);
  if (background instanceof ColorBackground) return new ColorBackgroundNode(parent, background);
  if (background instanceof GradientBackground) {
    return new GradientBackgroundNode(parent, background);
  }
  throw new UnsupportedOperationError(`Unknown background type: ${background.constructor.name}`);
}
