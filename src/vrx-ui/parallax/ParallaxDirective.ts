/*
 * Sizes a background picture to its element and moves it as the element passes through the
 * container's visible part. The size is worked out when the picture has loaded or another input
 * changes, the position once at the start and then on scroll events. Both are written straight to
 * the host's style, so scrolling needs no change detection.
 */
import {
  Directive,
  Input,
  inject,
  NgZone,
  type OnChanges,
  type OnDestroy,
  type OnInit,
  type SimpleChanges,
} from "@angular/core";
import { injectHostElement } from "../hostElement";

/** A background picture that shifts while its element scrolls through a container, its offset parent. */
@Directive({ selector: "[uiParallax]" })
export class ParallaxDirective implements OnChanges, OnInit, OnDestroy {
  private readonly host = injectHostElement();
  private readonly zone = inject(NgZone);
  private readonly listeners = new AbortController();
  /**
   * Loads the same URL beside the background, only to learn the picture's natural size.
   */
  private readonly picture = new Image();

  @Input({ required: true }) scrollContainer!: HTMLElement;
  @Input() zoom = 1;
  @Input() backgroundImageUrl = "";

  constructor() {
    Object.assign(this.host.style, {
      backgroundRepeat: "no-repeat",
      backgroundPosition: "center center",
      backgroundSize: "cover",
    });
    this.picture.onload = () => this.updateSize();
  }

  ngOnChanges(changes: SimpleChanges): void {
    const url = this.backgroundImageUrl;
    if (!("backgroundImageUrl" in changes)) {
      this.updateSize();
      return;
    }
    this.host.style.backgroundImage = url && `url("${CSS.escape(url)}")`;
    if (url) this.picture.src = url;
  }

  ngOnInit(): void {
    const options = { passive: true, signal: this.listeners.signal };
    this.zone.runOutsideAngular(() =>
      this.scrollContainer.addEventListener("scroll", () => this.updatePosition(), options),
    );
    this.updatePosition();
  }

  ngOnDestroy(): void {
    this.listeners.abort();
  }

  private updateSize(): void {
    const { host, picture, zoom } = this;
    if (!this.backgroundImageUrl || picture.naturalWidth === 0) return;
    const relativeAspect =
      picture.naturalWidth / host.offsetWidth / (picture.naturalHeight / host.offsetHeight);
    // A picture of 2000 × 1000 on a square element has a relative aspect of 2: zoom 1.5 gives
    // 300%, 0.6 gives 200% and 0.4 gives 100%.
    const size = relativeAspect * zoom < 1 ? 1 : relativeAspect * Math.max(zoom, 1);
    host.style.backgroundSize = `${100 * size}%`;
  }

  private updatePosition(): void {
    const { scrollTop, clientHeight } = this.scrollContainer;
    const top = (this.host.offsetTop - scrollTop) / clientHeight;
    const bottom = top + this.host.offsetHeight / clientHeight;
    if (bottom < 0 || top > 1) return;
    // Halfway between the edges of the visible part: an element from 0.2 to 0.6 of the container
    // gives 40%.
    this.host.style.backgroundPositionY = `${50 * (Math.max(top, 0) + Math.min(bottom, 1))}%`;
  }
}
