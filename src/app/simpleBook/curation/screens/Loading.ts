/*
 * Covers the screen with a turning icon while the given status says that something is loading,
 * with the message, the progress and the parent's own content beneath it.
 */
import { Component, inject, input } from "@angular/core";
import { SharedModule } from "../../../shared/SharedModule";
import { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { LoadingStatus } from "../service/CurationService";

@Component({
  selector: "curation-loading",
  imports: [SharedModule],
  template: `
    @let status = loadingStatus();
    @if (status?.isLoading) {
      <div role="status">
        <ui-svg-icon [imageUrl]="'images/curation/loader' | assetUrl" />
        @if (status?.message) {
          <p>{{ status?.message }}</p>
        }
        @if (status?.progress) {
          <p>{{ percent.format(status?.progress ?? 0) }}</p>
        }
        <ng-content />
      </div>
    }
  `,
  styles: `
    div { position: fixed; inset: 0; z-index: 90; display: flex; flex-direction: column; align-items: center; justify-content: center; gap: var(--s3); padding: var(--s4); background: #fff; text-align: center; }
    ui-svg-icon { width: min(30vw, 300px); height: min(30vw, 300px); color: var(--accent); animation: turn 1.5s linear infinite; }
    @keyframes turn { to { rotate: 1turn; } }
  `,
})
export class Loading {
  /**
   * Null or undefined counts as not loading. A progress of 0 is falsy, so no "0%" appears.
   */
  readonly loadingStatus = input<LoadingStatus | null>();

  /**
   * Intl expects language tags with a hyphen and throws on "de_DE", hence the replacement by
   * "de-DE". The progress is a fraction: 0.42 reads as 42 percent.
   */
  protected readonly percent = new Intl.NumberFormat(inject(VistrelXApp).locale.replace("_", "-"), {
    style: "percent",
  });
}
