import { Component, Input, inject } from "@angular/core";
import { SvgIcon } from "../../shared/buttons/SvgIcon";
import { NavigationHeader } from "../../shared/header/NavigationHeader";
import { Slide } from "../../shared/panels/Slide";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { InformationMark } from "../../shared/popover/InformationMark";
import { EditorUIService } from "../ui/EditorUIService";
import { AbstractSlidingPanel, createTemplate, slidingPanelStyles } from "./AbstractSlidingPanel";

/** A panel below its title and a way back. A collapsed sidebar expands for it. */
@Component({
  selector: "titled-sliding-panel",
  imports: [InformationMark, MessagePipe, NavigationHeader, Slide, SvgIcon],
  template: createTemplate(`
    <navigation-header [class.hasDescription]="description">
      <button
        type="button"
        [class]="'from-' + slidePosition"
        [title]="'app.panel.back.label' | message"
        (click)="close()"
      >
        <svg-icon path="images/head_back_thin" [normalColor]="closeIconColor" />
      </button>
      <h2 [style.font-size]="fontSizeMedium">{{ title }}</h2>
      @if (description) {
        <information-mark [description]="description" [contentPadding]="8" />
      }
    </navigation-header>
    <ng-content />
  `),
  styles: [
    slidingPanelStyles,
    `
      navigation-header {
        flex: none;
        align-items: center;
        height: 52px;
        padding: 0 var(--s4) 0 var(--s1);
        background: var(--paper);
      }
      button { flex: none; display: grid; place-items: center; width: 44px; height: 44px; border-radius: 50%; outline-offset: -2px; }
      @media (hover: hover) { button:hover { background: var(--ground); } }
      svg-icon { width: 24px; height: 24px; }
      .from-bottom { rotate: -90deg; }
      .from-top { rotate: 90deg; }
      h2 { flex: auto; }
    `,
  ],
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
