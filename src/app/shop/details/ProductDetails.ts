/*
 * Loads a product, makes a cart item from it, applies option presets from the address and shows
 * title, description and delivery time for the chosen options. proceed then takes that item to the
 * editor or into the cart, after asking when the cart can't hold both. Most steps depend on the
 * cartItem signal, which stays null until load has finished its work on the item. Because loading
 * and adding take time, several steps check whether the page still exists before they go on.
 */
import { NgTemplateOutlet } from "@angular/common";
import {
  Component,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  signal,
  viewChild,
} from "@angular/core";
import { DomSanitizer } from "@angular/platform-browser";
import { ActivatedRoute, Router } from "@angular/router";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { LegalModule } from "../../legal/LegalModule";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { readEntry } from "../../services/routing/entry";
import { HistoryService } from "../../services/routing/HistoryService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { PageHeader } from "../../shared/header/PageHeader";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { renderMarkdown } from "../../utils/markdown";
import "../../utils/prose.css";
import { ProductService } from "../../catalogue/ProductService";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { CartItemOptionsWrapper } from "../options/CartItemOptionsWrapper";
import { ShopNotice } from "../ShopNotice";
import { PreviewSlideshow } from "../slideshow/PreviewSlideshow";
import { DeliveryInfo } from "./DeliveryInfo";
import "./ProductDescriptionDialog";

type CartItem = qem.cart.CartItem;

/** Name and description of such a product depend on its options. */
const dynamicTextsTag = "qem_metadata.dynamic_detailtexts";

/** The page of a product. It makes the current cart item, and leads with it to its editor or into the cart. */
@Component({
  selector: "product-details",
  imports: [
    CartItemOptionsWrapper,
    DeliveryInfo,
    LegalModule,
    MessagePipe,
    NgTemplateOutlet,
    PageHeader,
    PreviewSlideshow,
    ShopNotice,
  ],
  templateUrl: "./ProductDetails.html",
  styleUrl: "./ProductDetails.css",
})
export class ProductDetails {
  /** It reads its parameters once: another product gets a page of its own. */
  static readonly rebuildOnNavigation = true;

  private readonly products = inject(ProductService);
  private readonly cartItems = inject(CartItemService);
  private readonly cart = inject(CartService);
  private readonly workflow = inject(WorkflowService);
  private readonly confirmations = inject(ConfirmService);
  private readonly dialogs = inject(DialogService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly router = inject(Router);
  private readonly history = inject(HistoryService);
  private readonly life = inject(DestroyRef);
  /**
   * A snapshot doesn't follow later navigations, which is why the class asks to be rebuilt for
   * them.
   */
  private readonly parameters = inject(ActivatedRoute).snapshot.paramMap;
  /**
   * A missing parameter becomes 0 and one that isn't numeric becomes NaN.
   */
  private readonly productId = Number(this.parameters.get("productId"));
  private readonly optionPresets = this.parameters.get("optionPresets") ?? "";
  /** With these the customer has opened the editor before. */
  private readonly chosenOptions = this.parameters.get("productOptions");

  protected readonly device = inject(VistrelXApp).device;
  protected readonly cartItem = signal<CartItem | null>(null);
  protected readonly productTitle = signal("");
  /** Sanitised HTML. */
  protected readonly productDescription = signal("");
  private readonly text = viewChild<ElementRef<HTMLElement>>("text");
  protected readonly isDescriptionCut = signal(false);
  protected readonly deliveryPeriod = signal<qem.portfolio.DeliveryPeriod | null>(null);
  protected readonly problem = signal<"failed" | "missing" | null>(null);
  protected readonly isProceeding = signal(false);

  constructor() {
    this.load();
    // The effect runs again when the text element appears or is replaced, and the cleanup
    // disconnects the observer of the old one. A text of 300 pixels in a box of 120 counts as cut;
    // the observer measures again whenever the box changes its size.
    effect((onCleanup) => {
      const element = this.text()?.nativeElement;
      if (!element) return;
      const observer = new ResizeObserver(() =>
        this.isDescriptionCut.set(element.scrollHeight > element.clientHeight),
      );
      observer.observe(element);
      onCleanup(() => observer.disconnect());
    });
  }

  optionsChanged(): void {
    const item = this.cartItem();
    if (!item) return;
    const product = item.getProduct();
    // Products without the tag are asked with null, so their texts don't vary with the options.
    const options = product.hasTag(dynamicTextsTag) ? item.getOptions() : null;
    this.productTitle.set(product.getName(options));
    this.productDescription.set(renderMarkdown(product.getDescription(options), this.sanitizer));
    this.deliveryPeriod.set(item.getDeliveryPeriod());
  }

  showDescription(): void {
    // The description goes over as the HTML already rendered for the page, in the state it has at
    // this moment.
    this.dialogs.open({
      template: "<product-description-dialog></product-description-dialog>",
      plain: true,
      className: "productDescriptionDialog",
      ariaLabelledById: "product-description-title",
      fullsize: this.device === "phone",
      data: { description: this.productDescription() },
    });
  }

  back(): void {
    const { activeCategory } = this.products;
    if (!activeCategory) return;
    // The category's route is turned into a string so that it can be compared with the address of
    // the previous history entry.
    const url = String(this.router.createUrlTree(activeCategory.getRoute()));
    // Opened anew, the list would lead back to this page.
    if (url === readEntry(history).previousUrl) this.history.back();
    else activeCategory.open();
  }

  /** A second press while the first is at work would add the item twice. */
  async proceed(): Promise<void> {
    const item = this.cartItem();
    if (!item || this.isProceeding()) return;
    // This must be set before the first await, or a second press could pass the check above. The
    // finally block takes it back on success, refusal and error alike, so the button works again.
    this.isProceeding.set(true);
    try {
      // The question comes before either way on, so a customer who declines stays on the page with
      // the item unchanged.
      if (!(await this.mayJoinCart(item))) return;
      if (item.getProduct().isEditable()) await this.openEditor(item);
      else await this.addToCart(item);
    } finally {
      this.isProceeding.set(false);
    }
  }

  protected async load(): Promise<void> {
    // Clears the outcome of an earlier attempt, so that load can be called again after a failure.
    this.problem.set(null);
    try {
      const product = await this.products.getProduct(this.productId);
      // The customer may be in an editor by now, whose item must stay the current one.
      if (this.life.destroyed) return;
      // Creating the item changes the current cart item, so the check for a destroyed page has to
      // come before it.
      const item = await this.cartItems.createCartItemFromProduct(product);
      await this.applyPresets(item);
      // The item is published only after its presets are settled, and optionsChanged must follow,
      // since it does nothing while the signal is null.
      this.cartItem.set(item);
      this.optionsChanged();
      // Not awaited, and with a catch of its own: a failure here costs only the place in the shop,
      // not the product that is already shown.
      this.showPlaceInShop(product).catch((error) =>
        console.warn("The product's place in the shop is not known:", error),
      );
    } catch (error) {
      console.error(`The product ${this.productId} could not be loaded:`, error);
      this.problem.set(error instanceof qem.error.NotFoundError ? "missing" : "failed");
    }
  }

  private async applyPresets(item: CartItem): Promise<void> {
    // Options from an earlier visit to the editor win over the presets of the link. An empty
    // string counts as missing in both.
    const presets = this.chosenOptions || this.optionPresets;
    if (!presets) return;
    // Kept before anything is set, as the way back when the presets are no valid JSON or are
    // refused.
    const own = item.getOptions();
    try {
      await item.setOptions(JSON.parse(presets));
    } catch (error) {
      console.error(`Invalid options presets ${error}`);
      // Those before the refused one have been set, and may not go together.
      await item.setOptions(own);
    }
  }

  private async showPlaceInShop(product: qem.portfolio.Product): Promise<void> {
    const { products } = this;
    // A category that is already active stays, so the way the customer came isn't replaced by
    // another category that also holds the product.
    if (!products.activeCategory) {
      const categories = qem.portfolio.portfolio.getCategoriesForProduct(product);
      await products.setActiveCategory(products.filterCategoryList(categories)[0] ?? null);
    }
    if (!products.isShopNavigationEnabled) return;
    const navigation = await products.getShopNavigation();
    const shown = navigation?.getShopProduct(this.productId, this.optionPresets || null);
    // The navigation may arrive after the customer has left, and must not mark this product as the
    // active page then.
    if (!this.life.destroyed) await products.setActiveNavPage(shown ?? null);
  }

  /** A product that can't be ordered with what the cart holds empties it. */
  private async mayJoinCart(item: CartItem): Promise<boolean> {
    if (await this.cart.allowedToAdd(item.getProduct())) return true;
    // A rejected confirmation is read as a no, so proceed stops quietly instead of failing.
    return this.confirmations
      .confirm(
        nuvel.message("app.clearCart.confirm"),
        undefined,
        nuvel.message("app.clearCart.apply"),
      )
      .catch(() => false);
  }

  private async openEditor(item: CartItem): Promise<void> {
    const productOptions = JSON.stringify(item.getOptions());
    const parameters = { productId: item.getProduct().getId(), productOptions };
    const { optionPresets, router } = this;
    // Cuts off the matrix parameters: "/shop/product/7;optionPresets=x" leaves "/shop/product/7",
    // to which the current ones are then added.
    const [path] = router.url.split(";");
    // The address gets the options before the editor opens. As the navigation below skips the
    // location change, this address remains, and a page built from it finds them as chosenOptions.
    this.history.rename(String(router.createUrlTree([path, { optionPresets, productOptions }])));
    await router.navigate(["/editorSelector", parameters], { skipLocationChange: true });
  }

  private async addToCart(item: CartItem): Promise<void> {
    try {
      await this.cart.addItem(item);
    } catch (error) {
      // The error ends here with a message, and the return keeps the customer on the page instead
      // of leading to a cart without the item.
      console.error("The product could not be added to the cart:", error);
      this.confirmations.alert(nuvel.message("app.products.details.addFailed.text"));
      return;
    }
    // A customer who has left the page while the item was being added isn't pulled into the cart.
    if (!this.life.destroyed) await this.workflow.gotoCart();
  }
}
