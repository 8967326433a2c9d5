import { afterRenderEffect, Component, type ElementRef, Input, viewChild } from "@angular/core";
import { lendFocus } from "@/vrx-ui/sheet/lendFocus";
import { downgrade } from "../../utils/bridge/marks";
import { AbstractOverlayPanel } from "./AbstractOverlayPanel";
import { OverlayPanel } from "./OverlayPanel";
import { PanelHeader } from "./PanelHeader";
import type { SlidePosition } from "./Slide";

/** Covers its container with content below a title and a way back. */
@downgrade()
@Component({
  selector: "fly-out-panel",
  imports: [OverlayPanel, PanelHeader],
  template: `
    <overlay-panel
      [isOpen]="isOpened"
      [hasOverlay]="true"
      [fixed]="true"
      [slidePosition]="slidePosition"
      (afterOpen)="onPanelAnimationDone(true)"
      (afterClose)="onPanelAnimationDone(false)"
    >
      <div #column class="column" role="group" tabindex="-1" [attr.aria-label]="title">
        <panel-header
          class="centred"
          [title]="title"
          [description]="description"
          [slidePosition]="slidePosition"
          (back)="close()"
        />
        <div class="content"><ng-content /></div>
      </div>
    </overlay-panel>
  `,
  styles: `
    .column, .content { display: flex; flex-direction: column; }
    .column { height: 100%; outline: none; }
    .content { flex: auto; min-height: 0; }
  `,
  host: { "[attr.title]": "null" },
})
export class FlyOutPanel extends AbstractOverlayPanel {
  @Input() slidePosition: SlidePosition = "right";
  @Input() title = "";
  @Input() description?: string | null;

  private readonly column = viewChild.required<ElementRef<HTMLElement>>("column");

  constructor() {
    super();
    afterRenderEffect((onCleanup) => {
      if (!this.isOpened) return;
      const column = this.column().nativeElement;
      const returnFocus = lendFocus(column);
      const uncover = coverRest(column);
      onCleanup(() => {
        uncover();
        returnFocus();
      });
    });
  }

  protected override closeByInput(): void {
    this.close();
  }
}

/** Keys and screen readers must not reach what lies under the panel: all else in the box that it fills. */
function coverRest(panel: HTMLElement): () => void {
  const covered: Element[] = [];
  const container = (panel.offsetParent as HTMLElement | null)?.offsetParent;
  for (let inner: Element = panel; container?.contains(inner.parentElement); ) {
    const parent = inner.parentElement!;
    covered.push(
      ...[...parent.children].filter((each) => each !== inner && !each.matches("[inert]")),
    );
    inner = parent;
  }
  for (const element of covered) element.toggleAttribute("inert", true);
  return () => {
    for (const element of covered) element.toggleAttribute("inert", false);
  };
}
