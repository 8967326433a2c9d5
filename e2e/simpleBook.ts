import type { Locator } from "@playwright/test";
import type { Customer } from "./customer";
import { countOf, type Photos } from "./photos";
import { changePreferences, expect } from "./test";

/** The newer photo book, from its first screen to its overview. */
export class SimpleBook {
  readonly spreads: Locator;
  /** Each photo of the wizard tells how often the book shows it. */
  readonly photoCounts: Locator;

  constructor(private readonly customer: Customer) {
    this.spreads = customer.page.locator(".viewListItem");
    this.photoCounts = customer.page.locator("photos-manager .count");
  }

  async passTutorial(): Promise<void> {
    const { customer } = this;
    await customer.press("C’est parti");
    for (const hint of [/un titre/, /combien de photos/, /vos photos ici/]) {
      await customer.tap(customer.page.locator("tutorial-bubble-content").getByText(hint));
    }
  }

  /** As for a customer who has made a book before. Takes effect when the application starts. */
  async skipTutorial(): Promise<void> {
    await this.customer.page.addInitScript(() => {
      if (location.protocol.startsWith("http"))
        localStorage["vrx.tutorial.photobookWizard"] = "true";
    });
  }

  /** Recompressing takes a second a photo, and the smaller products try it. Takes effect when the application starts. */
  skipRecompression(): Promise<void> {
    return changePreferences(this.customer.page, {
      branding: { tenzoConfig: { "picture.upload.optimize": false } },
    });
  }

  /** The first thing that a book without a wizard asks for. */
  pickPhotos(photos: Photos): Promise<void> {
    return this.customer.pickPhotos(() => this.customer.press("Choisir mes photos"), photos);
  }

  async fillWizard(photos: Photos, title: string): Promise<void> {
    await this.pickPhotos(photos);
    // One is the cover's.
    await expect(this.photoCounts).toHaveText(Array(countOf(photos) - 1).fill("1×"));
    await this.customer.page.getByLabel("Titre du livre").fill(title);
    await this.customer.press("Personnaliser le livre");
  }

  /** On iOS: from the first screen to the events of the device. */
  async showEvents(): Promise<void> {
    await this.customer.press("Passer");
    await this.customer.press("Afficher tous les moments");
  }

  async suggestFrom(...events: RegExp[]): Promise<void> {
    const { customer } = this;
    for (const name of events) await customer.tap(customer.page.getByRole("checkbox", { name }));
    await customer.press("Voir les photos proposées");
  }

  waitForOverview(): Promise<void> {
    return expect(this.spreads.locator("img").first()).toBeVisible();
  }

  order(): Promise<void> {
    return this.customer.press(/^(Ajouter au|Mettre à jour le) panier/);
  }
}
