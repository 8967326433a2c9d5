/*
 * Collects the areas of one flat view as factories and turns them into a `View2D` at the end. An
 * add method constructs its area factory at once, so the factory reads the view's size at that
 * moment, while the model objects come into being only in `create`. The definition and the
 * composition are passed through from the view model's factory, which is how areas reach them.
 */
import { isRecord } from "@/zirca/object";
import type { Composition } from "../../composition/Composition";
import { isCanvasDefinition, type ResolvedDefinition } from "../../definition/productDefinition";
import { EMPTY_NAME, type LocalizedName } from "../../model/View";
import { View2D } from "../../model/View2D";
import {
  BarcodeAreaFactory,
  BleedAreaFactory,
  CutmaskAreaFactory,
  type CutmaskAreaRef,
  ImageAreaFactory,
  PageGroupAreaFactory,
  ShapeAreaFactory,
  type ViewAreaFactory,
} from "./areaFactories";
import { add, type Init, SizedFactory } from "./SizedFactory";
import type { ViewModelFactory } from "./ViewModelFactory";

/** Builds a flat view. An area starts out with the size that the view has when it is added. */
export class ViewFactory extends SizedFactory {
  name: LocalizedName = EMPTY_NAME;
  private readonly areas: ViewAreaFactory[] = [];

  constructor(private readonly modelFactory: ViewModelFactory) {
    // The view starts at 0 by 0, so its size has to be set before adding areas that are to cover
    // it.
    super(0, 0);
  }

  get composition(): Composition {
    return this.modelFactory.composition;
  }

  get productDefinition(): ResolvedDefinition {
    return this.modelFactory.productDefinition;
  }

  addPageGroupArea(init?: Init<PageGroupAreaFactory>): void {
    add(this.areas, new PageGroupAreaFactory(this), init);
  }

  /** Must come before the areas that it cuts. */
  addCutmaskArea(init: Init<CutmaskAreaFactory>): CutmaskAreaRef {
    const cutmask = new CutmaskAreaFactory(this);
    add(this.areas, cutmask, init);
    // The mask itself does not exist yet; the reference is resolved while `create` runs.
    return cutmask.reference;
  }

  addImageArea(init: Init<ImageAreaFactory>): void {
    add(this.areas, new ImageAreaFactory(this), init);
  }

  addBarcodeArea(init?: Init<BarcodeAreaFactory>): void {
    add(this.areas, new BarcodeAreaFactory(this), init);
  }

  addShapeArea(init: Init<ShapeAreaFactory>): void {
    add(this.areas, new ShapeAreaFactory(this), init);
  }

  addBleedArea(init: Init<BleedAreaFactory>): void {
    add(this.areas, new BleedAreaFactory(this), init);
  }

  create(): View2D {
    const { separateFiles, multiPanel } = this.productDefinition;
    // A canvas can also ask for separate files in its `multiPanel` record; `isRecord` keeps a
    // missing one from being read.
    const hasPanelFiles =
      isCanvasDefinition(this.productDefinition) &&
      isRecord(multiPanel) &&
      Boolean(multiPanel.separateFiles);
    // Goes through the list in order, because a reference to a cut mask throws until that mask has
    // been created.
    const areas = this.areas.map((area) => area.create());
    return new View2D(this.name, this.size, areas, {
      endOfFile: separateFiles === true || hasPanelFiles,
    });
  }
}
