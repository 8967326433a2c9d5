import type { LocalizedName, View } from "./View";

/** What the views of a model are good for. */
export type ViewModelUsage = "print" | "edit" | "preview" | "preview3D";

/** A named set of a project's views: as they are printed, edited or previewed. */
export abstract class ViewModel<V extends View = View> {
  private readonly views: readonly V[];

  constructor(
    private readonly id: string,
    private readonly name: LocalizedName,
    views: readonly V[],
  ) {
    this.views = [...views];
  }

  abstract supports(usage: ViewModelUsage): boolean;

  getId(): string {
    return this.id;
  }

  getName(): LocalizedName {
    return this.name;
  }

  /** In a print model, in the order of the printed pages or panels. */
  getViews(): readonly V[] {
    return this.views;
  }

  containsView(view: View): boolean {
    return this.views.some((own) => own === view);
  }
}
