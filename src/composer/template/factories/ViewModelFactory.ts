import { createTimeUUID } from "@/zirca/uuid";
import { EMPTY_NAME, type LocalizedName } from "../../model/View";
import type { ViewModel } from "../../model/ViewModel";
import type { ViewModelsFactory } from "./ViewModelsFactory";

/** The settings that flat and 3D view models share while a template builds them. */
export abstract class ViewModelFactory {
  id = createTimeUUID();
  /** Models with a lower one come first. */
  sortIndex = 0;
  name: LocalizedName = EMPTY_NAME;

  constructor(protected readonly modelsFactory: ViewModelsFactory) {}

  get composition(): ViewModelsFactory["composition"] {
    return this.modelsFactory.composition;
  }

  get productDefinition(): ViewModelsFactory["productDefinition"] {
    return this.modelsFactory.productDefinition;
  }

  abstract create(): ViewModel;
}
