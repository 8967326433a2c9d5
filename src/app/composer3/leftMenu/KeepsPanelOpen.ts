import { DestroyRef, Directive, inject } from "@angular/core";
import { SelectComponent } from "@/vrx-ui/select/SelectComponent";
import { ClosablePanelService } from "../../services/ClosablePanelService";
import { PanelService } from "../core/PanelService";

/** While the select's list is open, Escape and Back close the list, not the panel around it. */
@Directive({ selector: "ui-select[keepsPanelOpen]" })
export class KeepsPanelOpen {
  private readonly stacks = [inject(ClosablePanelService), inject(PanelService)];

  constructor() {
    inject(SelectComponent).isOverlayOpen.subscribe((isOpen) => this.block(isOpen));
    inject(DestroyRef).onDestroy(() => this.block(false));
  }

  private block(blocked: boolean): void {
    for (const stack of this.stacks) stack.blocked = blocked;
  }
}
