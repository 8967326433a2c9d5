import { Injectable } from "@angular/core";
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  type Params,
  Router,
} from "@angular/router";
import { CartItemService } from "../../cart/CartItemService";
import { getProjectParameters } from "../../cart/storedProject";
import { isPrint } from "../../catalogue/ProductCategory";
import { ProductService } from "../../catalogue/ProductService";
import { printsRoute } from "../../catalogue/productRoute";
import { StartPageService } from "../../services/routing/StartPageService";
import { VistrelXApp } from "../../vrx/VistrelXApp";

const workflow = (name: string) => `option_tag.tagproductcreationworkflow:${name}`;

interface Editor {
  readonly target: string;
  readonly params: Params;
}

interface EditorRule {
  readonly matches: (product: qem.portfolio.Product) => boolean;
  readonly create: string;
  /** Editors without one leave reopened items to the older editor. */
  readonly edit?: string;
}

/**
 * The single way into every editor: it chooses the one that fits the product, starts the navigation to it
 * and refuses its own route.
 */
@Injectable({ providedIn: "root" })
export class EditorSelectorGuard implements CanActivate {
  private readonly rules: readonly EditorRule[];

  constructor(
    private readonly cartItems: CartItemService,
    private readonly products: ProductService,
    private readonly router: Router,
    private readonly vrxApp: VistrelXApp,
    private readonly startPage: StartPageService,
  ) {
    const { ProductTag } = qem.portfolio;
    const tagged = (tag: string) => (product: qem.portfolio.Product) => product.hasTag(tag);
    const simpleBook = tagged(workflow("composersimplebook"));
    const curation = tagged(workflow("curationselection"));
    // The first match wins.
    this.rules = [
      { matches: tagged(ProductTag.COMPOSER_WALL_DECOR), create: "/zoduRazer", edit: "/zoduRazer" },
      {
        matches: tagged(ProductTag.COMPOSER_MULTI_PAGE_SIMPLE),
        create: "/simpleMultiPage",
        edit: "/simpleMultiPage/editor",
      },
      {
        matches: (product) => simpleBook(product) && curation(product) && vrxApp.platform === "ios",
        create: "/simpleBook/curation",
        edit: "/simpleBook/editor",
      },
      { matches: simpleBook, create: "/simpleBook", edit: "/simpleBook/editor" },
      {
        matches: tagged(workflow("composersimpleproducts")),
        create: "/simpleProducts",
        edit: "/simpleProducts",
      },
      { matches: tagged(workflow("composeronly")), create: "/composer" },
      { matches: tagged(workflow("themeselection")), create: "/themeWizard" },
      {
        matches: (product) =>
          product.hasTag(workflow("wizardselection")) || product.hasTag(ProductTag.PHOTOBOOK),
        create: "/photobookWizard/workflowSelection",
      },
      { matches: tagged(workflow("forcewizard")), create: "/photobookWizard/wizard" },
      { matches: tagged(workflow("gridpagelayout")), create: "/gridPageLayoutEditor" },
      { matches: tagged("category.pk_cards"), create: "/themeWizard" },
    ];
  }

  async canActivate(route: ActivatedRouteSnapshot): Promise<false> {
    const navigation = this.router.currentNavigation()?.id;
    const editor = await this.findEditor(route).catch((error) => console.warn(error));
    // The user may have gone elsewhere while the product was loading.
    if (this.router.currentNavigation()?.id !== navigation) return false;
    if (editor) this.navigate(editor.target, editor.params);
    else this.navigateToStartPage();
    return false;
  }

  getTarget(product: qem.portfolio.Product, editCartItem = false): string {
    const rule = this.rules.find(
      ({ matches, edit }) => (!editCartItem || edit !== undefined) && matches(product),
    );
    return (editCartItem ? rule?.edit : rule?.create) ?? "/composer";
  }

  buildInitialParams(cartItem: qem.cart.CartItem, route: ActivatedRouteSnapshot): Params {
    const keepsLayout =
      cartItem instanceof qem.cart.CompositionCartItem &&
      route.paramMap.get("denyApplyFirstLayout");
    return keepsLayout ? { denyApplyFirstLayout: true } : {};
  }

  navigate(target: string, params: Params): void {
    const isReplacing = this.router.currentNavigation()?.extras.replaceUrl ?? false;
    const replaceUrl = isReplacing || this.vrxApp.platform === "lumora";
    this.router.navigate([target, params], { replaceUrl });
  }

  navigateToStartPage(): void {
    this.startPage.navigateToStartPage();
  }

  private async findEditor(route: ActivatedRouteSnapshot): Promise<Editor | null> {
    const cartItemId = route.paramMap.get("cartItemId");
    const productId = route.paramMap.get("productId");
    const currentItem = this.cartItems.getCartItem();

    if (Number(cartItemId) > 0) return this.findForCartItem(cartItemId!, route);
    if (productId) return this.findForProduct(productId, route);
    if (currentItem) {
      const params = this.buildInitialParams(currentItem, route);
      return this.reopen(currentItem, { ...params, ...getProjectParameters(currentItem) });
    }
    console.warn("Unable to find matching editor");
    return null;
  }

  private async findForCartItem(id: string, route: ActivatedRouteSnapshot): Promise<Editor | null> {
    let item: qem.cart.CartItem | undefined;
    try {
      item = await this.cartItems.getCartItemById(Number(id));
      if (!item) console.warn(`Failed to find cartItem with cartItemId=${id}`);
    } catch (error) {
      console.error(error);
    }
    if (!item) return null;
    return this.reopen(item, { ...this.buildInitialParams(item, route), cartItemId: id });
  }

  private reopen(item: qem.cart.CartItem, params: Params): Editor {
    return { target: this.getTarget(item.getProduct(), true), params };
  }

  private async findForProduct(
    productId: string,
    { paramMap }: ActivatedRouteSnapshot,
  ): Promise<Editor> {
    const productOptions = paramMap.get("productOptions");
    const themeUrl = paramMap.get("themeUrl");
    const layoutUrl = paramMap.get("layoutUrl");
    const params: Params = {
      productId,
      ...(productOptions && { productOptions }),
      // The editor decodes both once more than the router does.
      ...(themeUrl &&
        layoutUrl && {
          themeUrl: encodeURIComponent(themeUrl),
          layoutUrl: encodeURIComponent(layoutUrl),
        }),
    };
    const product = await this.products.getProduct(Number(productId));
    if (isPrint(product)) {
      const [target, category] = printsRoute(product.getId(), this.products.isListed);
      return { target, params: category };
    }
    return { target: this.getTarget(product), params };
  }
}
