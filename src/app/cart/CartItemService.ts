import { Injectable, inject } from "@angular/core";
import { type ActivatedRouteSnapshot, Router } from "@angular/router";
import { BehaviorSubject } from "rxjs";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { isNewerProduct } from "../catalogue/isNewerProduct";
import { ProductService } from "../catalogue/ProductService";
import { printsRoute } from "../catalogue/productRoute";
import { DeviceStatusService } from "../services/device/DeviceStatusService";
import { StartPageService } from "../services/routing/StartPageService";
import { downgradeInjectable } from "../utils/bridge/marks";
import { StorageListenerList } from "../utils/StorageListenerList";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { CartService } from "./CartService";
import { CartItemWorkflowService } from "./cartItemWorkflow/CartItemWorkflowService";
import { Hooks } from "./cartItemWorkflow/Hooks";

type CartItem = qem.cart.CartItem;
type LegacyItem = qem.cart.CompositionCartItem;
/** `savedDesign` is that of the project which the URL names. */
type Route = Pick<ActivatedRouteSnapshot, "paramMap"> & {
  readonly data?: { readonly savedDesign?: CartItem | null };
};

/** Knows the item that a product's page or an editor works on, and finds the one that an editor's route means. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class CartItemService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly carts = inject(CartService);
  private readonly products = inject(ProductService);
  private readonly workflows = inject(CartItemWorkflowService);
  private readonly deviceStatus = inject(DeviceStatusService);
  private readonly startPage = inject(StartPageService);

  private cartItem?: CartItem;
  /** The view that the older editor is to show first. */
  private currentView: number | null = null;
  private readonly cartItemChangedListeners = new StorageListenerList<CartItem>();
  readonly hasVisibleCartOptions$ = new BehaviorSubject(false);

  constructor() {
    this.cartItemChangedListeners.add(this.activateCategory, this).addOnce(() => {
      this.deviceStatus.addOnlineListener(this.recordOnlineState, this);
      this.recordOnlineState(this.deviceStatus.getDeviceOnline());
    });
  }

  onCartItemChanged(): StorageListenerList<CartItem> {
    return this.cartItemChangedListeners;
  }

  getCartItem(): CartItem | undefined {
    return this.cartItem;
  }

  setCartItem<Item extends CartItem>(item: Item): Item {
    this.cartItem = item;
    this.cartItemChangedListeners.trigger(item);
    return item;
  }

  /** Listeners are not told. */
  removeCartItem(): true {
    this.cartItem = undefined;
    return true;
  }

  getCurrentView(): number | null {
    return this.currentView;
  }

  setCurrentView(index: number | null): number | null {
    this.currentView = index;
    return index;
  }

  /** Those that the shop shows. */
  getCategoriesForCartItem(item: CartItem) {
    return this.products.filterCategoryList(
      qem.portfolio.portfolio.getCategoriesForProduct(item.getProduct()),
    );
  }

  /** The new item becomes the current one. It has no design yet. */
  async createCartItemFromProduct(product: qem.portfolio.Product): Promise<CartItem> {
    if (!product.isEditable()) return this.setCartItem(new qem.cart.CartItem(0, product));
    const item = new qem.cart.CompositionCartItem(0, product);
    item.addStartEditingEvent(this.vrxApp.platform, false);
    return this.setCartItem(item);
  }

  /** An item of the newer editors with an empty design. It does not become the current one. */
  async createCompositionCartItem(productId: number): Promise<CompositionCartItem> {
    const [product, { createNewerItem }] = await Promise.all([
      this.products.getProduct(productId),
      import("./createNewerItem"),
    ]);
    await qem.cart.loadDesignModel(product);
    return createNewerItem(product, this.vrxApp);
  }

  /** For the newer editors. An item of the cart comes as a copy, which replaces it when it is added. */
  async getCartItemForActivatedRoute({ paramMap, data }: Route): Promise<CompositionCartItem> {
    if (data?.savedDesign) return data.savedDesign as CompositionCartItem;
    const cartItemId = Number(paramMap.get("cartItemId"));
    const productId = paramMap.get("productId");
    let item: CartItem;
    if (cartItemId > 0) {
      const original = await this.getCartItemById(cartItemId);
      if (!original) throw new Error(`The cart has no item ${cartItemId}`);
      item = original.clone();
    } else if (productId) {
      item = await this.createCompositionCartItem(Number(productId));
    } else if (this.getCartItem()) {
      return this.getCartItem() as CompositionCartItem;
    } else {
      this.navigateToStartPage();
      throw new Error(
        "Failed to find cartItem for activated route: no productId or cartItemId param and no current cartItem found",
      );
    }
    await applyOptions(item, paramMap.get("productOptions"));
    return item as CompositionCartItem;
  }

  /** Gives an item of the older editor its design. */
  async createLegacyCompositionCartItem(item: CartItem): Promise<LegacyItem> {
    if (isNewerProduct(item.getProduct())) {
      this.navigateToStartPage();
      throw new Error(
        "Cross-editor (Tenzo to Viderazu 2) back-button navigation is detected. Redirected to start page.",
      );
    }
    if (!(item instanceof qem.cart.CompositionCartItem)) {
      throw new Error(`The product ${item.getProduct().getId()} can't be designed`);
    }
    await qem.loadLateScript();
    await item.loadComposition();
    if (item.getId() !== 0) await Hooks.lockTheme(item);
    return item;
  }

  /** Without an id it is the current item. Nothing when it can't be loaded. */
  async getLegacyCartItemForEditor(itemId: number): Promise<LegacyItem | undefined> {
    const current = this.getCartItem();
    if (current && (!itemId || itemId === current.getId())) {
      return this.createLegacyCompositionCartItem(current.clone());
    }
    if (!itemId) throw new Error("Unable to find suitable Cart Item");
    try {
      const item =
        this.carts.getCart().getItem(itemId)?.clone() ??
        (await qem.cart.cartService.loadCartItem(itemId));
      return await this.createLegacyCompositionCartItem(item);
    } catch (error) {
      console.error(`The cart item ${itemId} could not be opened:`, error);
      return undefined;
    }
  }

  async getLegacyCartItemForActivatedRoute(
    { paramMap, data }: Route,
    gridPageLayoutMode = false,
  ): Promise<LegacyItem | undefined> {
    if (data?.savedDesign) return this.createLegacyCompositionCartItem(data.savedDesign);
    if (paramMap.has("cartItemId")) {
      return this.getLegacyCartItemForEditor(Number(paramMap.get("cartItemId")));
    }
    const productId = paramMap.get("productId");
    if (!productId) throw new Error("No productId or cartItemId given");

    const product = await this.products.getProduct(Number(productId));
    const created = await this.createCartItemFromProduct(product);
    if (gridPageLayoutMode && created instanceof qem.cart.CompositionCartItem) {
      created.getCompositionMetaInfo()["forceGridPageLayout"] = true;
    }
    const item = await this.createLegacyCompositionCartItem(created);

    const [themeUrl, layoutUrl] = [paramMap.get("themeUrl"), paramMap.get("layoutUrl")];
    if (themeUrl && layoutUrl) {
      const [theme, layout] = [decodeURIComponent(themeUrl), decodeURIComponent(layoutUrl)];
      await this.workflows.applyLayoutToCartItem(item, theme, layout);
    }
    await applyOptions(item, paramMap.get("productOptions"));
    try {
      const composition = (await item.convertComposition()) as qem.composition.Composition;
      await composition.loadPackages();
    } catch (error) {
      console.warn("The design could not be fitted to its options:", error);
    }
    return item;
  }

  async getCartItemById(id: number): Promise<CartItem | undefined> {
    if (!(id > 0)) throw new Error("Can only find cart items with id > 0");
    return this.vrxApp.platform === "lumora"
      ? qem.cart.cartService.loadCartItem(id)
      : this.carts.getCart().getItem(id);
  }

  /** Opens an item of the cart in its editor; prints in the prints client. */
  async editCartItem(line: CartItem | qem.cart.GroupedCartItem): Promise<void> {
    const item = line instanceof qem.cart.GroupedCartItem ? line.getCartItem() : line;
    const isOlder = item instanceof qem.cart.CompositionCartItem;
    if (isOlder) item.addStartEditingEvent(this.vrxApp.platform, true);
    this.setCartItem(item);

    const product = item.getProduct();
    if (isNewerProduct(product) || product.hasTag(qem.portfolio.ProductTag.COMPOSITION_PRODUCT)) {
      const parameters = {
        cartItemId: item.getId(),
        ...(isOlder && { denyApplyFirstLayout: true }),
      };
      this.router.navigate(["/editorSelector", parameters], { skipLocationChange: true });
      return;
    }
    this.router.navigate(printsRoute(product.getId(), this.products.isListed));
  }

  navigateToStartPage(): void {
    this.startPage.navigateToStartPage();
  }

  /** A product of several categories stays in the one through which the customer came. */
  private activateCategory(item: CartItem): void {
    if (!this.products.isLoaded()) return;
    const categories = this.getCategoriesForCartItem(item);
    const activeName = this.products.activeCategory?.getName();
    const category = categories.find((each) => each.getName() === activeName) ?? categories[0];
    this.products.setActiveCategory(category ?? null);
  }

  private recordOnlineState(online: boolean): void {
    const item = this.getCartItem();
    if (item instanceof qem.cart.CompositionCartItem) item.addOnlineStatusEvent(online);
  }
}

/** A URL may be old or mistyped: the editor then opens with the options that the item has. */
async function applyOptions(item: CartItem, json: string | null): Promise<void> {
  if (!json) return;
  try {
    await item.setOptions(JSON.parse(json));
  } catch (error) {
    console.warn(`The options ${json} could not be applied:`, error);
  }
}
