import type { Locator } from "@playwright/test";
import type { Customer } from "./customer";
import { countOf, type Photos } from "./photos";
import { expect } from "./test";

/** The wizard of the older photo books. On a phone each step begins with its description. */
export class BookWizard {
  constructor(private readonly customer: Customer) {}

  optionsOf(list: string): Locator {
    const { page } = this.customer;
    return page.getByRole("listbox", { name: list }).getByRole("option").filter({ visible: true });
  }

  choose(list: string, hasText: string): Promise<void> {
    return this.customer.tap(this.optionsOf(list).filter({ hasText }));
  }

  /** Where the product offers the bare editor too. */
  start(): Promise<void> {
    return this.customer.press("Démarrer l’assistant");
  }

  async pickPhotos(photos: Photos): Promise<void> {
    const { customer } = this;
    await this.readDescription();
    await customer.pickPhotos(
      () => customer.tap(customer.button("Choisir des photos").first()),
      photos,
    );
    await expect(customer.page.getByText(`Photos ajoutées : ${countOf(photos)}`)).toBeVisible();
  }

  async goOnTo(step: "à la couverture" | "au thème"): Promise<void> {
    await this.customer.press(`Passer ${step}`);
    await this.readDescription();
  }

  async makeCover(title: string, photo: string): Promise<void> {
    await this.customer.page.getByLabel("Titre du livre").fill(title);
    await this.choose("photo de couverture", photo);
  }

  async chooseTheme(theme: string): Promise<void> {
    await this.choose("Thèmes", theme);
    if (this.customer.isOnPhone) await this.customer.press("Voir mon livre");
  }

  async addToCart(): Promise<void> {
    await this.customer.press("Terminer");
    await this.customer.answer("Ajouter au panier");
  }

  private async readDescription(): Promise<void> {
    if (!this.customer.isOnPhone) return;
    await this.customer.answer("Continuer");
    await expect(this.customer.page.locator(".wizard-description-dialog")).toHaveCount(0);
  }
}
