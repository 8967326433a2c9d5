import { inject, type ProviderToken } from "@angular/core";

const dialogScope = "$scope" as unknown as ProviderToken<angular.dialog.IDialogScope>;

/** A component that is the whole content of a dialog, and closes it with its answer. */
export abstract class AbstractDialog<Data extends object = object, Answer = boolean> {
  private readonly scope = inject(dialogScope);
  /** What the opener has handed over. */
  protected readonly data = (this.scope.ngDialogData ?? {}) as Partial<Data>;

  close(answer: Answer): void {
    this.scope.closeThisDialog(answer);
  }
}
