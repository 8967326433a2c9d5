import { Component, Input, inject } from "@angular/core";
import { PanelHeader } from "../../shared/panels/PanelHeader";
import { Slide } from "../../shared/panels/Slide";
import { EditorUIService } from "../ui/EditorUIService";
import { AbstractSlidingPanel, createTemplate, slidingPanelStyles } from "./AbstractSlidingPanel";

/** A panel below its title and a way back. A collapsed sidebar expands for it. */
@Component({
  selector: "titled-sliding-panel",
  imports: [PanelHeader, Slide],
  template: createTemplate(`
    <panel-header
      [title]="title"
      [description]="description"
      [slidePosition]="slidePosition"
      (back)="close()"
    />
    <ng-content />
  `),
  styles: slidingPanelStyles,
})
export class TitledSlidingPanel extends AbstractSlidingPanel {
  @Input() description = "";
  override fill = true;
  override hasBackdrop = true;

  constructor() {
    super();
    const ui = inject(EditorUIService);
    this.onOpen.subscribe(() => ui.handlePanelOpen());
    this.onClose.subscribe(() => ui.handlePanelClosed());
  }
}
