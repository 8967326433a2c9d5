import {
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  Input,
  inject,
  type OnChanges,
  type OnDestroy,
  type SimpleChanges,
  signal,
} from "@angular/core";
import { debounceTime, merge, Observable, type Subscription } from "rxjs";
import type { Page } from "@/composer/composition/Page";
import { Validator } from "@/composer/composition/Validator";
import { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { PageImageLoader } from "@/composer/rendering/image/PageImageLoader";
import { ViewImageLoader } from "@/composer/rendering/image/ViewImageLoader";
import type { CachedImage } from "@/imagecache/CachedImage";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { fadeInOutFastAnimation } from "@/vrx-ui/animations";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { sleep } from "@/zirca/async";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { ViewPreviewService } from "./ViewPreviewService";

/** In milliseconds. */
const CHANGE_DEBOUNCE = 100;

type Offsets = Partial<Record<"bottom" | "left" | "right", string>>;

export interface WarningIndicator {
  readonly style: Offsets;
  readonly textKey: string;
}

/** An image of a view or a page that follows its changes and marks the pages that have problems. */
@Component({
  selector: "view-preview",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (viewLabel) {
      <span class="label">{{ viewLabel }}</span>
    }
    @if (previewImage) {
      <img alt="" draggable="false" [src]="previewImage.src" />
    }
    @if (isLoading) {
      <div class="placeholder"><ui-svg-icon [imageUrl]="'images/invalidation' | assetUrl" /></div>
    }
    @if (showWarnings) {
      @for (warning of warningIndicatorData; track $index) {
        <span
          class="warning"
          role="img"
          [style]="warning.style"
          [title]="warning.textKey | message"
          @fadeInOutFastAnimation
        >
          <ui-svg-icon [imageUrl]="'images/exclamation_mark_circle_orange' | assetUrl" [size]="25" />
        </span>
      }
    }
  `,
  styles: `
    :host { position: relative; flex: auto; display: flex; min-width: 0; }
    .label { position: absolute; inset: -20px 0 auto; color: var(--ink-soft); font-size: 12.5px; text-align: center; }
    img { width: 100%; height: 100%; }
    .placeholder { position: absolute; inset: 0; background: rgb(255 255 255 / 30%); box-shadow: inset 0 0 0 1px var(--line); }
    .placeholder ui-svg-icon { position: absolute; inset: 20%; width: 60%; height: 60%; color: var(--line); opacity: 0.6; }
    .warning { position: absolute; display: flex; }
  `,
  animations: [fadeInOutFastAnimation],
  host: { "[style.height.px]": "loadingHeight()" },
})
export class ViewPreview implements OnChanges, OnDestroy {
  private readonly host = injectHostElement();
  private readonly changes = inject(ChangeDetectorRef);
  private readonly previews = inject(ViewPreviewService);
  private onChangeSubscription?: Subscription;
  /** Only the latest rendering may show its result. */
  private latestRun: object | null = null;

  @Input() viewOrPage?: View2D | Page | null;
  /** The longer side of the image in pixels. */
  @Input() renderSize?: number | null;
  @Input() cartItem?: CompositionCartItem | null;
  @Input() showWarnings = true;
  @Input() warningType: "onlyQuality" | "all" = "onlyQuality";
  @Input() viewLabel?: string | null;
  @Input() generateViewLabel = false;

  readonly warningIndicatorMargin = 4;
  readonly loadingHeight = signal<number | null>(null);
  isLoading = true;
  previewImage: HTMLImageElement | null = null;
  warningIndicatorData: readonly WarningIndicator[] = [];

  ngOnChanges(changes: SimpleChanges): void {
    if ("viewOrPage" in changes) this.initView();
    else if ("renderSize" in changes) this.updatePreview();
    if ("warningType" in changes) this.updateWarnings();
  }

  ngOnDestroy(): void {
    this.onChangeSubscription?.unsubscribe();
    this.latestRun = null;
    // Whoever waits for this preview must not wait for ever.
    this.isLoading = false;
    this.previews.removeLoadingViewPreview(this);
  }

  initView(): void {
    const { viewOrPage } = this;
    this.onChangeSubscription?.unsubscribe();
    const onChange$ = new Observable<void>((changes) =>
      viewOrPage?.onChange.subscribe(() => changes.next()),
    );
    // Only an image in which something is missing is then drawn anew.
    const onRetry$ = new Observable<void>((retries) =>
      GlobalImageCache.getInstance().onRetry.subscribe(() => retries.next()),
    );
    this.onChangeSubscription = merge(onChange$, onRetry$)
      .pipe(debounceTime(CHANGE_DEBOUNCE))
      .subscribe(() => this.updatePreview());
    this.updatePreview();
  }

  async updatePreview(): Promise<void> {
    const { viewOrPage, renderSize } = this;
    if (this.generateViewLabel) this.viewLabel = this.createLabel();
    this.changes.markForCheck();
    if (!viewOrPage || !renderSize) return;

    const run = {};
    this.latestRun = run;
    const rendering = startRendering(viewOrPage, renderSize);
    if (!rendering.isFinal()) {
      this.previews.addLoadingViewPreview(this);
      this.isLoading = true;
      if (!this.previewImage) await this.setLoadingHeight();
      await rendering.getPromise().catch((error: unknown) => {
        console.warn("A preview could not be drawn:", error);
      });
      if (run !== this.latestRun) return;
    }

    const image = rendering.isFinal() ? (rendering.getImage() as HTMLImageElement) : null;
    if (image && image.src !== this.previewImage?.src) this.previewImage = image;
    this.updateWarnings();
    this.isLoading = false;
    this.loadingHeight.set(null);
    this.previews.removeLoadingViewPreview(this);
  }

  /** Keeps the place of the first image. */
  async setLoadingHeight(): Promise<void> {
    const { viewOrPage, host } = this;
    if (!viewOrPage) return;
    // Measured before the screen is complete, it would have to be laid out twice.
    await Promise.resolve();
    if (host.offsetWidth === 0) await sleep();
    if (!this.isLoading) return;
    this.loadingHeight.set((host.offsetWidth * viewOrPage.getHeight()) / viewOrPage.getWidth());
  }

  updateWarnings(): void {
    const { cartItem, viewOrPage } = this;
    this.changes.markForCheck();
    if (!cartItem || !viewOrPage) {
      this.warningIndicatorData = [];
      return;
    }
    const checksAll = this.warningType === "all";
    const textKey = checksAll
      ? "app.tenzo.page.warningIndicator.tooltip"
      : "app.badQualityIndicator.tooltip";
    const pages = viewOrPage instanceof View2D ? viewOrPage.getPages() : [viewOrPage];
    this.warningIndicatorData = pages.flatMap((page, index) => {
      const validator = new Validator({
        printResolution: cartItem.getPrintResolution(),
        filterChecks: checksAll ? null : ["BadPictureQuality"],
      });
      return page.validate(validator).hasFailures()
        ? { style: this.getWarningIndicatorStyleForPage(page, index), textKey }
        : [];
    });
  }

  /** The page's outer lower corner, for an image that is shown at its rendered size. */
  getWarningIndicatorStyleForPage(page: Page, index: number): Offsets {
    const { viewOrPage: view, renderSize } = this;
    if (!(view instanceof View2D) || !renderSize) return {};
    const bounds = view.getPageBounds()[index];
    const scale = renderSize / Math.max(view.getWidth(), view.getHeight());
    const offset = (length: number) =>
      `${Math.ceil(length * scale) + this.warningIndicatorMargin}px`;
    const bottom = offset(view.getHeight() - (bounds.getY() + bounds.getHeight()));
    return page.getX() === 0
      ? { bottom, left: offset(bounds.getX()) }
      : { bottom, right: offset(view.getWidth() - (bounds.getX() + bounds.getWidth())) };
  }

  createLabel(): string {
    const { viewOrPage } = this;
    if (viewOrPage instanceof View2D) return this.createViewLabel(viewOrPage);
    return viewOrPage?.isInComposition() ? String(this.getPageNumber(viewOrPage)) : "";
  }

  createViewLabel(view: View2D): string {
    const pages = view.getPages().filter((page) => page.isInComposition());
    const parts = pages.some((page) => page.isCover())
      ? [
          nuvel.message("app.simpleBook.pageInfo.backCoverPage"),
          nuvel.message("app.simpleBook.pageInfo.frontCoverPage"),
        ]
      : pages.map((page) => this.getPageNumber(page));
    return parts.join(" + ");
  }

  /** The first inner page is 1. */
  getPageNumber(page: Page): number {
    const pages = page.getComposition().getPages();
    return pages.slice(0, pages.indexOf(page) + 1).filter((each) => !each.isCover()).length;
  }
}

function startRendering(viewOrPage: View2D | Page, size: number): CachedImage {
  const options = { size, noImageBitmap: true } as const;
  return viewOrPage instanceof View2D
    ? new ViewImageLoader(options).loadImage(viewOrPage)
    : new PageImageLoader(options).loadImage(viewOrPage);
}
