import {
  ChangeDetectorRef,
  Directive,
  EventEmitter,
  Input,
  inject,
  NgZone,
  type OnDestroy,
  Output,
} from "@angular/core";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { Cancel, type CancelFunction, CancelToken, Queue } from "@/zirca/async";
import { Element } from "@/zirca-ui/Element";
import { injectHostElement } from "../hostElement";
import { connectOutsideAngular } from "../pointer/presses";
import { LazyLoadingContainerDirective } from "./LazyLoadingContainerDirective";
import { showLoadingRing } from "./loadingRing";

export type ImageFactory = (cancelToken: CancelToken) => PromiseLike<string | HTMLImageElement>;

/** One factory runs at a time in the whole application. */
const imageQueue = new Queue(1);

/** A cancelled factory gives its turn up at once: one that never ends would block all pictures after it. */
function runInTurn(factory: ImageFactory, cancelToken: CancelToken) {
  return imageQueue.add(
    (token) =>
      Promise.race([factory(token), token.promise.then((reason) => Promise.reject(reason))]),
    cancelToken,
  );
}

/** A picture that loads when it comes near the visible part of its `uiLazyLoadingContainer`. */
@Directive({ selector: "[uiLazyLoadingImg]" })
export class LazyLoadingImgDirective implements OnDestroy {
  readonly element = injectHostElement();
  private readonly changes = inject(ChangeDetectorRef);
  private readonly zone = inject(NgZone);
  private source: string | ImageFactory | null = null;
  /** When it was last measured: measuring after each new ring would lay out the whole list every time. */
  private wasNear = false;
  private cancelFunction: CancelFunction | null = null;
  private removeRing?: () => void;
  /** What a factory made for an element that is no image. */
  private appended?: HTMLImageElement;

  /** How many pixels outside the container the picture already loads. */
  @Input("uiLazyLoadingPreloadArea") preloadArea = 0;
  @Output("uiLazyLoadingOnImageLoadStart") readonly onImageLoadStart = new EventEmitter<void>();
  /** Emits a text that tells how it ended. */
  @Output("uiLazyLoadingOnImageLoadEnd") readonly onImageLoadEnd = new EventEmitter<string>();

  readonly parentContainer = inject(LazyLoadingContainerDirective, { optional: true });
  loaded = false;

  constructor() {
    if (!this.parentContainer) {
      console.warn("VRX-UI: LazyLoadingContainerDirective missing for", this.element);
    }
    this.parentContainer?.addManagedElement(this);
    connectOutsideAngular(Element.from(this.element).onResize, () =>
      this.parentContainer?.requestUpdate(),
    );
  }

  get loading(): boolean {
    return this.cancelFunction !== null;
  }

  /** A URL, which needs an image element as host, or a function that makes the picture. */
  @Input("uiLazyLoadingImg")
  set image(source: string | ImageFactory | null | undefined) {
    if (!source || source === this.source) return;
    this.reset();
    this.source = source;
    // The list is still being rendered: where the picture will stand is not known yet.
    this.parentContainer?.requestUpdate();
  }

  ngOnDestroy(): void {
    this.reset();
    this.parentContainer?.removeManagedElement(this);
  }

  update(): void {
    if (this.isDue()) this.zone.run(() => this.load());
  }

  reset(): void {
    GlobalImageCache.getInstance().onRetry.disconnect(this.retry, this);
    this.cancelFunction?.();
    this.stopLoading();
    this.source = null;
    this.loaded = false;
  }

  shouldBeLoaded(): boolean {
    const list = this.parentContainer?.element.getBoundingClientRect();
    if (!list || (list.width === 0 && list.height === 0) || !this.element.isConnected) return false;
    const { top, right, bottom, left } = this.element.getBoundingClientRect();
    const area = this.preloadArea;
    return (
      right >= list.left - area &&
      left <= list.right + area &&
      bottom >= list.top - area &&
      top <= list.bottom + area
    );
  }

  isDue(): boolean {
    if (this.loaded || this.loading) return false;
    this.wasNear = this.shouldBeLoaded();
    this.trace(`img shouldBeLoaded=${this.wasNear}`);
    return this.wasNear && this.source !== null;
  }

  async load(): Promise<void> {
    const { element, source } = this;
    if (!source || this.loading) return;
    const { token, cancel } = CancelToken.source();
    this.cancelFunction = cancel;
    const holder = element instanceof HTMLImageElement ? element.parentElement : element;
    if (holder) this.removeRing = showLoadingRing(holder);
    this.onImageLoadStart.emit();
    try {
      const picture = typeof source === "string" ? source : await this.make(source, token);
      if (!token.reason) this.show(picture);
    } catch (error) {
      this.trace("queued img loading was cancelled");
      if (token.reason) return;
      this.stopLoading();
      if (error instanceof Cancel) return;
      console.error("Unable to make a picture", error);
      this.retryLater();
    }
  }

  endLoading(message: string): void {
    this.loaded = true;
    this.stopLoading();
    this.onImageLoadEnd.emit(message);
    this.changes.markForCheck();
  }

  /** What has been scrolled past while it waited must not hold up what is in sight. It loads when it is back. */
  private make(factory: ImageFactory, cancelToken: CancelToken) {
    const { wasNear } = this;
    return runInTurn(
      (token) =>
        wasNear && !this.shouldBeLoaded() ? Promise.reject(new Cancel()) : factory(token),
      cancelToken,
    );
  }

  private show(picture: string | HTMLImageElement): void {
    const { element } = this;
    if (typeof picture === "string") {
      element.onload = () => this.endLoading(picture);
      element.onerror = () => {
        this.endLoading(`error loading ${picture}`);
        this.retryLater();
      };
      element.setAttribute("src", picture);
      return;
    }
    if (element instanceof HTMLImageElement) {
      element.src = picture.src;
    } else {
      this.appended?.remove();
      this.appended = element.appendChild(picture);
      Object.assign(picture.style, { maxWidth: "100%", maxHeight: "100%" });
    }
    this.endLoading(`HTMLImageElement from promise: ${picture.src}`);
  }

  private retryLater(): void {
    const cache = GlobalImageCache.getInstance();
    cache.onRetry.connectOnce(this.retry, this);
    cache.noteFailure();
  }

  private retry(): void {
    GlobalImageCache.getInstance().onRetry.disconnect(this.retry, this);
    this.loaded = false;
    this.parentContainer?.requestUpdate();
  }

  private stopLoading(): void {
    this.cancelFunction = this.element.onload = this.element.onerror = null;
    this.removeRing?.();
    this.removeRing = undefined;
  }

  private trace(line: string): void {
    if (this.parentContainer?.isDebug()) console.log(`lazyLoading :: ${line}`);
  }
}
