/*
 * Gathers the flat views of one view model and builds them, in the order of its list, when
 * `create` runs. `addView` hands back the factory itself, so that calls can be chained.
 */
import type { ViewModelUsage } from "../../model/ViewModel";
import { ViewModel2D } from "../../model/ViewModel2D";
import { add, type Init } from "./SizedFactory";
import { ViewFactory } from "./ViewFactory";
import { ViewModelFactory } from "./ViewModelFactory";

export class ViewModel2DFactory extends ViewModelFactory {
  usages: readonly ViewModelUsage[] = [];
  private readonly views: ViewFactory[] = [];

  addView(init: Init<ViewFactory>): this {
    add(this.views, new ViewFactory(this), init);
    return this;
  }

  create(): ViewModel2D {
    return new ViewModel2D(
      this.id,
      this.name,
      this.views.map((view) => view.create()),
      this.usages,
    );
  }
}
