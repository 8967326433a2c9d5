/*
 * Holds the definition, the settings and the composition for the factories of flat and 3D view
 * models, which read them through this object, and builds the models in sorted order. `sortIndex`
 * is read only in `create`, so it can still change after a model was added.
 */
import type { Composition } from "../../composition/Composition";
import type { ProjectSettings } from "../../definition/ProjectSettings";
import type { ResolvedDefinition } from "../../definition/productDefinition";
import { ViewModels } from "../../model/ViewModels";
import { add, type Init } from "./SizedFactory";
import { ViewModel2DFactory } from "./ViewModel2DFactory";
import { ViewModel3DFactory } from "./ViewModel3DFactory";
import type { ViewModelFactory } from "./ViewModelFactory";

/** Collects the ways in which a template shows a composition. */
export class ViewModelsFactory {
  private readonly models: ViewModelFactory[] = [];

  constructor(
    readonly productDefinition: ResolvedDefinition,
    readonly settings: ProjectSettings,
    readonly composition: Composition,
  ) {}

  addModel(init: Init<ViewModel2DFactory>): this {
    add(this.models, new ViewModel2DFactory(this), init);
    return this;
  }

  addModel3D(init: Init<ViewModel3DFactory>): this {
    add(this.models, new ViewModel3DFactory(this), init);
    return this;
  }

  create(): ViewModels {
    // Sorts a copy, so the list keeps its order. Sorting is stable: models with equal indexes stay
    // in list order.
    const sorted = [...this.models].sort((a, b) => a.sortIndex - b.sortIndex);
    return new ViewModels(sorted.map((model) => model.create()));
  }
}
