/*
 * Builds products made of equal flat pieces, each piece being a page group with one page. The
 * composition and the print, edit and optional 3D models all use the same measured size, which
 * includes the bleed. Printing shows the bare page, while editing places it within artwork that
 * may lie under it, over it, or cut it to a shape. The index of a piece is also its page group
 * number, which ties the views to the composition.
 */
import { Path } from "@/duvane/geometry/Path";
import { Dimension } from "@/zirca/math/Dimension";
import { Insets, type InsetsJSON } from "@/zirca/math/Insets";
import { type Mapped, type Options, resolve } from "../definition/optionMappings";
import type { ProjectSettings } from "../definition/ProjectSettings";
import type { BleedStyle, ResolvedDefinition } from "../definition/productDefinition";
import { isPreview3DAvailable } from "../preview3D/support";
import type { ImageAreaFactory } from "./factories/areaFactories";
import type { CompositionFactory } from "./factories/CompositionFactory";
import type { ViewFactory } from "./factories/ViewFactory";
import type { ViewModelsFactory } from "./factories/ViewModelsFactory";
import {
  addBleedMarks,
  addFill,
  addLines,
  type Box,
  hole,
  inset,
  rectangle,
  viewName,
} from "./marks";
import { checkCount, readBleed, type Size, type SizeValue, turnBleed, withBleed } from "./measures";
import { ProductTemplate } from "./ProductTemplate";
import { showPrintInScene } from "./simplePreview3D";

export interface SimpleProductDefinition extends ResolvedDefinition {
  readonly printSize?: SizeValue;
  readonly printWidth?: Mapped<number>;
  readonly printHeight?: Mapped<number>;
  readonly bleedSize?: Mapped<number | InsetsJSON>;
  readonly rotated?: Mapped<boolean>;
  readonly pages?: Mapped<number>;
  /**
   * Leads to a 3D model only where the 3D preview is available.
   */
  readonly scene?: Mapped<string>;

  /** Artwork under the page, over it, and the shape to which it is cut. */
  readonly backgroundImage?: Mapped<string>;
  readonly overlayImage?: Mapped<string>;
  readonly cutmaskImage?: Mapped<string>;
  /** The size of the artwork in units of its own, and the place of the page in it. */
  readonly viewAreaWidth?: number;
  readonly viewAreaHeight?: number;
  readonly pageAreaLeft?: number;
  readonly pageAreaTop?: number;
  readonly pageAreaWidth?: number;
  readonly pageAreaHeight?: number;
  /**
   * A path in the units of the artwork; it is moved and stretched onto the page.
   */
  readonly pageAreaClipping?: string;
  /** The artwork's borders, which don't stretch with the page, and the millimetres in one of their units. */
  readonly splitTop?: number;
  readonly splitRight?: number;
  readonly splitBottom?: number;
  readonly splitLeft?: number;
  readonly splitScale?: number;
}

/** Products of one or more flat pieces of the same size: cards, mugs, puzzles. */
export class SimpleProductTemplate extends ProductTemplate<SimpleProductDefinition> {
  resolvePrintSize(
    definition: SimpleProductDefinition,
    options: Options,
    rotated = false,
    bleed = Insets.NONE,
  ): Size {
    const { printSize, printWidth, printHeight } = definition;
    return withBleed(this.resolveSize(printSize, printWidth, printHeight, options), bleed, rotated);
  }

  getBleedSize(definition: SimpleProductDefinition, options: Options): Insets {
    return readBleed(definition.bleedSize, options);
  }

  /**
   * The returned bleed is already turned for a rotated print, while the size is derived from the
   * bleed as defined, together with the flag.
   */
  private measure(definition: SimpleProductDefinition, options: Options) {
    const rotated = resolve(definition.rotated, options, false);
    const bleed = this.getBleedSize(definition, options);
    const size = this.resolvePrintSize(definition, options, rotated, bleed);
    return {
      rotated,
      bleed: rotated ? turnBleed(bleed) : bleed,
      size,
      pieces: checkCount(resolve(definition.pages, options, 1), "pages"),
    };
  }

  protected defineComposition(
    factory: CompositionFactory,
    definition: SimpleProductDefinition,
    settings: ProjectSettings,
  ): void {
    const { bleed, size, pieces } = this.measure(definition, settings.getOptions());
    for (let piece = 0; piece < pieces; piece++) {
      // One group for each piece, added in order, so that the views can use the piece's index as
      // the group number.
      factory.addPageGroup((group) =>
        group.addPage((page) => {
          page.setSize(...size).bleedSize = bleed;
        }),
      );
    }
  }

  protected defineViewModels(
    factory: ViewModelsFactory,
    definition: SimpleProductDefinition,
    settings: ProjectSettings,
  ): void {
    const options = settings.getOptions();
    const { rotated, bleed, size, pieces } = this.measure(definition, options);

    factory.addModel((model) => {
      model.id = "print";
      model.usages = ["print"];
      for (let piece = 0; piece < pieces; piece++) {
        model.addView((view) => {
          // Names count from 1, page groups from 0.
          view.name = viewName(piece + 1);
          view.setSize(...size).addPageGroupArea((area) => {
            area.pageGroup = piece;
            area.preview = true;
          });
        });
      }
    });

    const sceneURL = resolve(definition.scene, options);
    if (sceneURL && isPreview3DAvailable()) {
      factory.addModel3D((model) => {
        model.id = "preview3D";
        model.addView((view) => {
          view.sceneURL = sceneURL;
          // This size includes the bleed and is already rotated; the flag goes to the scene
          // separately.
          view.printSize = new Dimension(...size);
          view.scenePostProcessor = (scene, _canvas, printModel) =>
            showPrintInScene(scene, printModel, rotated);
        });
      });
    }

    factory.addModel((model) => {
      model.id = "edit";
      model.usages = ["edit", "preview"];
      for (let piece = 0; piece < pieces; piece++) {
        model.addView((view) => defineEditView(view, definition, options, piece, size, bleed));
      }
    });
  }
}

/**
 * Fits the artwork and the page together in millimetres. Say the artwork is 1000 by 800 units, its
 * page area 500 by 400 at 250, 200, and the print 100 by 80. The scale is then 0.2, the page lies
 * at 50, 40, and the view measures 200 by 160.
 */
function defineEditView(
  view: ViewFactory,
  definition: SimpleProductDefinition,
  options: Options,
  piece: number,
  [width, height]: Size,
  bleed: Insets,
): void {
  // Without any of these measures the artwork is as large as the page, the scale is 1 and the view
  // is just the page.
  const artWidth = definition.viewAreaWidth ?? width;
  const artHeight = definition.viewAreaHeight ?? height;
  const left = definition.pageAreaLeft ?? 0;
  const top = definition.pageAreaTop ?? 0;
  const pageWidth = definition.pageAreaWidth ?? artWidth;
  const pageHeight = definition.pageAreaHeight ?? artHeight;
  // A given split scale keeps the borders at a fixed size while the page stretches. With artwork
  // 120 wide, a page area of 100 and a split scale of 1, a page of 300 gives a view of 320: the
  // borders still take 20.
  const scale = definition.splitScale ?? width / pageWidth;
  const page: Box = [left * scale, top * scale, width, height];

  // Returns a setup function that suits image and cutmask areas alike, so all artwork is laid out
  // the same way and stays aligned. The resolution is units per millimetre, so a scale of 0.2
  // gives 5.
  const show = (url: string) => (area: ImageAreaFactory) => {
    const { splitTop, splitRight, splitBottom, splitLeft } = definition;
    area.resolution = 1 / scale;
    area.image.url = url;
    area.image
      .setSize(artWidth, artHeight)
      .setSplitting(splitTop ?? 0, splitRight ?? 0, splitBottom ?? 0, splitLeft ?? 0);
  };
  const background = resolve(definition.backgroundImage, options);
  const overlay = resolve(definition.overlayImage, options);
  const mask = resolve(definition.cutmaskImage, options);

  view.name = viewName(piece + 1);
  view.setSize(width + (artWidth - pageWidth) * scale, height + (artHeight - pageHeight) * scale);
  // The mask is created first because the areas that follow refer to it; without a mask image they
  // get null.
  const cutmask = mask ? view.addCutmaskArea(show(mask)) : null;

  // Where no artwork lies under the page, a white sheet stands for the paper, cut to the same
  // mask.
  if (background) view.addImageArea(show(background));
  else addFill(view, rectangle(page), "#fff", cutmask);

  view.addPageGroupArea((area) => {
    area.pageGroup = piece;
    area.cutmask = cutmask;
    // The position is the page's centre, hence the added halves. Source and target size are equal,
    // so the page is shown unscaled.
    area
      .setPosition(page[0] + width / 2, page[1] + height / 2)
      .setSize(width, height)
      .setSourceSize(width, height);
    if (definition.pageAreaClipping) {
      // The path is moved to the page's corner first, while its numbers are still artwork units;
      // scaling first would make the offsets wrong. Each direction has its own factor, so the
      // shape follows a page stretched in only one of them.
      area.clipping = new Path(definition.pageAreaClipping)
        .translate(-left, -top)
        .scale(width / pageWidth, height / pageHeight);
    }
  });

  // The outline is drawn only when there is neither overlay nor background to show where the page
  // ends.
  if (overlay) view.addImageArea(show(overlay));
  else if (!background) addLines(view, rectangle(page), cutmask);

  // Marks the ring between the page's edge and the inset rectangle, on top of all other areas.
  if (!bleed.isEmpty())
    addBleedMarks(
      view,
      rectangle(page) + hole(inset(page, bleed)),
      withoutNulls(definition.bleedStyle),
      options,
    );
}

/** A null leaves the default here, while in books and canvases it switches that part off. */
function withoutNulls(style: BleedStyle | null | undefined): BleedStyle {
  // Only null is dropped; a 0 or false in the style is still passed on.
  return Object.fromEntries(Object.entries(style ?? {}).filter(([, value]) => value !== null));
}
