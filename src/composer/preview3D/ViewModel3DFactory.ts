import type { Options } from "../definition/optionMappings";
import { add, type Init } from "../template/factories/SizedFactory";
import { ViewModelFactory } from "../template/factories/ViewModelFactory";
import { View3DFactory } from "./View3DFactory";
import { ViewModel3D } from "./ViewModel3D";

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
