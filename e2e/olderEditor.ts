import type { Locator, Page } from "@playwright/test";
import type { Customer } from "./customer";
import { countOf, type Photos } from "./photos";
import { expect } from "./test";

/** The older editor, and the grid's screen that leads to it. The canvas has no elements to locate, so it is asked. */
export class OlderEditor {
  private readonly page: Page;
  readonly canvas: Locator;
  readonly photos: Locator;
  private readonly photosTab: Locator;

  constructor(private readonly customer: Customer) {
    this.page = customer.page;
    this.canvas = this.page.locator("editor-component");
    this.photos = this.page.locator("picture-list .nuvel-ui-listitem");
    this.photosTab = this.page.locator(".side-tabs .pictures");
  }

  /** Past the wizard that the product may have. */
  async open(productId: number): Promise<void> {
    await this.customer.goTo(`/composer;productId=${productId}`);
    await this.waitForEditor();
  }

  /** It wants a phone on its side. */
  async waitForEditor(): Promise<void> {
    await expect(this.page.locator("navi-container .undo").first()).toBeAttached();
    await this.customer.hold("sideways");
  }

  /** Where the design's photos lie, to the millimetre. */
  getPlaces(): Promise<string[]> {
    return this.canvas.evaluate((element: HTMLElement) =>
      (nuvel.ui.get(element, qem.composer.Editor)?.getComposition()?.getPictureElements() ?? [])
        .filter((frame) => !frame.isEmpty())
        .map((frame) => `${Math.round(frame.getX())} ${Math.round(frame.getY())}`),
    );
  }

  getTexts(): Promise<string[]> {
    return this.canvas.evaluate((element: HTMLElement) =>
      nuvel.ui
        .get(element, qem.composer.Editor)!
        .getComposition()!
        .getTextElements()
        .map((text) => text.getText()),
    );
  }

  waitForPhotos(count: number): Promise<void> {
    return expect.poll(() => this.getPlaces()).toHaveLength(count);
  }

  /** Into the panel, from which they can be placed. */
  async pickPhotos(photos: Photos = 1): Promise<void> {
    const { customer } = this;
    if ((await this.photosTab.getAttribute("aria-expanded")) === "false")
      await customer.tap(this.photosTab);
    await customer.pickPhotos(() => customer.press("Ajouter des photos"), photos);
    await expect(this.photos.first()).toBeVisible();
  }

  /** Into a design without photos: all of them onto each of `pages` pages, from the open one on. */
  async addPhotos(photos: Photos = 1, pages = 1, hasSpreads = false): Promise<void> {
    const { customer } = this;
    const count = countOf(photos);
    await this.pickPhotos(photos);
    await expect(this.page.locator("picture-list")).not.toContainClass("loading");
    for (let page = 1; page <= pages; page++) {
      if (hasSpreads && page % 2 === 0) await this.selectRightPage();
      else if (page > 1) await customer.press("Page suivante");
      if (customer.isOnPhone) {
        for (let index = 0; index < count; index++) await customer.tap(this.photos.nth(index));
      } else {
        await customer.tap(this.page.getByTitle("Sélectionner toutes les photos"));
      }
      await customer.press(`Ajouter la sélection (${count})`);
      await this.waitForPhotos(page * count);
    }
    // There the panel covers the design.
    if (customer.isOnPhone) await customer.tap(this.photosTab);
  }

  private async selectRightPage(): Promise<void> {
    const { width, height } = (await this.canvas.boundingBox())!;
    await this.canvas.click({ position: { x: width * 0.7, y: height / 2 } });
  }

  async fillGrid(photos: Photos): Promise<void> {
    const { customer } = this;
    const button = customer.button("Ajouter des photos");
    await expect(button).toHaveCount(2);
    await customer.pickPhotos(() => customer.tap(button.last()), photos);
    await this.waitForPhotos(countOf(photos));
  }

  async leaveGrid(way: "Ajouter au panier" | "Continuer à la personnaliser"): Promise<void> {
    await this.customer.press("Continuer");
    await this.customer.answer(way);
  }

  order(): Promise<void> {
    return this.customer.tap(this.page.locator(".btn.order:visible"));
  }
}
