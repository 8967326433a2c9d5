/*
 * Turns a canvas definition and the chosen options into one page and the views that show it.
 * Composition and view models both start from the same measuring step, so they agree on sizes,
 * bleed and panels. Once content exists, a separate conversion adapts it to the number of panels,
 * and it has to work in both directions because options can change from one panel to several and
 * back.
 */
import { Insets } from "@/zirca/math/Insets";
import type { Composition } from "../composition/Composition";
import { type Options, resolve } from "../definition/optionMappings";
import type { ProjectSettings } from "../definition/ProjectSettings";
import {
  type CanvasDefinition,
  type CanvasMeasures,
  getPanels,
  type MultiPanelOptions,
} from "./canvasMeasures";
import { addCanvasPreview3D } from "./canvasPreview3D";
import { defineCollapsedView, defineExpandedView, definePrintView, isWrapped } from "./canvasViews";
import type { CompositionFactory } from "./factories/CompositionFactory";
import type { ViewModelsFactory } from "./factories/ViewModelsFactory";
import { checkCount, readBleed, readSize, type Size, turnBleed, withBleed } from "./measures";
import { ProductTemplate } from "./ProductTemplate";

/** What can't be done with a picture that spans several panels. */
const FIXED = ["move", "rotate", "resize", "remove", "change-order"] as const;

/** Wall pictures: one page that may be split over several panels, each folded around a stretcher. */
export class CanvasTemplate extends ProductTemplate<CanvasDefinition> {
  /**
   * A grid wins over separate columns and rows, which default to 1 each. The product is what gets
   * checked: 3 columns by 2 rows count as 6 panels.
   */
  getMultiPanelOptions({ multiPanel }: CanvasDefinition, options: Options): MultiPanelOptions {
    const [columns, rows] =
      multiPanel?.grid != null
        ? readSize(multiPanel.grid, options)
        : [resolve(multiPanel?.columns, options, 1), resolve(multiPanel?.rows, options, 1)];
    checkCount(columns * rows, "panels");
    return {
      columns,
      rows,
      spacing: resolve(multiPanel?.spacing, options, 5),
      separateFiles: multiPanel?.separateFiles ?? false,
    };
  }

  resolveCanvasSize(
    { size, width, height }: CanvasDefinition,
    options: Options,
    rotated = false,
    bleed = Insets.NONE,
  ): Size {
    return withBleed(this.resolveSize(size, width, height, options), bleed, rotated);
  }

  getBleedSize(definition: CanvasDefinition, options: Options): Insets {
    return readBleed(definition.bleedSize, options);
  }

  /**
   * The returned bleed is already turned for a rotated canvas, while resolveCanvasSize is given
   * the bleed as defined, together with the flag.
   */
  private measure(definition: CanvasDefinition, options: Options): CanvasMeasures {
    const bleed = this.getBleedSize(definition, options);
    const rotated = resolve(definition.rotated, options, false);
    const [width, height] = this.resolveCanvasSize(definition, options, rotated, bleed);
    // The depth falls back to the edge size before it is resolved, so an edge of 20 without a
    // depth gives a depth of 20; the 10 is for when neither is set.
    return {
      ...this.getMultiPanelOptions(definition, options),
      width,
      height,
      bleed: rotated ? turnBleed(bleed) : bleed,
      edgeSize: resolve(definition.edgeSize, options, 0),
      edgeType: resolve(definition.edgeType, options, "wrap"),
      depth: resolve(definition.depth ?? definition.edgeSize, options, 10),
      canvasType: resolve(definition.canvasType, options, "canvas"),
      frameWidth: resolve(definition.frameWidth, options, 0),
      frameOverlap: resolve(definition.frameOverlap, options, 0.5),
      frameOpacity: resolve(definition.frameOpacity, options, 0),
      frameImage: resolve(definition.frameImage, options) ?? null,
      frameScene: resolve(definition.frameScene, options) ?? null,
    };
  }

  protected defineComposition(
    factory: CompositionFactory,
    definition: CanvasDefinition,
    settings: ProjectSettings,
  ): void {
    const canvas = this.measure(definition, settings.getOptions());
    // Wrapped edges are designed with the page, and lost to the front like its bleed.
    const edges = new Insets(isWrapped(canvas) ? canvas.edgeSize : 0);
    factory.addPageGroup((group) =>
      group.addPage((page) => {
        // The edges go once around the whole grid, not around each panel: two columns of 300 are
        // 600 wide before the edges are added. The spacing between panels is no part of the page.
        page.setSize(
          ...withBleed([canvas.width * canvas.columns, canvas.height * canvas.rows], edges),
        );
        page.bleedSize = canvas.bleed.add(edges);
      }),
    );
  }

  protected defineViewModels(
    factory: ViewModelsFactory,
    definition: CanvasDefinition,
    settings: ProjectSettings,
  ): void {
    const options = settings.getOptions();
    const canvas = this.measure(definition, options);
    // A frame swaps the sort indexes of the two editing models: collapsed then gets 1 and expanded
    // 2, otherwise it is the other way round.
    const isFramed = canvas.frameWidth !== 0;

    factory.addModel((model) => {
      model.id = "print";
      model.usages = ["print"];
      // Each panel from getPanels becomes a print view of its own, though all panels share a
      // single page.
      for (const panel of getPanels(canvas))
        model.addView((view) => definePrintView(view, canvas, panel));
    });
    // Without edges there is nothing to unfold, so the collapsed model is the only one left for
    // editing.
    if (canvas.edgeSize > 0) {
      factory.addModel((model) => {
        model.id = "expanded";
        model.usages = ["edit"];
        model.sortIndex = isFramed ? 2 : 1;
        model.addView((view) => defineExpandedView(view, canvas, options));
      });
    }
    // This model is added whatever the edges are, since no other one here is used for the flat
    // preview.
    factory.addModel((model) => {
      model.id = "collapsed";
      model.usages = ["edit", "preview"];
      model.sortIndex = isFramed ? 1 : 2;
      model.addView((view) => defineCollapsedView(view, canvas, options));
    });
    addCanvasPreview3D(factory, canvas);
  }

  /** Without layouts, the first picture is fixed over all panels, and freed again when only one is left. */
  override convertComposition(
    composition: Composition,
    definition: CanvasDefinition,
    settings: ProjectSettings,
  ): void {
    if (composition.getPageLayoutProviders().length > 0) return;
    const { columns, rows } = this.getMultiPanelOptions(definition, settings.getOptions());
    const [first, second] = composition.getPictureElements();
    if (columns <= 1 && rows <= 1) {
      // Undoes the restrictions set at the end of this method, in case the picture was fixed while
      // there were more panels.
      for (const operation of FIXED) first?.allow(operation);
      // Where a layout has placed a single photo, its margins go with it.
      const isPlaced = first !== undefined && first.getPage().getLayoutId() !== null;
      // A second picture, or a page without a layout, means the arrangement is kept as it is.
      if (isPlaced && !second && first.isMaximizable()) first.sendToBack().maximize();
      return;
    }
    // A composition without pictures gets a new one, so that there is something to span the
    // panels.
    const picture = first ?? composition.getPage(0).addPictureElement();
    const page = picture.getPage();
    picture.sendToBack();
    // The first two values are the centre: on a page of 600 by 400 the picture gets 300, 200, 600,
    // 400.
    picture.setRectangle(
      page.getWidth() / 2,
      page.getHeight() / 2,
      page.getWidth(),
      page.getHeight(),
    );
    // A turned rectangle of exactly the page's size would leave corners of the page bare.
    picture.setRotation(0);
    // A frame that can't take this shape would pull the picture out of place when it is next opened.
    const frame = picture.getFrame();
    // This has to follow setRectangle, because the frame is tested against the picture's new size.
    if (frame && !frame.getValidSize(picture).equals(picture.getSize())) picture.setFrame(null);
    // The same list serves here and in the single-panel branch; an operation restricted outside it
    // would never be freed there.
    for (const operation of FIXED) picture.restrict(operation);
  }
}
