/*
 * Describes the areas of a flat view by changeable settings and turns them into model objects. A
 * factory takes its first size and position from the view when it is constructed; a template then
 * adjusts the settings, and `create` reads them to call the constructor of the area. Cut masks are
 * linked through references that are resolved only at that point, so a mask has to be created
 * before the areas that use it.
 */
import { Path } from "@/duvane/geometry/Path";
import { IllegalStateError } from "@/zirca/errors";
import { Dimension } from "@/zirca/math/Dimension";
import { Point } from "@/zirca/math/Point";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Composition } from "../../composition/Composition";
import type { ResolvedDefinition } from "../../definition/productDefinition";
import { BarcodeArea } from "../../model/areas/BarcodeArea";
import { BleedArea } from "../../model/areas/BleedArea";
import { CutmaskArea } from "../../model/areas/CutmaskArea";
import { ImageArea } from "../../model/areas/ImageArea";
import { PageGroupArea } from "../../model/areas/PageGroupArea";
import { ShapeArea } from "../../model/areas/ShapeArea";
import type { ViewArea } from "../../model/areas/ViewArea";
import { NinePatchFactory } from "./NinePatchFactory";
import { ShapeFactory } from "./ShapeFactory";
import { type Init, PlacedFactory } from "./SizedFactory";
import type { ViewFactory } from "./ViewFactory";

/** Lets an area name its cut mask before either of them exists. */
export interface CutmaskAreaRef {
  get(): CutmaskArea;
}

/** An area covers its whole view unless told otherwise. Its position is its centre. */
export abstract class ViewAreaFactory extends PlacedFactory {
  rotation = 0;
  mirrorX = false;
  mirrorY = false;
  /** In the area's own coordinates. */
  clipping: Path | null = null;
  cutmask: CutmaskAreaRef | null = null;
  opacity = 1;

  constructor(private readonly view: ViewFactory) {
    super(view.width, view.height);
    // In a view of 500 by 300 the area is centred at 250, 150. These are plain numbers, so a later
    // change of the view's size does not reach the area.
    this.setPosition(view.width / 2, view.height / 2);
  }

  get composition(): Composition {
    return this.view.composition;
  }

  get productDefinition(): ResolvedDefinition {
    return this.view.productDefinition;
  }

  abstract create(): ViewArea;

  protected get target(): Rectangle {
    return new Rectangle(this.x, this.y, this.width, this.height);
  }

  /** The arguments with which the constructors of most areas end. */
  protected get appearance() {
    // Resolved at creation and not when it is assigned; this throws if the factory of the mask has
    // not created it by then. Without a reference the result is null.
    const cutmask = this.cutmask?.get() ?? null;
    // `as const` makes this a tuple, which is what allows spreading it into the fixed parameters
    // of a constructor.
    return [
      this.rotation,
      this.mirrorX,
      this.mirrorY,
      this.clipping,
      cutmask,
      this.opacity,
    ] as const;
  }
}

/** The source is the part of the page group that is shown; its position is its top left corner. */
export class PageGroupAreaFactory extends ViewAreaFactory {
  /** An index into the composition's page groups. */
  pageGroup = 0;
  sourceLeft = 0;
  sourceTop = 0;
  /**
   * Fields are initialised after the base constructor has run, so this is the view's width: the
   * source starts as large as the area. A later change of the area's width leaves it alone.
   */
  sourceWidth = this.width;
  sourceHeight = this.height;
  preview = false;

  get sourceSize(): Dimension {
    return new Dimension(this.sourceWidth, this.sourceHeight);
  }

  set sourceSize(size: Dimension) {
    this.setSourceSize(size.getWidth(), size.getHeight());
  }

  setSourceSize(width: number, height: number): this {
    this.sourceWidth = width;
    this.sourceHeight = height;
    return this;
  }

  get sourcePosition(): Point {
    return new Point(this.sourceLeft, this.sourceTop);
  }

  set sourcePosition(position: Point) {
    this.setSourcePosition(position.getX(), position.getY());
  }

  setSourcePosition(left: number, top: number): this {
    this.sourceLeft = left;
    this.sourceTop = top;
    return this;
  }

  create(): PageGroupArea {
    const groups = this.composition.getPageGroups();
    const group = groups[this.pageGroup];
    // Negative, fractional and too large indexes all end here, since none of them finds an
    // element. With three groups the message gives the range 0-2.
    if (!group)
      throw new RangeError(
        `Page group index ${this.pageGroup} is out of bounds (0-${groups.length - 1})`,
      );
    const source = new Rectangle(this.sourcePosition, this.sourceSize);
    return new PageGroupArea(this.target, group, source, this.preview, ...this.appearance);
  }
}

export class ImageAreaFactory extends ViewAreaFactory {
  /** Units of the image in one millimetre of the view. */
  resolution = 1;
  /**
   * The base constructor has already stored the view, which `productDefinition` needs here. The
   * image gets the definition's base URI, against which a relative name such as "table.png" is
   * completed.
   */
  readonly image = new NinePatchFactory(this.productDefinition.baseURI);

  setupImage(init: Init<NinePatchFactory>): this {
    init(this.image);
    return this;
  }

  create(): ImageArea {
    return new ImageArea(this.target, this.image.create(), this.resolution, ...this.appearance);
  }
}

export class CutmaskAreaFactory extends ImageAreaFactory {
  private area: CutmaskArea | null = null;

  /**
   * The arrow function reads `area` only when it is called, so the reference can be handed out and
   * stored long before `create` fills the field.
   */
  readonly reference: CutmaskAreaRef = {
    get: () => {
      if (!this.area) throw new IllegalStateError("View area not created yet");
      return this.area;
    },
  };

  override create(): CutmaskArea {
    // Kept so that the areas created after it share this one object. Creating the mask again would
    // replace it for areas that are created later.
    this.area = new CutmaskArea(
      this.target,
      this.image.create(),
      this.resolution,
      ...this.appearance,
    );
    return this.area;
  }
}

export class BarcodeAreaFactory extends ViewAreaFactory {
  type = "qr";
  /** Without one, a sample of the type is shown. */
  value: string | null = null;

  create(): BarcodeArea {
    return new BarcodeArea(this.target, this.type, this.value, ...this.appearance);
  }
}

export class BleedAreaFactory extends ViewAreaFactory {
  /** SVG path data. */
  path: string | null = null;
  /**
   * These three are also the fallbacks of `addBleedMarks`, which reads them from the fresh
   * factory.
   */
  fillColor: string | null = "rgba(255, 0, 0, 0.4)";
  strokeColor: string | null = "rgba(255, 0, 0, 0.5)";
  hachures: number | null = 5;

  create(): BleedArea {
    // There is no default path, so `create` fails unless one was set. Only null counts as unset.
    if (this.path === null) throw new IllegalStateError("No bleed path set");
    const style = [this.fillColor, this.strokeColor, this.hachures] as const;
    // `appearance` cannot be spread here, as a bleed area is given neither a cut mask nor an
    // opacity.
    const placement = [this.rotation, this.mirrorX, this.mirrorY, this.clipping] as const;
    return new BleedArea(this.target, new Path(this.path), ...style, ...placement);
  }
}

export class ShapeAreaFactory extends ViewAreaFactory {
  scale = 1;
  scaleLineWidth = true;
  readonly shape = new ShapeFactory();

  setupShape(init: Init<ShapeFactory>): this {
    init(this.shape);
    return this;
  }

  create(): ShapeArea {
    // Taken apart because the constructor wants the scale between the rotation and the mirroring.
    // The opacity at the end of the tuple is not passed on.
    const [rotation, mirrorX, mirrorY, clipping, cutmask] = this.appearance;
    const { target, scaleLineWidth, scale } = this;
    return new ShapeArea(
      target,
      this.shape.create(),
      scaleLineWidth,
      rotation,
      scale,
      mirrorX,
      mirrorY,
      clipping,
      cutmask,
    );
  }
}
