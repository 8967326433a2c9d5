import { createEnvironmentInjector, EnvironmentInjector, type Type } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { Router, UrlSegment } from "@angular/router";
import { CartService } from "../../cart/CartService";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { ToasterService } from "../../services/ToasterService";
import { unsavedWork } from "../../services/unsavedWork";
import { createApp } from "../../testing/application";
import { PlayedNetwork } from "../../testing/PlayedNetwork";
import { type Failure, PlayedShop } from "../../testing/PlayedShop";
import { stub } from "../../testing/stub";
import { UpdateService } from "../../update/UpdateService";
import { UserService } from "../../user/UserService";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { CheckoutGuard } from "../CheckoutGuard";
import { CheckoutService } from "../CheckoutService";
import { ExternalCheckoutService } from "../external/ExternalCheckoutService";
import { OrderFinish } from "../finish/OrderFinish";
import { OrderSummary } from "../summary/OrderSummary";
import { Upload } from "../upload/Upload";
import { productOf } from "./carts";
import {
  CARD,
  describeItems,
  PlayedCheckout,
  type PlayedOrder,
  payments,
  shippings,
} from "./PlayedCheckout";

/** What happens in the bank's window, and how it ends. Its message may reach the shop late. */
export type BankVisit = {
  readonly money: "none" | "taken" | "takenLate";
  readonly end: "success" | "failure" | "closed";
  /** Meanwhile, in another window. */
  readonly meanwhile?: "otherLogin" | "lostSession";
};

export const changes = ["changePrice", "changeAddress", "loseSession"] as const;
type Change = (typeof changes)[number];

export interface Order {
  readonly payment: number;
  readonly bank?: BankVisit;
  readonly failures?: readonly Failure[];
  /** Where the page names a late payment, the customer comes back to it later. */
  readonly isPatient?: boolean;
  /** Just before the order button is pressed. */
  readonly change?: Change;
}

export interface World {
  /** Not every server places an order as soon as it is paid. */
  readonly placesPaidOrders: boolean;
  /** Some name the payment page of every order. */
  readonly namesAllPaymentPages: boolean;
  /** Some give no key. */
  readonly isKeyless?: boolean;
  /** Some finish whatever they are asked to. */
  readonly isTrusting?: boolean;
  /** A partner's page sells the cart. */
  readonly isPartner: boolean;
  /** Nobody has a password, and each login makes another account. */
  readonly hasGuests?: boolean;
}

interface Agreement {
  readonly person: string;
  readonly items: readonly string[];
  readonly payment: number | null;
  readonly bill?: string;
}

const PAYS: BankVisit = { money: "taken", end: "success" };
const PARTNER = "partner";
const MAY_BE_PAID = () => nuvel.message("app.checkout.order.mayBePaid", "1").split("1")[0]!;

class Popup extends qem.popupwindow.AbstractPopupWindow {
  constructor(private readonly visit: (url: string) => BankVisit["end"]) {
    super();
  }

  override open(url: string): void {
    setTimeout(() => {
      const end = this.visit(url);
      // The customer is back at the shop's window.
      dispatchEvent(new Event("focus"));
      if (end === "closed") this.endByUser();
      else this.endByTrigger(end === "success");
    });
  }
}

/**
 * Uses the shop through its services and the classes of its screens, as customers do who read what these show. One after
 * the other sits at the same window.
 */
export class PlayedCustomer {
  readonly shop = new PlayedShop();
  readonly checkout = new PlayedCheckout(this.shop, this.world);
  /** Nobody waits for the bank's message. */
  private readonly network = new PlayedNetwork((call) => this.shop.answer(call), 3000);
  /** Who sits here, whoever is logged in. */
  person = "marie";
  private page = "";
  private screen?: unknown;
  private closeScreen = () => {};
  private visits: BankVisit[] = [];
  private things = 0;
  private readonly agreements: Agreement[] = [];
  /** Who has wanted which thing, once for each piece. */
  private readonly wanted: string[] = [];
  /** What they took back, or a reload has lost. It may be ordered all the same. */
  private readonly dropped: string[] = [];
  private readonly told = new Set<string>();
  /** By e-mail, since a reload or a logout has made the page forget them. */
  private readonly toldByMail = new Set<string>();
  /** The bank was wrong about its success. */
  private readonly misjudged = new Set<string>();
  /** This page may never hear that they are paid, and some servers wait for it to finish them. */
  private readonly unfinished = new Set<string>();
  private logins = 0;
  private readonly faults: string[] = [];
  private readonly owners = new Map<string, string>();
  private readonly popup = new Popup((url) => this.visit(url));
  private readonly realRuntime = qem.runtime.Runtime.get;

  constructor(private readonly world: World) {
    const runtime = { getPopupWindow: () => this.popup, isOnline: () => true };
    Object.assign(qem.runtime.Runtime, { get: () => runtime });
    sessionStorage.clear();
  }

  end(): void {
    this.leave();
    TestBed.resetTestingModule();
    this.network.end();
    Object.assign(qem.runtime.Runtime, { get: this.realRuntime });
  }

  settled(): Promise<void> {
    return this.network.settled();
  }

  private get<T>(type: Type<T>): T {
    return TestBed.inject(type);
  }

  get cart(): qem.cart.Cart {
    return this.get(CartService).getCart();
  }

  /** The application starts in this tab, with an empty cart. */
  async load(): Promise<void> {
    this.leave();
    const { session } = qem.core;
    Object.assign(session, { state: null, opened: false, renewPrices: async () => undefined });
    Object.assign(qem.cart.cartService, new qem.cart.CartService());
    (unsavedWork as unknown as { works: unknown[] }).works.length = 0;
    const checkout = this.world.isPartner ? { shadowCartUrl: PARTNER } : {};
    const app = createApp({ branding: { checkout } });
    const dialogs = stub<DialogService>({
      openWithPromise: (async ({ data }: { data: { progress: PromiseLike<unknown> } }) => {
        await data.progress;
        return true;
      }) as never,
    });
    const navigateByUrl = async (url: string) => {
      await this.open(url);
      return true;
    };
    const router = { navigateByUrl, parseUrl: (url: string) => url } as unknown as Router;
    const confirms = stub<ConfirmService>({
      alert: async (text) => {
        this.read(text);
        return true as const;
      },
      confirm: async (text) => {
        if (!text.startsWith(MAY_BE_PAID())) return true as const;
        const order = this.checkout.find(/\d{4}/.exec(text)?.[0] ?? null);
        // The question may be about the order of whoever sat here before.
        if (!this.hasPaid || this.ownerOf(order) !== this.person) return true as const;
        // Some servers never say that they have heard of the payment.
        if (this.world.isKeyless && !this.removeBought()) return true as const;
        throw new Error("No");
      },
      closeDialog: () => {},
    });
    const deviceStatus = { waitDeviceOnline: () => new Promise<true>(() => {}) };
    const users = new UserService(
      deviceStatus,
      {
        openWithPromiseEx: (async () => {
          await this.logIn();
          return { result: true, nextAction: "none" };
        }) as never,
      },
      app,
      confirms,
      router,
    );
    const cartsLater = { startUploadWithInfo: async () => true as const };
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        { provide: VistrelXApp, useValue: app },
        { provide: Router, useValue: router },
        { provide: UserService, useValue: users },
        { provide: ConfirmService, useValue: confirms },
        { provide: DialogService, useValue: dialogs },
        { provide: ToasterService, useValue: { showFailureToast: async () => null } },
        { provide: ExternalCheckoutService, useValue: {} },
        { provide: UpdateService, useValue: { isUpToDate: () => true } },
        { provide: CartService, useValue: new CartService(cartsLater, app) },
      ],
    });
    await users.openSession();
    // The cart's page asks for it.
    this.get(CheckoutService);
    this.page = "/checkout/cart";
    await this.settled();
  }

  async reload(): Promise<void> {
    this.dropCart();
    await this.load();
  }

  private dropCart(): void {
    for (const { id } of this.checkout.orders) {
      this.toldByMail.add(id);
      this.unfinished.add(id);
    }
    for (const thing of describeItems(this.cart.toObject().items)) {
      this.dropped.push(`${this.person} ${thing}`);
    }
  }

  // What customers read

  /** Whoever reads of an earlier order looks at what is left in the cart. */
  private read(text: string): void {
    if (text !== nuvel.message("app.checkout.order.placed")) return;
    this.see(null);
    this.removeBought();
  }

  /** Returns whether there was something. */
  private removeBought(): boolean {
    const before = JSON.stringify(this.cart.toObject());
    const bought = this.checkout.orders.filter(({ taken, placed }) => taken > 0 || placed);
    for (const item of this.cart.getItems()) {
      const thing = item.getOptions()["amount"]!;
      const count = bought.flatMap(({ items }) => items).filter((each) => each === thing).length;
      const wanted = this.wanted.filter((each) => each === `${this.person} ${thing}`).length;
      if (count >= wanted) this.cart.removeItem(item.getId());
      else item.setQuantity(Math.min(item.getQuantity(), wanted - count));
      // Without a key, a copy that stays may pass for the one that is paid.
      if (this.world.isKeyless && count > 0) this.dropped.push(`${this.person} ${thing}`);
    }
    return JSON.stringify(this.cart.toObject()) !== before;
  }

  /** Without a number it is the last that was placed without their knowing. */
  private see(id: string | null): void {
    const order = id
      ? this.checkout.find(id)
      : this.checkout.orders.findLast(({ id, placed }) => placed && !this.told.has(id));
    if (!order) {
      this.faults.push("told of an order that is none");
      return;
    }
    this.told.add(order.id);
    const owner = this.ownerOf(order);
    // A visitor has no account by which the next one is told from them.
    const isOthers = owner !== this.person && id !== null;
    if (isOthers) this.faults.push(`${this.person} sees ${order.id} of ${owner}`);
  }

  /** Partners' customers may have no account. */
  private ownerOf(order: PlayedOrder): string {
    return this.owners.get(order.id) ?? order.userId?.split(" ")[0] ?? this.person;
  }

  // The pages

  private leave(): void {
    this.closeScreen();
    this.closeScreen = () => {};
    this.screen = undefined;
  }

  async open(url: string): Promise<void> {
    if (url.startsWith("/checkout/") && url !== "/checkout/cart") {
      const [, , path = ""] = url.split("/");
      const way = await this.get(CheckoutGuard).canActivate(
        { url: [new UrlSegment(path, {})] },
        { url },
      );
      if (way !== true) return this.open(String(way));
    }
    this.leave();
    this.page = url;
    if (url === "/checkout/summary") this.openSummary();
    if (url === "/checkout/upload") this.openUpload();
    if (url === "/checkout/finish") this.openFinish();
  }

  private readonly deviceStatus = {
    getDeviceOnline: () => true,
    waitDeviceOnline: async () => true as const,
  };

  private openSummary(): void {
    const page = new OrderSummary(
      stub({}),
      this.get(CartService),
      this.get(CheckoutService),
      stub(this.deviceStatus),
      stub({ showLoader: () => {}, hideLoader: () => {} }),
      this.get(Router),
      this.get(VistrelXApp),
    );
    this.screen = page;
    this.closeScreen = () => page.$onDestroy();
  }

  private openUpload(): void {
    const injector = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    const page = injector.runInContext(() => new Upload());
    this.screen = page;
    this.closeScreen = () => injector.destroy();
    page.ngOnInit();
  }

  private openFinish(): void {
    const page = new OrderFinish(
      this.get(CartService),
      this.get(CheckoutService),
      this.get(ConfirmService),
      stub({ getProduct: async () => productOf(1016) }),
      stub({ goToStartPage: async () => {}, photosExtensionMode: false }),
      this.get(VistrelXApp),
    );
    this.screen = page;
  }

  // What customers do

  async logIn(): Promise<void> {
    const name = this.world.hasGuests ? `${this.person} ${++this.logins}` : this.person;
    await this.get(UserService).login(name, "");
  }

  /** Somebody else sits down, who may keep what lies in the cart. */
  async changePerson(): Promise<void> {
    await this.get(UserService).logout();
    if (this.cart.getCouponCodes().length > 0) this.faults.push("the next one has the coupon");
    this.dropCart();
    this.person = this.person === "marie" ? "paul" : "marie";
    // What the shop can tell to be ordered is not for the next one. What it has told of has left the cart.
    const sold = this.checkout.orders
      .filter(({ id, placed }) => placed && !this.told.has(id) && !this.world.isKeyless)
      .flatMap(({ items }) => items);
    for (const thing of describeItems(this.cart.toObject().items)) {
      if (!sold.includes(thing)) this.want(thing);
    }
    this.dropCart();
  }

  enterCoupon(): void {
    this.cart.setCouponCode("BIENVENUE10");
  }

  private want(thing: string): void {
    this.wanted.push(`${this.person} ${thing}`);
  }

  async add(thing = `thing ${++this.things}`): Promise<void> {
    this.want(thing);
    await this.get(CartService).addItem(
      new qem.cart.CartItem(0, productOf(1016), 1, { amount: thing }),
    );
  }

  /** One more of what lies there first. */
  addCopy(): void {
    const [item] = this.cart.getItems();
    if (!item) return;
    this.want(item.getOptions()["amount"]!);
    this.get(CartService).updateItemQuantity(item, item.getQuantity() + 1);
  }

  receiveMessages(): void {
    this.checkout.catchUp();
  }

  changePrice(): void {
    this.shop.price++;
  }

  changeAddress(): void {
    this.shop.street += "1";
  }

  loseSession(): void {
    this.shop.loseSession();
  }

  /** Editors put a copy back. */
  async edit(): Promise<void> {
    const [item] = this.cart.getItems();
    if (item) await this.get(CartService).addItem(item.clone());
  }

  remove(): void {
    const [item] = this.cart.getItems();
    if (!item) return;
    for (let i = 0; i < item.getQuantity(); i++) {
      this.dropped.push(`${this.person} ${item.getOptions()["amount"]}`);
    }
    this.get(CartService).removeItem(item);
  }

  private visit(url: string): BankVisit["end"] {
    if (url.startsWith(PARTNER)) {
      const visit = this.visits.shift() ?? PAYS;
      this.agree(null);
      const isSold = visit.end === "success" || visit.money !== "none";
      const order = isSold ? this.checkout.sell() : undefined;
      if (order) this.owners.set(order.id, this.person);
      return visit.end;
    }
    const order = this.checkout.find(url);
    // The bank's page leads on. Where it can't yet, a customer who has paid has read not to do so again.
    if (order.taken > 0) return order.paid ? "success" : "closed";
    const { money, end, meanwhile } = this.visits.shift() ?? PAYS;
    if (meanwhile === "lostSession") this.shop.loseSession();
    if (meanwhile === "otherLogin") {
      this.shop.logOut();
      this.shop.logIn("zoe");
    }
    if (end !== "success") this.unfinished.add(order.id);
    if (money !== "none") this.checkout.takeMoney(order, money === "taken");
    else if (end === "success") this.misjudged.add(order.id);
    return end;
  }

  private agree(payment: number | null, bill?: string): void {
    const items = describeItems(this.cart.toObject().items);
    this.agreements.push({ person: this.person, items, payment, bill });
  }

  /** The customer knows what their bank has told them. */
  private get hasPaid(): boolean {
    const things = describeItems(this.cart.toObject().items);
    return this.checkout.orders.some(
      (order) =>
        order.taken > 0 &&
        this.ownerOf(order) === this.person &&
        !this.told.has(order.id) &&
        order.items.some((thing) => things.includes(thing)),
    );
  }

  /** From the cart's page as far as it goes. Returns whether the customer has been thanked. */
  async order({ payment, bank, failures = [], isPatient, change }: Order): Promise<boolean> {
    this.visits = bank ? [bank] : [];
    let presses = 0;
    await this.open("/checkout/cart");
    if (this.cart.isEmpty()) return false;
    this.shop.failures = [...failures];
    await this.get(CheckoutService).startCheckout(this.cart);
    for (let steps = 0; steps < 20; steps++) {
      await this.settled();
      const { page } = this;
      const checkout = this.get(CheckoutService);
      if (page === "/checkout/finish") {
        await this.readThanks();
        return true;
      }
      if (page === "/checkout/cart") break;
      if (page === "/user/login") {
        await this.logIn();
        await this.open(this.get(UserService).getTargetUrl());
      } else if (page === "/checkout/shipping") {
        checkout.setShippingMethod(qem.cart.Shipping.fromObject(shippings[0]!));
        await this.open("/checkout/payment");
      } else if (page === "/checkout/payment") {
        checkout.setPaymentMethod(
          qem.cart.Payment.fromObject(payments.find(({ id }) => id === payment)!),
        );
        await this.open("/checkout/address");
      } else if (page === "/checkout/address") {
        await this.open("/checkout/summary");
      } else if (page === "/checkout/summary") {
        const summary = this.screen as OrderSummary;
        if (summary.billingAddress?.city !== this.person) {
          // Another window has logged somebody else in.
          await this.get(UserService).logout();
          await this.logIn();
          await this.open("/checkout/shipping");
          continue;
        }
        if (++presses > 3) break;
        if (change && presses === 1) this[change]();
        summary.termsAccepted = true;
        const bill = `${summary.cartPrice?.totalPrice} ${summary.billingAddress.street}`;
        this.agree(checkout.getSelectedPaymentId(), bill);
        await summary.checkoutContinue();
      } else if (page === "/checkout/upload") {
        await this.goOnUploading(this.screen as Upload, isPatient);
      }
    }
    this.shop.failures = [];
    await this.open("/checkout/cart");
    await this.settled();
    return false;
  }

  /** Sees the display of the upload to its end, then presses the page's button. */
  private async goOnUploading(page: Upload, isPatient = false): Promise<void> {
    const progress = page["progress"]();
    if (page["stage"]() === "uploading" && progress) {
      const isSent = await progress.then(
        () => true,
        () => false,
      );
      await (isSent ? page.finishOrder() : page.checkoutBack());
    } else if (page["stage"]() === "unpaid") {
      if (isPatient) this.receiveMessages();
      await page["payOrder"]();
    } else await page.startUpload();
  }

  /** A partner's customer isn't told a number before they log in. */
  private async readThanks(): Promise<void> {
    const page = this.screen as OrderFinish;
    this.see(page.orderId == null ? null : String(page.orderId));
    if (page.deferredPayment) await page.openDeferredPaymentPopup();
  }

  /** Once everything has been answered, each person comes back and orders something new. */
  async finish(): Promise<void> {
    this.checkout.catchUp();
    this.shop.failures = [];
    for (let i = 0; i < 2; i++) {
      await this.add();
      for (let i = 0; i < 4 && !this.cart.isEmpty(); i++) await this.order({ payment: 1 });
      if (!this.cart.isEmpty()) this.faults.push(`${this.person} can't order something new`);
      await this.changePerson();
    }
  }

  /** What must hold in the end. */
  check(): readonly string[] {
    const faults = [...this.faults];
    const count = (list: readonly string[], thing: string) =>
      list.filter((each) => each === thing).length;
    const ordered = this.checkout.orders
      .filter(({ taken, placed }) => taken > 0 || placed)
      .flatMap((order) => order.items.map((thing) => `${this.ownerOf(order)} ${thing}`));
    for (const thing of new Set([...this.wanted, ...ordered])) {
      const [wanted, got] = [count(this.wanted, thing), count(ordered, thing)];
      if (got > wanted) faults.push(`${thing} is ordered ${got} times, and wanted ${wanted} times`);
      if (got < wanted - count(this.dropped, thing)) faults.push(`${thing} is lost`);
    }
    for (const order of this.checkout.orders) {
      const { id, taken, placed } = order;
      if (taken > 1) faults.push(`${id} is paid ${taken} times`);
      const isLate = !this.world.placesPaidOrders && this.unfinished.has(id);
      if (taken > 0 && !placed && !isLate) faults.push(`${id} is paid and not placed`);
      if (placed && !this.told.has(id) && !this.toldByMail.has(id)) {
        faults.push(`nobody is told of ${id}`);
      }
      if (placed && order.payment === CARD && taken === 0 && !this.misjudged.has(id)) {
        faults.push(`${id} is placed and not paid`);
      }
      const isAgreed = this.agreements.some(
        ({ person, items, payment, bill }) =>
          person === this.ownerOf(order) &&
          String(items) === String(order.items) &&
          (payment === null || (payment === order.payment && bill === order.bill)),
      );
      if (placed && !isAgreed) faults.push(`${id} is not as agreed`);
    }
    return faults;
  }
}
