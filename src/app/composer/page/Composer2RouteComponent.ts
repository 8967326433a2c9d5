import { Component, DestroyRef, inject, signal } from "@angular/core";
import { ActivatedRoute, Router } from "@angular/router";
import { CartItemService } from "../../cart/CartItemService";
import { CartItemWorkflowService } from "../../cart/cartItemWorkflow/CartItemWorkflowService";
import { LoaderService } from "../../services/LoaderService";
import { StartPageService } from "../../services/routing/StartPageService";
import { TrackingId } from "../../services/routing/TrackingId";
import type { DesignOrigin } from "../openInEditor";
import { Composer2Wrapper } from "./Composer2Wrapper";
import { LeaveDecision } from "./LeaveDecision";

/** Loads and prepares the design that the URL names, and hands it to the older editor's page. */
@Component({
  selector: "composer2-route",
  imports: [Composer2Wrapper],
  // In this order: the page asks for the origin when it gets the design.
  template: `<composer2-component [origin]="origin" [cartItem]="cartItem()" />`,
})
export class Composer2RouteComponent {
  static readonly trackingPageName = TrackingId.COMPOSER_2_EDITOR;
  /** Another design's URL opens another editor. */
  static readonly rebuildOnNavigation = true;

  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly lifetime = inject(DestroyRef);
  private readonly loader = inject(LoaderService);
  private readonly cartItems = inject(CartItemService);
  private readonly workflows = inject(CartItemWorkflowService);
  private readonly startPage = inject(StartPageService);
  private readonly leaving = new LeaveDecision();
  protected readonly origin = inject(Router).currentNavigation()?.extras.info as
    | DesignOrigin
    | undefined;
  protected readonly cartItem = signal<qem.cart.CompositionCartItem | undefined>(undefined);

  constructor() {
    // A customer who leaves while it loads would wait for a design that nobody sees.
    this.lifetime.onDestroy(() => this.loader.hideLoader());
    this.load();
  }

  canDeactivate(): Promise<boolean> {
    return this.leaving.canLeave();
  }

  private async load(): Promise<void> {
    this.loader.showLoader();
    try {
      const item = await this.cartItems.getLegacyCartItemForActivatedRoute(this.route);
      if (!item) return this.fail();
      // Before the page listens, which would take the first layout for a change by the user.
      if (!this.route.paramMap.get("denyApplyFirstLayout")) await this.prepare(item);
      this.cartItem.set(item);
    } catch (error) {
      console.error("The design could not be opened:", error);
      this.fail(error);
    } finally {
      this.loader.hideLoader();
    }
  }

  private fail(error?: unknown): void {
    if (!this.lifetime.destroyed) this.startPage.leaveFailedEditor(error);
  }

  /** What the wizard or a retailer's link has laid out stays so, and what comes back from a cart. */
  private prepare(item: qem.cart.CompositionCartItem): Promise<void> {
    return this.origin === "photobookWizard" ||
      item.getId() !== 0 ||
      this.route.paramMap.has("layoutUrl")
      ? this.workflows.applyLockThemeToCartItem(item)
      : this.workflows.applyFirstLayoutAndLockCartItem(item);
  }
}
