import type { AnimationEvent } from "@angular/animations";
import {
  ChangeDetectorRef,
  Directive,
  Input,
  inject,
  type OnDestroy,
  ViewChild,
} from "@angular/core";
import type { Subscription } from "rxjs";
import type { View } from "@/composer/model/View";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ConnectedOverlayTrigger } from "@/vrx-ui/overlay/ConnectedOverlayTrigger";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";

/** In milliseconds. A drag changes the design at each step, and a whole book takes long to check. */
export const CHANGE_DEBOUNCE = 200;

/**
 * A badge that shakes when it appears and explains itself in a popover. Editors show those that are in the template
 * `indicators`, and know them by `Composer3Module`.
 */
@Directive({ host: { "[class.show-label]": "showLabel" } })
export abstract class AbstractWarningIndicator implements OnDestroy {
  private readonly branding = inject(BrandingService);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly translucentBackground =
    `color-mix(in srgb, ${this.branding.bodyBackgroundColor} 50%, transparent)`;
  private judgedView: View | null = null;
  private item: CompositionCartItem | null = null;
  private subscription: Subscription | null = null;
  protected isDestroyed = false;

  @Input() showLabel = true;
  @Input() backgroundEnabled = true;
  /** Present while the badge is shown. */
  @ViewChild(ConnectedOverlayTrigger) overlayTrigger?: ConnectedOverlayTrigger;

  readonly fontSizeClass = growingFontSize(this.branding, "medium");
  popoverStaticPosition = true;

  abstract update(): Promise<void>;

  abstract getCartItemSetterSubscription(cartItem: CompositionCartItem): Subscription;

  get view(): View | null {
    return this.judgedView;
  }

  /** Without a view the whole composition is judged. */
  @Input()
  set view(view: View | null | undefined) {
    this.judgedView = view ?? null;
    this.update();
  }

  get cartItem(): CompositionCartItem | null {
    return this.item;
  }

  @Input()
  set cartItem(cartItem: CompositionCartItem | null) {
    this.subscription?.unsubscribe();
    this.item = cartItem;
    this.subscription = cartItem && this.getCartItemSetterSubscription(cartItem);
  }

  get backgroundColor(): string {
    return this.backgroundEnabled ? this.translucentBackground : "unset";
  }

  /** A popover that followed the badge would shake with it. */
  onShakeAnimationEvent(event: Pick<AnimationEvent, "phaseName">): void {
    this.popoverStaticPosition = event.phaseName === "start";
    this.markForCheck();
  }

  markForCheck(): void {
    if (!this.isDestroyed) this.changes.markForCheck();
  }

  ngOnDestroy(): void {
    this.isDestroyed = true;
    this.cartItem = null;
  }
}
