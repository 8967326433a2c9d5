import { Component, inject, type OnDestroy, type OnInit, signal } from "@angular/core";
import { ActivatedRoute, Router } from "@angular/router";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { CartItemService } from "../cart/CartItemService";
import { Composer3Module } from "../composer3/Composer3Module";
import { Composer3Service } from "../composer3/core/Composer3Service";
import { TrackingId } from "../services/routing/TrackingId";
import { MainNavigation } from "../shared/header/MainNavigation";
import { SimpleMultiPageService } from "./SimpleMultiPageService";

/** Asks for the pictures of a new set of cards: browsers open their file chooser only on a tap. */
@Component({
  selector: "simple-multi-page-start",
  imports: [Composer3Module, MainNavigation],
  template: `
    <main-navigation>
      <div class="main-navigation-left"><primary-logo /></div>
    </main-navigation>
    <main class="page-notice">
      <div class="cards" aria-hidden="true"><i></i><i></i><i></i></div>
      <h1>{{ "app.multiPageSimple.start.title" | message }}</h1>
      <p>{{ "app.multiPageSimple.start.text" | message }}</p>
      <button type="button" class="btn" [disabled]="!cartItem()" (click)="addPictures()">
        {{ "app.tenzo.addPictures.button" | message }}
      </button>
    </main>
  `,
  styles: `
    :host { flex: auto; display: flex; flex-direction: column; min-height: 0; }
    .page-notice { margin: auto; padding-inline: var(--s6); }
    .cards { display: flex; margin-bottom: var(--s6); }
    i { width: 72px; height: 108px; border: 6px solid var(--paper); border-radius: var(--r-s); background: var(--accent-tint); box-shadow: var(--shadow-2); }
    i:first-child { transform: translate(16px, 6px) rotate(-10deg); background: var(--warn-tint); }
    i:last-child { transform: translate(-16px, 6px) rotate(10deg); background: var(--line); }
  `,
})
export class SimpleMultiPageStart implements OnInit, OnDestroy {
  static readonly trackingPageName = TrackingId.TENZO_SIMPLE_MULTI_PAGE_START;

  private readonly cartItems = inject(CartItemService);
  private readonly composer3Service = inject(Composer3Service);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly service = inject(SimpleMultiPageService);
  private isDestroyed = false;

  protected readonly cartItem = signal<CompositionCartItem | null>(null);

  async ngOnInit(): Promise<void> {
    try {
      this.cartItem.set(await this.cartItems.getCartItemForActivatedRoute(this.route.snapshot));
    } catch (error) {
      console.error("The product could not be opened:", error);
      if (!this.isDestroyed) this.composer3Service.leaveFailedEditor(error);
    }
  }

  ngOnDestroy(): void {
    this.isDestroyed = true;
  }

  protected async addPictures(): Promise<void> {
    const item = this.cartItem();
    if (!item || (await this.service.addPictures(item)) === 0 || this.isDestroyed) return;
    await this.composer3Service.setActiveCartItem(item);
    // With the parameters, a reloaded editor still knows its product.
    const editor = ["/simpleMultiPage/editor", this.route.snapshot.params];
    const hasOpened = await this.router.navigate(editor, { replaceUrl: true });
    if (!hasOpened) await this.composer3Service.setActiveCartItem(null);
  }
}
