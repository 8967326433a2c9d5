import type { LocalizedName } from "./View";
import type { View2D } from "./View2D";
import { ViewModel, type ViewModelUsage } from "./ViewModel";

/** A set of flat views. */
export class ViewModel2D extends ViewModel<View2D> {
  private readonly usages: readonly ViewModelUsage[];

  constructor(
    id: string,
    name: LocalizedName,
    views: readonly View2D[],
    usages: readonly ViewModelUsage[] = [],
  ) {
    super(id, name, views);
    this.usages = [...usages];
  }

  supports(usage: ViewModelUsage): boolean {
    return this.usages.includes(usage);
  }
}
