/*
 * Shows the teaser's picture behind the projected content, with a link. The teaser's own address
 * comes before the one in the branding, and a click on the section leads to the same place as the
 * link inside it. If the teaser can't be loaded, a warning is logged and the branding's address,
 * if there is one, still works.
 */
import { Component, inject, signal } from "@angular/core";
import { loadTeaser, type Teaser } from "../../catalogue/teaser";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { FadeIn } from "../../shared/directives/FadeIn";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The retailer's large picture behind the start page's title. It may lead somewhere in the application. */
@Component({
  selector: "main-teaser",
  imports: [FadeIn, MessagePipe],
  template: `
    @let url = getTeaserUrl("mainTeaser");
    <section class="mainTeaser" [style.cursor]="url ? 'pointer' : 'default'" (click)="showTeaserUrl('mainTeaser')">
      @if (teaser()?.pictureUrl; as source) {
        <img fadeIn alt="" [src]="source" />
      }
      <div>
        <ng-content />
        <a class="btn quiet fade-in" [class.loaded]="url" [attr.href]="url ? toHash(url) : null" [attr.aria-hidden]="!url">
          {{ "app.startpage.start.text" | message }}
        </a>
      </div>
    </section>
  `,
})
export class MainTeaser {
  private readonly vrxApp = inject(VistrelXApp);
  protected readonly teaser = signal<Teaser | null>(null);

  constructor() {
    loadTeaser(this.vrxApp, inject(DeviceStatusService).getDeviceOnline())
      .then((teaser) => this.teaser.set(teaser))
      .catch((error) => console.warn("The start page has no teaser:", error));
  }

  /**
   * The argument only selects the branding's entry. An empty `linkUrl` falls through to that entry
   * as well.
   */
  getTeaserUrl(teaser: string): string | undefined {
    return (
      this.teaser()?.linkUrl || this.vrxApp.getBrandingValue<string>(["teaser", teaser, "url"])
    );
  }

  showTeaserUrl(teaser: string): void {
    const url = this.getTeaserUrl(teaser);
    if (url) location.hash = this.toHash(url);
  }

  /**
   * Accepts addresses with or without the leading sign: "/shop" and "#/shop" both become "#/shop".
   */
  protected toHash(url: string): string {
    return url.replace(/^#?/, "#");
  }
}
