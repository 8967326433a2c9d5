/*
 * Loads the pictures of a cart item and turns them by timer, swipe or marker. `follow` attaches to
 * the item; a new item, a change of it and a regained connection lead to `cartItemChanged`, which
 * fetches the pictures and starts over at the first. Each way of turning ends in
 * `setPreviewIndex`, which also restarts the timer.
 */
import {
  Component,
  effect,
  inject,
  input,
  type OnChanges,
  type OnDestroy,
  signal,
  untracked,
} from "@angular/core";
import { prefersReducedMotion } from "@/vrx-ui/motion";
import { injectOnlineState } from "../../shared/online/onlineState";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { AutoSlider } from "./AutoSlider";

const pictureSize = 512;
/** Milliseconds after a swipe in which another one doesn't count. */
const swipeBlock = 500;
/** Pixels that tell a swipe from a tap. */
const swipeDistance = 30;

/** The pictures of a cart item's product with its present options, one at a time. */
@Component({
  selector: "preview-slideshow",
  imports: [MessagePipe],
  template: `
    <div
      class="slideshow"
      [class.cover]="backgroundCover"
      (pointerdown)="startSwipe($event)"
      (pointerup)="endSwipe($event)"
    >
      @for (image of previewImages(); track image.src; let index = $index) {
        <img
          alt=""
          draggable="false"
          [src]="image.src"
          [class.current]="index === previewIndex()"
          [class.left]="index < previewIndex()"
          [class.visible]="index === previewIndex() || index === previousIndex()"
        />
      }
    </div>
    <div class="markers" [class.single]="previewImages().length < 2">
      @for (image of previewImages(); track image.src; let index = $index, count = $count) {
        <button
          type="button"
          [class.selected]="index === previewIndex()"
          [attr.aria-current]="index === previewIndex()"
          [attr.aria-label]="'app.products.details.slideshow.picture' | message: index + 1 : count"
          (click)="setPreviewIndex(index)"
        ></button>
      }
    </div>
    <ng-content />
  `,
  styles: `
    :host { position: relative; display: block; }
    .slideshow {
      position: relative;
      aspect-ratio: 4 / 3;
      width: 100%;
      max-height: var(--slideshow-height, 60vh);
      overflow: hidden;
      border-radius: var(--r-m);
      background: color-mix(in srgb, var(--line) 50%, var(--ground));
      touch-action: pan-y;
      user-select: none;
      -webkit-user-select: none;
    }
    img {
      position: absolute;
      width: 100%;
      height: 100%;
      padding: var(--s6);
      object-fit: contain;
      translate: 100%;
      visibility: hidden;
      transition: translate 250ms ease-out;
    }
    .cover > img { padding: 0; object-fit: cover; }
    .left { translate: -100%; }
    .current { translate: 0; }
    .visible { visibility: visible; }
    .markers { position: absolute; inset: auto 0 0; display: flex; justify-content: center; }
    .single { display: none; }
    button { display: grid; place-items: center; width: 44px; height: 44px; outline-offset: -8px; }
    button::before { content: ""; width: 10px; height: 10px; border: 1px solid var(--ink-soft); border-radius: 50%; }
    .selected::before { border-color: var(--accent); background: var(--accent); }
  `,
})
export class PreviewSlideshow implements OnChanges, OnDestroy {
  readonly cartItem = input<qem.cart.CartItem | null>(null);

  protected readonly backgroundCover = inject(VistrelXApp).getBrandingValue<boolean>(
    ["products", "product-slideshow-image-size-cover"],
    false,
  );
  protected readonly previewImages = signal<readonly { readonly src: string }[]>([]);
  protected readonly previewIndex = signal(0);
  /**
   * The picture that slides out, kept visible beside the current one. The rest are hidden, since a
   * jump from 0 to 3 moves pictures 1 and 2 across the frame too.
   */
  protected readonly previousIndex = signal(0);
  private readonly slider = new AutoSlider(() => this.step(1));
  private followed: qem.cart.CartItem | null = null;
  /** Counts the loads: the pictures of an earlier one, or for a page that is gone, are dropped. */
  private loads = 0;
  private swipeStart: number | null = null;
  private lastSwipe = Number.NEGATIVE_INFINITY;

  constructor() {
    const online = injectOnlineState();
    let wasOffline = false;
    // Pictures that were asked for without a connection have not come, and don't try again by themselves.
    effect(() => {
      if (online() && wasOffline) {
        // The list is tracked by `src`, so the same addresses would keep the img elements whose
        // loading failed. Emptying it lets them be made anew.
        this.previewImages.set([]);
        // If the pictures came at once, the callback would read `previewIndex` inside the effect,
        // which would then run again at each turn.
        untracked(() => this.cartItemChanged());
      }
      wasOffline = !online();
    });
  }

  ngOnChanges(): void {
    this.follow(this.cartItem());
  }

  /**
   * Following nothing also raises `loads` and stops the timer, so neither a late callback nor the
   * next turn reaches a destroyed component.
   */
  ngOnDestroy(): void {
    this.follow(null);
  }

  setPreviewIndex(index: number): void {
    this.previousIndex.set(this.previewIndex());
    this.previewIndex.set(index);
    // Starting clears the running timer, so a picture chosen by hand gets its full time too. A
    // single picture, or a preference for reduced motion, means no timer.
    if (this.previewImages().length > 1 && !prefersReducedMotion()) this.slider.start();
  }

  protected startSwipe({ clientX }: PointerEvent): void {
    this.swipeStart = clientX;
  }

  protected endSwipe({ clientX, timeStamp }: PointerEvent): void {
    // Without a recorded start the distance is 0, which is no swipe. From 200 to 150 it is -50 and
    // the next picture comes; from 200 to 220 it stays below 30 and nothing happens.
    const distance = clientX - (this.swipeStart ?? clientX);
    this.swipeStart = null;
    if (Math.abs(distance) < swipeDistance || timeStamp - this.lastSwipe < swipeBlock) return;
    this.lastSwipe = timeStamp;
    this.step(distance > 0 ? -1 : 1);
  }

  private step(direction: 1 | -1): void {
    // The 1 avoids a remainder by zero when there are no pictures. Adding `count` lets a step back
    // wrap: with 3 pictures, 0 and -1 give (0 - 1 + 3) % 3 = 2.
    const count = this.previewImages().length || 1;
    this.setPreviewIndex((this.previewIndex() + direction + count) % count);
  }

  private follow(item: qem.cart.CartItem | null): void {
    // Has to come before `followed` is replaced, or changes of the former item would go on causing
    // loads.
    this.followed?.onChanged().remove(this.cartItemChanged, this);
    this.followed = item;
    item?.onChanged().add(this.cartItemChanged, this);
    this.cartItemChanged();
  }

  private cartItemChanged(): void {
    const load = ++this.loads;
    this.slider.stop();
    this.followed?.loadPresentation((resources) => {
      if (load !== this.loads) return;
      const { PresentationImage, getImageUrl } = qem.presentation;
      const images = resources.filter((resource) => resource instanceof PresentationImage);
      // The set drops repeated addresses, which would clash as the keys by which the template
      // tracks pictures.
      const sources = new Set(images.map((image) => getImageUrl(image.getUrl(), pictureSize)));
      this.previewImages.set([...sources].map((src) => ({ src })));
      // Reset first, so that `setPreviewIndex` records 0 as the previous index too. Otherwise an
      // index from the old list could keep a second picture visible.
      this.previewIndex.set(0);
      this.setPreviewIndex(0);
    });
  }
}
