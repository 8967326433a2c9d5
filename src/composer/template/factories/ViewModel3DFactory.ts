/*
 * Gathers the 3D views of one view model and builds them when the model itself is built. The
 * options are asked of the project settings at each access, so no copy is held here that could
 * become stale.
 */
import type { Options } from "../../definition/optionMappings";
import { ViewModel3D } from "../../model/ViewModel3D";
import { add, type Init } from "./SizedFactory";
import { View3DFactory } from "./View3DFactory";
import { ViewModelFactory } from "./ViewModelFactory";

/** Collects the 3D views that a template describes. */
export class ViewModel3DFactory extends ViewModelFactory {
  readonly views: View3DFactory[] = [];

  get options(): Options {
    return this.modelsFactory.settings.getOptions();
  }

  addView(init: Init<View3DFactory>): this {
    add(this.views, new View3DFactory(this), init);
    return this;
  }

  create(): ViewModel3D {
    const views = this.views.map((view) => view.create());
    return new ViewModel3D(this.id, this.name, views);
  }
}
