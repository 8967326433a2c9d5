/*
 * Fetches the cart item that the route describes, makes it the active one and decides by product
 * type where to go on. A product of type BOOK moves straight to the wizard; for others the
 * invitation appears, and the editor opens once pictures were added. The loader covers the screen
 * meanwhile, and leaving for a foreign URL releases the active cart item.
 */
import { Component, DestroyRef, inject, type OnInit } from "@angular/core";
import { ActivatedRoute, type RouterStateSnapshot } from "@angular/router";
import { ProductType } from "@/composer/composition/ProductType";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { Composer3Module } from "../composer3/Composer3Module";
import { SimpleBookRoutes } from "../composer3/core/Composer3Service";
import { BaseServices } from "../composer3/services/BaseServices";
import { TrackingId } from "../services/routing/TrackingId";
import { BookInvitation } from "./BookInvitation";
import { getProductParameters, takesOverBook } from "./bookRoutes";
import { SimpleBookService } from "./service/SimpleBookService";

/** Starts a new book: in the wizard if it lays itself out, else with its pictures in the editor. */
@Component({
  selector: "simple-book-start",
  imports: [BookInvitation, Composer3Module],
  template: `
    @if (cartItem) {
      <main-navigation>
        <primary-logo class="main-navigation-left" />
        <h1 class="main-navigation-main">{{ cartItem.getProductName() }}</h1>
      </main-navigation>
      <book-invitation role="main" (onChoose)="addPictures(cartItem)" />
    }
  `,
  styles: `
    :host { flex: auto; display: flex; flex-direction: column; }
    .main-navigation-left { width: auto; }
    h1 { flex: auto; padding-left: var(--s4); font-size: var(--t18); }
  `,
})
export class SimpleBookStart implements OnInit {
  static readonly trackingPageName = TrackingId.TENZO_SIMPLE_BOOK_START;

  private readonly services = inject(BaseServices);
  private readonly books = inject(SimpleBookService);
  private readonly route = inject(ActivatedRoute);
  private readonly life = inject(DestroyRef);

  /** Set while the screen waits for pictures. */
  protected cartItem: CompositionCartItem | null = null;

  ngOnInit(): void {
    const { loaderService, composer3Service } = this.services;
    loaderService.showC3Loader();
    // Nobody awaits ngOnInit, so failures of the whole start are caught here; the loader must go
    // before the screen is left.
    this.start().catch((error) => {
      console.error("The book could not be started:", error);
      loaderService.hideLoader();
      composer3Service.leaveFailedEditor(error);
    });
  }

  private async start(): Promise<void> {
    const { cartItemService, composer3Service, loaderService } = this.services;
    const cartItem = await cartItemService.getCartItemForActivatedRoute(this.route.snapshot);
    const project = await cartItem.getProject();
    // If the customer has left during the loading, canDeactivate has already run. Setting the cart
    // item now would make it active with no one to release it.
    if (this.life.destroyed) return loaderService.hideLoader();
    await composer3Service.setActiveCartItem(cartItem);
    if (project.getComposition().getProductType() === ProductType.BOOK) {
      // The loader stays on here, as this screen has nothing to show before the wizard opens.
      await this.open(SimpleBookRoutes.BOOK_WIZARD_URL, cartItem);
    } else {
      // Makes the template show the title and the invitation.
      this.cartItem = cartItem;
      loaderService.hideLoader();
    }
  }

  protected async addPictures(cartItem: CompositionCartItem): Promise<void> {
    const pictures = await this.books.addPictures(cartItem);
    // Without pictures the invitation simply stays, and the customer can try again.
    if (pictures.length > 0) await this.open(SimpleBookRoutes.BOOK_EDITOR_URL, cartItem);
  }

  /**
   * Passes the product along as matrix parameters and replaces the history entry, so that a step
   * back doesn't start the book again.
   */
  private open(url: string, cartItem: CompositionCartItem): Promise<boolean> {
    return this.services.router.navigate([url, getProductParameters(cartItem)], {
      replaceUrl: true,
    });
  }

  /**
   * Never holds the customer back; it is used for the moment of leaving. Wizard and editor go on
   * with the active cart item, so it is kept for them.
   */
  canDeactivate(_route: unknown, _state: unknown, next: RouterStateSnapshot): boolean {
    if (!takesOverBook(next.url)) this.services.composer3Service.setActiveCartItem(null);
    return true;
  }
}
