import { randomUUID } from "node:crypto";
import { setTimeout as delay } from "node:timers/promises";
import type { Locator, Page } from "@playwright/test";
import { sampleCustomer } from "../server/shop/sampleCustomer";
import type { CartItemRecord } from "../src/qem/records/cart";
import { phone } from "./phone";
import { isFolder, type Photos, paintPhotos } from "./photos";
import { test as base, expect, expectNotice } from "./test";

export type Shipping = "Livraison à domicile" | "Retrait en magasin";
export type Payment = "Facture" | "Carte bancaire" | "Virement";

const giftCardId = 1016;

const DOUBLE_TAP = { pixels: 40, milliseconds: 500 };

const OPEN_DIALOGS = ".nuvel-ui-dialog:visible, .ngdialog:not(.ngdialog-closing)";

/** A dialog that fades out still shows its buttons, but takes no press. */
const USABLE = ":not(.ngdialog-closing *)";

/** Uses the shop as a customer does, by what the screens show. Each has an account that no other test changes. */
export class Customer {
  readonly account = { ...sampleCustomer, email: `${randomUUID()}@example.org` };
  private hasAccount = false;
  private lastTap = { x: 0, y: 0, time: 0 };

  constructor(
    readonly page: Page,
    readonly isOnPhone = false,
  ) {}

  get heading(): Locator {
    return this.page.getByRole("main").getByRole("heading", { level: 1 });
  }

  /** The topmost one, be it the application's or the older toolkit's. */
  get dialog(): Locator {
    return this.page.locator(OPEN_DIALOGS).last();
  }

  /** Comes before each order of a design, and is declined wherever a test has nothing else to do with it. */
  get saveOffer(): Locator {
    return this.page.getByRole("heading", { name: "Enregistrer votre projet ?" });
  }

  get cartRows(): Locator {
    return this.page.locator("cart-table tbody tr");
  }

  button(name: string | RegExp): Locator {
    return this.page.getByRole("button", { name, exact: true }).and(this.page.locator(USABLE));
  }

  press(name: string | RegExp): Promise<void> {
    return this.tap(this.button(name));
  }

  /** With a finger on a phone, else with the mouse. */
  async tap(control: Locator): Promise<void> {
    // Behind another one, a window draws only once a second.
    if (this.page.context().pages().length > 1) await this.page.bringToFront();
    const { before, after, x, y } = await control.evaluate((element) => {
      const { left, top, width, height } = element.getBoundingClientRect();
      // For this many milliseconds a button takes no press after it has appeared, or no second one.
      const [before, after] = ["pre-delay", "delay"].map((name) => element.getAttribute(name));
      return { before, after, x: left + width / 2, y: top + height / 2 };
    });
    await delay(Number(before));
    await (this.isOnPhone ? this.touch(control, x, y) : control.click());
    if (after) await delay(Number(after));
  }

  private async touch(control: Locator, x: number, y: number): Promise<void> {
    const last = this.lastTap;
    // Faster than a customer, two taps in one place are a double tap, whose second half no new screen takes.
    if (Math.hypot(x - last.x, y - last.y) < DOUBLE_TAP.pixels) {
      await delay(Math.max(0, last.time + DOUBLE_TAP.milliseconds - Date.now()));
    }
    await control.tap();
    this.lastTap = { x, y, time: Date.now() };
  }

  /** Presses a button of a dialog. */
  answer(name: string | RegExp): Promise<void> {
    return this.tap(
      this.page.locator(OPEN_DIALOGS).getByRole("button", { name, exact: true }).last(),
    );
  }

  expectNotice(text: string): Promise<void> {
    return expectNotice(this.page, text);
  }

  /** Only a phone is turned. */
  async hold(way: "upright" | "sideways"): Promise<void> {
    if (!this.isOnPhone) return;
    const { width, height } = phone.viewport;
    await this.page.setViewportSize(
      way === "upright" ? { width, height } : { width: height, height: width },
    );
  }

  /** Starts the application, as the sample shop or as the retailer of that name. */
  async enter(retailer?: string): Promise<void> {
    await this.page.goto(retailer ? `/as/${retailer}/` : "/");
    await expect(this.page.locator("start-page")).toBeVisible();
  }

  /** Inside the running application, as a link would: loading the page anew empties the cart. */
  async goTo(address: string): Promise<void> {
    await this.page.evaluate((hash) => {
      location.hash = hash;
    }, address);
  }

  /** Presses a category's or a product's tile. */
  openTile(name: string): Promise<void> {
    return this.tap(
      this.page.locator("product-list-item").getByRole("button", { name, exact: true }),
    );
  }

  /** By way of the product's page, into its editor or wizard. */
  async startProduct(productId: number): Promise<void> {
    await this.goTo(`/shop/product/${productId}`);
    await this.press("Continuer");
  }

  /** Opens a row of the cart in its editor. */
  async editItem(index = 0): Promise<void> {
    const row = this.cartRows.nth(index);
    if (this.isOnPhone) await this.tap(row.locator("toolbar-menu > button"));
    await this.tap((this.isOnPhone ? this.page : row).getByRole("button", { name: "Modifier" }));
  }

  /** One more of the cart's first row. */
  async addCopy(): Promise<void> {
    const row = this.cartRows.first();
    if (this.isOnPhone) await this.tap(row.locator(".quantity-button"));
    await this.tap((this.isOnPhone ? this.dialog : row).locator(".up-button"));
    if (this.isOnPhone) await this.page.keyboard.press("Escape");
  }

  /** The one product that needs no editor. Ends on the cart's page. */
  async addGiftCard(): Promise<void> {
    await this.goTo(`/shop/product/${giftCardId}`);
    await expect(this.heading).toHaveText("Carte cadeau");
    await this.press("Continuer");
    await expect(this.page.locator("cart-table")).toContainText("Carte cadeau");
  }

  /** Answers the file chooser that the action opens, or in a container its folder browser. */
  async pickPhotos(action: () => Promise<unknown>, photos: Photos = 1): Promise<void> {
    if (isFolder(photos)) {
      await action();
      await this.tap(this.dialog.locator(".folder-name", { hasText: photos.folder }));
      await this.takeShownPhotos(photos.length);
      return;
    }
    const files = typeof photos === "number" ? await paintPhotos(this.page, photos) : photos;
    const [chooser] = await Promise.all([this.page.waitForEvent("filechooser"), action()]);
    await chooser.setFiles(files);
  }

  /** In the dialog in which photos are chosen. */
  private async takeShownPhotos(count: number): Promise<void> {
    await expect(this.dialog.getByRole("option")).toHaveCount(count);
    if (this.isOnPhone) await this.answer("Tout sélectionner");
    await this.answer(`${this.isOnPhone ? "Ajouter la sélection" : "Tout ajouter"} (${count})`);
  }

  /** Makes the account on the retailer's own page, which leaves the application's session as it is. */
  async openAccount(): Promise<void> {
    if (this.hasAccount) return;
    this.hasAccount = true;
    const { email, password } = this.account;
    await this.page.request.post("/external/registration", { form: { email, password } });
  }

  /** In the login form that is shown, be it the page's or a dialog's. */
  async logIn(): Promise<void> {
    await this.openAccount();
    const form = this.page.locator("login-form");
    await form.getByLabel("Adresse e-mail").fill(this.account.email);
    await form.getByLabel("Mot de passe").fill(this.account.password);
    await this.press("Me connecter");
    await expect(form).toBeHidden();
  }

  async logOut(): Promise<void> {
    await this.press("Compte et aide");
    await this.press("Se déconnecter");
    // The start page may have been there before.
    await expect
      .poll(() => this.page.evaluate(() => qem.core.session.isAuthenticated()))
      .toBe(false);
    await expect(this.page.locator("start-page")).toBeVisible();
  }

  async choose(method: Shipping | Payment): Promise<void> {
    await this.page.getByRole("radio", { name: method }).check();
    await this.press("Continuer");
  }

  /** From the cart's page to the summary, through the login where that is asked for. */
  async checkOut(payment: Payment = "Facture"): Promise<void> {
    await this.press("Commander");
    await expect(this.heading).toHaveText(/Se connecter|Mode de livraison/);
    if (await this.page.locator("login-form").isVisible()) await this.logIn();
    await this.choose("Livraison à domicile");
    await this.choose(payment);
    await expect(this.heading).toHaveText("Vos coordonnées");
    await this.press("Continuer");
    await expect(this.heading).toHaveText("Votre commande");
  }

  /** From the first screen, with a gift card. */
  async reachSummary(payment: Payment = "Facture"): Promise<void> {
    await this.enter();
    await this.addGiftCard();
    await this.checkOut(payment);
  }

  /** Accepts the terms on the summary and orders. */
  async placeOrder(): Promise<void> {
    await this.page.getByRole("checkbox", { name: /J’ai lu et j’accepte/ }).check();
    await this.press(/^Commander et payer/);
  }

  /** The window that the action opens. */
  async popupOf(action: () => Promise<unknown>): Promise<Page> {
    const [popup] = await Promise.all([this.page.context().waitForEvent("page"), action()]);
    return popup;
  }

  /** Presses a button or link that ends a popup, which the application then closes. */
  async endPopup(popup: Page, name: string | RegExp): Promise<void> {
    const control = popup.getByRole("button", { name }).or(popup.getByRole("link", { name }));
    await Promise.all([popup.waitForEvent("close"), control.dispatchEvent("click")]);
  }

  /** The number on the confirmation. */
  async getOrderId(): Promise<string> {
    const id = this.page.locator("order-finish .order-id");
    await expect(id).toHaveText(/^\d+$/, { timeout: 180_000 });
    return id.innerText();
  }

  /** The whole way from the cart's page to a paid order, whose number is returned. */
  async order(payment: Payment = "Facture"): Promise<string> {
    await this.checkOut(payment);
    if (payment === "Carte bancaire") {
      await this.endPopup(await this.popupOf(() => this.placeOrder()), /^Payer/);
    } else {
      await this.placeOrder();
    }
    if (payment === "Virement") {
      await this.endPopup(await this.popupOf(() => this.press("Payer maintenant")), /^Payer/);
      await expect(this.heading).toHaveText(/payée/);
    }
    return this.getOrderId();
  }

  /** The cart as the server keeps it with the order, designs included. */
  async loadOrder(id: string): Promise<{ readonly items: readonly CartItemRecord[] }> {
    return (await this.page.request.get(`/qem/checkout/orderedCart/${id}`)).json();
  }
}

export const test = base.extend<{ readonly customer: Customer }>({
  customer: async ({ page, isMobile }, use) => {
    const customer = new Customer(page, isMobile);
    await page.addLocatorHandler(customer.saveOffer, () => customer.answer("Ne pas enregistrer"));
    await use(customer);
  },
});

export { expect };
