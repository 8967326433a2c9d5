import {
  Component,
  type DoCheck,
  Injector,
  inject,
  type OnDestroy,
  type OnInit,
  viewChild,
} from "@angular/core";
import { ActivatedRoute, Router, RouterOutlet } from "@angular/router";
import { NEVER } from "rxjs";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { ProductService } from "../../catalogue/ProductService";
import { Cart } from "../../checkout/cart/Cart";
import { ComposerService } from "../../composer/ComposerService";
import { Composer2Component } from "../../composer/page/Composer2Component";
import { Composer2RouteComponent } from "../../composer/page/Composer2RouteComponent";
import { QuickfoldUpsellingController } from "../../composer/prints/upselling/QuickfoldUpsellingController";
import { BaseComposer3Editor } from "../../composer3/base/BaseComposer3Editor";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { ProductDetails } from "../../shop/details/ProductDetails";
import { stub } from "../../testing/stub";
import { VistrelXApp } from "../../vrx/VistrelXApp";

// The classes of the application's screens, without what they show.

@Component({ imports: [RouterOutlet], template: "<router-outlet />" })
export class PlayedFrame {
  private readonly outlet = viewChild.required(RouterOutlet);

  get screen(): unknown {
    return this.outlet().isActivated ? this.outlet().component : undefined;
  }
}

@Component({ template: "" })
export class PlayedPage {}

/** A scope of the older framework, whose end its listeners hear of. */
class PlayedScope {
  private readonly listeners: (() => void)[] = [];

  $on(name: string, listener: () => void): void {
    if (name === "$destroy") this.listeners.push(listener);
  }

  $applyAsync(): void {}

  end(): void {
    for (const listener of this.listeners) listener();
  }
}

@Component({ template: "" })
export class PlayedCart implements OnDestroy {
  private readonly scope = new PlayedScope();
  private readonly cart = new Cart(
    this.scope as never,
    $(document.body),
    inject(CartService),
    stub({}),
    stub({}),
    inject(ProductService),
    stub({}),
    stub({ checkForUpdate: async () => undefined as never }),
    inject(WorkflowService),
    inject(VistrelXApp),
  );

  constructor() {
    this.cart.$onInit();
  }

  ngOnDestroy(): void {
    this.cart.$onDestroy();
    this.scope.end();
  }
}

@Component({ template: "" })
export class PlayedProduct extends ProductDetails {
  get isReady(): boolean {
    return this.cartItem() !== null;
  }
}

@Component({ template: "" })
export class PlayedPrints implements OnDestroy {
  private readonly carts = inject(CartService);
  private readonly cartItems = inject(CartItemService);
  private readonly router = inject(Router);
  private readonly workflow = inject(WorkflowService);
  private readonly isReady: Promise<void>;

  constructor() {
    const { prints } = qem.prints;
    prints.setCart(this.carts.getCart());
    this.isReady = prints.setProductTag("category.prints").then(() => {
      if (prints.getTotalQuantity() > 0) return;
      const picture = new nuvel.io.URLPicture("beach", new nuvel.Dimension(3000, 2000));
      prints.getDefaultFormat()?.getPrintsContainer().addPrintFromPicture(picture);
    });
  }

  ngOnDestroy(): void {
    qem.prints.prints.reset();
  }

  async order(): Promise<void> {
    await this.isReady;
    qem.prints.prints.save();
    await this.workflow.gotoCart();
  }

  async designBooklet(booklet: qem.cart.CompositionCartItem): Promise<void> {
    await this.isReady;
    const { carts, cartItems, router } = this;
    const offer = { previewCartItem: booklet, printsService: {}, carts, cartItems, router };
    QuickfoldUpsellingController.prototype.edit.call(offer as never);
  }
}

/** An editor as the customer sees it, of whichever generation. */
export interface PlayedEditor {
  readonly design: qem.cart.CartItem | null;
  addToCart(): Promise<unknown>;
}

/** Holds the design as the older editor's canvas does, and draws nothing. */
class PlayedCanvas {
  private item: qem.cart.CompositionCartItem | null = null;
  private readonly lists = new Map<PropertyKey, nuvel.ListenerList<unknown>>();

  /** Whatever else the page asks of its canvas concerns what is shown. */
  static create(): qem.composer.Editor {
    return new Proxy(new PlayedCanvas(), {
      get: (canvas, name) => {
        if (name in canvas) return Reflect.get(canvas, name);
        if (!String(name).startsWith("on")) return () => undefined;
        if (!canvas.lists.has(name)) canvas.lists.set(name, new nuvel.ListenerList());
        return () => canvas.lists.get(name);
      },
    }) as unknown as qem.composer.Editor;
  }

  setCartItem(item: qem.cart.CompositionCartItem | null): void {
    this.item = item;
  }

  getCartItem(): qem.cart.CompositionCartItem | null {
    return this.item;
  }

  getComposition(): unknown {
    return this.item?.getComposition() ?? null;
  }
}

@Component({ template: "" })
export class PlayedOlderEditor
  extends Composer2RouteComponent
  implements OnInit, DoCheck, OnDestroy, PlayedEditor
{
  private readonly scope = new PlayedScope();
  private readonly injector = inject(Injector);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly composer = inject(ComposerService);
  private readonly canvas = PlayedCanvas.create();
  private page?: Composer2Component;

  get design(): qem.cart.CartItem | null {
    return this.canvas.getCartItem();
  }

  ngOnInit(): void {
    this.page = new Composer2Component(
      this.scope as never,
      $("<div>"),
      stub({ put: () => undefined as never }),
      this.injector,
      this.vrxApp,
      stub({ getCurrentPictureConsumer: () => null, setCurrentPictureConsumer: () => {} }),
      stub({ exitFullscreen: () => {} }),
    );
    // It has no widgets to bind.
    Object.assign(this.page, { bindBleedInfo() {} });
    this.page.$onInit();
  }

  ngDoCheck(): void {
    const item = this.cartItem();
    if (!item || !this.page || this.page.cartItem) return;
    this.page.cartItem = item;
    this.canvas.setCartItem(item);
    this.composer.editor = this.canvas;
  }

  ngOnDestroy(): void {
    if (this.composer.editor === this.canvas) this.composer.editor = null;
    this.page?.$onDestroy();
    this.scope.end();
  }

  async addToCart(): Promise<void> {
    await this.page?.order.addToCart();
  }
}

@Component({ template: "" })
export class PlayedNewerEditor extends BaseComposer3Editor implements PlayedEditor {
  protected override readonly activatedRoute = inject(ActivatedRoute);
  readonly confirmLeaveMessage = "";
  private isShown = false;

  constructor() {
    super();
    const frame = {
      endPanel() {},
      isDesktop$: NEVER,
      onMobilePanelOpen$: NEVER,
      onMobilePanelClose$: NEVER,
      onDesktopPanelClose$: NEVER,
    };
    // The view has none, and would say so.
    Object.defineProperty(this, "composer3Ui", { get: () => frame, set() {} });
  }

  get design(): qem.cart.CartItem | null {
    return this.isShown ? this.cartItem$.value : null;
  }

  protected connectEvents(): void {}

  protected onInit(): void {
    this.isShown = true;
  }

  /** What takes a moment, as a new order of the pages does. */
  changeSlowly(change: () => void): void {
    this.pendingEdit = new Promise<void>((resolve) => setTimeout(resolve)).then(change);
  }
}
