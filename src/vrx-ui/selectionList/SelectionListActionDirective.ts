import { Directive, EventEmitter, Input, inject, Output } from "@angular/core";
import { IllegalStateError } from "@/zirca/errors";
import { onHostTap } from "../pointer/TapDirective";

/** What an action needs of the controls around it. */
export abstract class SelectionControls {
  abstract getSelectedIndices(): number[];
  abstract deselectAll(): void;
}

/** Makes an element of the selection bar report the positions of the selected items when it is tapped. */
@Directive({ selector: "[uiSelectionListAction]" })
export class SelectionListActionDirective {
  @Input() deselectAllOnExecution = false;
  @Output() readonly onExecute = new EventEmitter<number[]>();

  constructor() {
    const controls = inject(SelectionControls, { optional: true });
    if (!controls) {
      throw new IllegalStateError(
        "SelectionListActionDirective needs to be hosted inside Component of type SelectionListControlsComponent",
      );
    }
    onHostTap(() => {
      this.onExecute.emit(controls.getSelectedIndices());
      if (this.deselectAllOnExecution) controls.deselectAll();
    });
  }
}
