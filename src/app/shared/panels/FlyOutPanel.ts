import {
  afterRenderEffect,
  Component,
  type ElementRef,
  Input,
  inject,
  viewChild,
} from "@angular/core";
import { lendFocus } from "@/vrx-ui/sheet/lendFocus";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { downgrade } from "../../utils/bridge/marks";
import { SvgIcon } from "../buttons/SvgIcon";
import { NavigationHeader } from "../header/NavigationHeader";
import { MessagePipe } from "../pipes/MessagePipe";
import { InformationMark } from "../popover/InformationMark";
import { AbstractOverlayPanel } from "./AbstractOverlayPanel";
import { OverlayPanel } from "./OverlayPanel";
import type { SlidePosition } from "./Slide";

/** Covers its container with content below a title and a way back. */
@downgrade()
@Component({
  selector: "fly-out-panel",
  imports: [InformationMark, MessagePipe, NavigationHeader, OverlayPanel, SvgIcon],
  template: `
    <overlay-panel
      [isOpen]="isOpened"
      [hasOverlay]="true"
      [fixed]="true"
      [slidePosition]="slidePosition"
      (afterOpen)="handleSlideEnd(true)"
      (afterClose)="handleSlideEnd(false)"
    >
      <div #column class="column" role="group" tabindex="-1" [attr.aria-label]="title">
        <navigation-header>
          <button type="button" [attr.aria-label]="'app.panel.back.label' | message" (click)="close()">
            <svg-icon path="images/head_back_thin" [class]="slidePosition" [normalColor]="backIconColor" />
          </button>
          <h2 [style.font-size]="fontSize">{{ title }}</h2>
          <span class="end">
            @if (description) {
              <information-mark [description]="description" [contentPadding]="8" />
            }
          </span>
        </navigation-header>
        <div class="content"><ng-content /></div>
      </div>
    </overlay-panel>
  `,
  styles: `
    .column, .content { display: flex; flex-direction: column; }
    .column { height: 100%; outline: none; }
    .content { flex: auto; min-height: 0; }
    navigation-header { flex: none; align-items: center; padding: 0 var(--s1); }
    button, .end { flex: none; display: grid; place-items: center; width: 44px; height: 44px; }
    h2 { flex: auto; text-align: center; }
    svg-icon { width: 24px; height: 24px; }
    .bottom { rotate: -90deg; }
    .top { rotate: 90deg; }
    .right { rotate: 180deg; }
  `,
  host: { "[attr.title]": "null" },
})
export class FlyOutPanel extends AbstractOverlayPanel {
  @Input() slidePosition: SlidePosition = "right";
  @Input() title = "";
  @Input() description?: string | null;

  private readonly column = viewChild.required<ElementRef<HTMLElement>>("column");
  private readonly branding = inject(BrandingService);
  protected readonly fontSize = growingFontSize(this.branding, "medium");
  protected readonly backIconColor = this.branding.getBrandingValue<string>(
    ["colors", "secondary-color"],
    "#3f4245",
  );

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
