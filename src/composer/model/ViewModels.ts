import { IllegalArgumentError } from "@/zirca/errors";
import type { ViewModel, ViewModelUsage } from "./ViewModel";
import type { ViewModel2D } from "./ViewModel2D";
import type { ViewModel3D } from "./ViewModel3D";

type ModelFor<Usage extends ViewModelUsage> = Usage extends "preview3D" ? ViewModel3D : ViewModel2D;

/** The view models of a project. Callers ask by usage, and need not know the kind of product. */
export class ViewModels {
  private readonly models: readonly ViewModel[];

  constructor(models: readonly ViewModel[] = []) {
    this.models = [...models];
  }

  getAll<Usage extends ViewModelUsage>(usage: Usage): ModelFor<Usage>[];
  getAll(usage?: ViewModelUsage | null): ViewModel[];
  getAll(usage?: ViewModelUsage | null): ViewModel[] {
    return this.models.filter((model) => !usage || model.supports(usage));
  }

  getFirst<Usage extends ViewModelUsage>(usage: Usage): ModelFor<Usage> {
    const [model] = this.getAll(usage);
    if (model === undefined) {
      throw new IllegalArgumentError(`No view model found for usage: ${usage}`);
    }
    return model;
  }

  has(usage: ViewModelUsage): boolean {
    return this.models.some((model) => model.supports(usage));
  }

  get(id: string): ViewModel {
    const model = this.models.find((candidate) => candidate.getId() === id);
    if (model === undefined) throw new IllegalArgumentError(`View model not found: ${id}`);
    return model;
  }
}
