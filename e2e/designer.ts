import type { Locator, Page } from "@playwright/test";
import type { BaseComposer3Editor } from "../src/app/composer3/base/BaseComposer3Editor";
import type { PageImageLoader as Loader } from "../src/composer/rendering/image/PageImageLoader";
import { test as base, type Customer, expect } from "./customer";
import type { Photos } from "./photos";

/** Published by a newer editor in development mode. */
declare const workflowEditor: BaseComposer3Editor;
/** The newer design model is global. */
declare const composer: { readonly PageImageLoader: typeof Loader };

export const puzzleId = 1004;

type ElementKind = "picture" | "text";

/** A customer in a newer editor. The canvas has no elements to locate, so it asks the editor where things are. */
export class Designer {
  readonly page: Page;

  constructor(readonly customer: Customer) {
    this.page = customer.page;
  }

  get dialog(): Locator {
    return this.customer.dialog;
  }

  panel(title: string): Locator {
    return this.page.getByRole("group", { name: title, exact: true });
  }

  tap(target: Locator | string): Promise<void> {
    const control = typeof target === "string" ? this.customer.button(target).last() : target;
    return this.customer.tap(control);
  }

  async open(productId: number): Promise<void> {
    await this.customer.startProduct(productId);
    await this.waitForEditor();
  }

  async addPhotos(photos: Photos, button = "Ajouter des photos"): Promise<void> {
    await this.customer.pickPhotos(() => this.tap(button), photos);
    await expect(this.customer.button("Annuler la dernière action")).toBeEnabled();
  }

  /** A wall decoration has one. */
  choosePhoto(photo: Photos): Promise<void> {
    return this.addPhotos(photo, "Choisir une photo");
  }

  /** A set of cards begins on a page of its own. */
  async beginCards(photos: Photos): Promise<void> {
    await this.customer.pickPhotos(() => this.tap("Ajouter des photos"), photos);
    await expect(this.page.locator("view-preview img").first()).toBeVisible();
  }

  order(): Promise<void> {
    return this.tap(this.page.locator("#orderButton"));
  }

  /** Without its time stamp. Photos that aren't uploaded have no JSON; their names stand for them. */
  getDesign(): Promise<string> {
    return this.page.evaluate(() => {
      const composition = workflowEditor.project$.value!.getComposition();
      const pictures = composition.getPictures();
      for (const picture of pictures) Reflect.set(picture, "toJSON", () => picture.getName());
      const json = JSON.stringify({ ...composition.toJSON(), lastModified: 0 });
      for (const picture of pictures) Reflect.deleteProperty(picture, "toJSON");
      return json;
    });
  }

  /** The RGBA values of the page that is edited, at a size at which recompression doesn't count. */
  getPrint(): Promise<number[]> {
    return this.page.evaluate(async () => {
      const context = new OffscreenCanvas(96, 64).getContext("2d")!;
      const { targetPage } = workflowEditor;
      const image = await composer.PageImageLoader.loadImage(targetPage!, { size: 384 });
      context.drawImage(image, 0, 0, 96, 64);
      return [...context.getImageData(0, 0, 96, 64).data];
    });
  }

  countStickers(): Promise<number> {
    return this.page.evaluate(
      () => workflowEditor.targetPage!.getPageGroup().getStickerElements().length,
    );
  }

  /** Of the first element of the kind, in window pixels, once a page is open. */
  async getBounds(
    kind: ElementKind,
  ): Promise<{ x: number; y: number; width: number; height: number }> {
    const bounds = await this.page.waitForFunction((kind) => {
      const page = workflowEditor.targetPage;
      if (!page) return null;
      const [element] = kind === "text" ? page.getTextElements() : page.getPictureElements();
      return workflowEditor.composerEditor!.getElementBounds(element, "window").toJSON();
    }, kind);
    return (await bounds.jsonValue())!;
  }

  /** Beside the handle in its middle. The right button does what the element's pencil does. */
  async clickElement(kind: ElementKind, button: "left" | "right" = "left"): Promise<void> {
    const { x, y, width, height } = await this.getBounds(kind);
    await this.page.mouse.click(x + width * 0.3, y + height * 0.5, { button });
  }

  async openFromSheet(kind: ElementKind, entry: string): Promise<void> {
    await this.tap(await this.openSheet(kind, entry));
  }

  /** Returns the entry, which is visible then. */
  async openSheet(kind: ElementKind, entry: string): Promise<Locator> {
    const item = this.page.getByRole("menuitem", { name: entry });
    // The canvas is still finding its size after a panel has closed.
    await expect(async () => {
      await this.clickElement(kind, "right");
      await expect(item).toBeVisible({ timeout: 3000 });
    }).toPass();
    return item;
  }

  answer(name: string): Promise<void> {
    return this.customer.answer(name);
  }

  /** For the first time, which asks for a name and a login. */
  async save(name: string): Promise<void> {
    await this.tap("Enregistrer ou ouvrir un projet");
    await this.tap(this.page.getByRole("menuitem", { name: "Enregistrer", exact: true }));
    await this.page.getByLabel("Nom du projet").fill(name);
    await this.answer("Enregistrer");
    await this.customer.logIn();
    await this.customer.expectNotice("est enregistré");
  }

  async reopen(name: string): Promise<void> {
    await this.customer.goTo("/project/list");
    await this.tap(this.page.locator('[test-role="project-list list-item"]', { hasText: name }));
    await this.answer("Ouvrir");
    await this.waitForEditor();
  }

  async waitForEditor(): Promise<void> {
    await expect(this.page.locator("#orderButton")).toBeVisible();
    await expect(this.page.locator("#loading-screen")).toBeHidden();
  }
}

export const test = base.extend<{ readonly designer: Designer }>({
  designer: async ({ customer, page }, use) => {
    await page.addInitScript(() => {
      if (!location.protocol.startsWith("http")) return;
      sessionStorage["vrx.disableProdMode"] = "true";
      // It lies over the pictures that the tests click.
      sessionStorage["vrx.pictureEditor.pictureEditSeen"] = "true";
    });
    await use(new Designer(customer));
  },
});

export { expect };
