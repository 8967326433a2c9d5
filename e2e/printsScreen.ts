import type { Locator, Page } from "@playwright/test";
import type { Customer } from "./customer";
import { countOf, isFolder, type PhotoFile, type Photos, paintPhotos } from "./photos";
import { expect } from "./test";

/** The prints screen, which phones and desktops lay out differently. */
export class PrintsScreen {
  private readonly page: Page;
  readonly totals: Locator;
  readonly containers: Locator;
  readonly prints: Locator;

  constructor(private readonly customer: Customer) {
    this.page = customer.page;
    this.totals = this.page.locator(".prints-totals");
    this.containers = this.page.locator(".printsContainerListButton");
    this.prints = this.page.locator("#printList").getByRole("option");
  }

  tool(name: string): Promise<void> {
    return this.customer.tap(
      this.page.locator(".prints-toolbar").getByRole("button", { name, exact: true }),
    );
  }

  print(name: string): Locator {
    return this.prints.filter({ hasText: name });
  }

  async open(category: string): Promise<void> {
    await this.customer.goTo(`/printsClient;category=${category}`);
    await expect(this.totals).toHaveText(/\b0\sex/);
  }

  async paint(name: string, width: number, height: number): Promise<PhotoFile> {
    const [file] = await paintPhotos(this.page, 1, { width, height });
    return { ...file, name };
  }

  /** A phone offers the formats from the start; a desktop asks when the first photos come. */
  async begin(photos: Photos, format: string, paper: string): Promise<void> {
    const { customer } = this;
    if (customer.isOnPhone) {
      await customer.press("Ajouter un format");
      await this.chooseFormat(format, paper);
    }
    await this.addPhotos(photos);
    if (!customer.isOnPhone) await this.chooseFormat(format, paper);
  }

  async addPhotos(photos: Photos): Promise<void> {
    const { customer } = this;
    const openDialog = () => customer.tap(this.page.locator(".prints-add-photos"));
    if (!customer.isOnPhone) {
      await customer.pickPhotos(() => customer.press("Ajouter des photos"), photos);
      await customer.press(`Tout ajouter (${countOf(photos)})`);
    } else {
      await customer.pickPhotos(openDialog, photos);
      if (!isFolder(photos)) await customer.answer(`Ajouter la sélection (${countOf(photos)})`);
    }
  }

  async chooseFormat(format: string, paper: string): Promise<void> {
    const { customer } = this;
    const choose = (name: string, exact = false) =>
      customer.tap(customer.dialog.getByRole("radio", { name, exact }));
    await choose(format);
    // "Mat" is a part of "format", too.
    await choose(paper, true);
    await customer.answer("Choisir ce format");
  }

  async selectOnly(name: string): Promise<void> {
    if ((await this.prints.and(this.page.locator(".selected")).count()) > 0) {
      await this.tool(this.customer.isOnPhone ? "Aucun" : "Désélectionner les tirages");
    }
    await this.customer.tap(this.print(name));
  }

  selectAll(): Promise<void> {
    return this.tool(this.customer.isOnPhone ? "Tous" : "Sélectionner tous les tirages");
  }

  async addCopies(count: number): Promise<void> {
    if (this.customer.isOnPhone) await this.tool("Quantité");
    const owner = this.customer.isOnPhone
      ? this.customer.dialog
      : this.page.locator(".prints-toolbar");
    for (let added = 0; added < count; added++)
      await this.customer.tap(owner.locator(".up-button"));
    if (this.customer.isOnPhone) await this.page.keyboard.press("Escape");
  }

  /** To the left and up, of the photo whose shape is being checked. */
  async moveCut(): Promise<void> {
    const { page } = this;
    const cropper = (await this.customer.dialog.locator("cropper").boundingBox())!;
    const [x, y] = [cropper.x + cropper.width / 2, cropper.y + cropper.height / 2];
    await expect(async () => {
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x - 40, y - 40, { steps: 4 });
      await page.mouse.up();
      const cropping = await page.evaluate(() => {
        const problems = qem.prints.prints.getValidator().getProblems(true);
        const [problem] = problems as qem.prints.validation.PrintProblem[];
        return problem.getEditablePicture().getCropping()!.toObject();
      });
      expect(Math.min(cropping.x, cropping.y)).toBeLessThan(0.49);
    }).toPass();
  }

  /** What the laboratory would get. */
  getOrder(): Promise<unknown[]> {
    return this.page.evaluate(() =>
      qem.prints.prints.getAllPhotoCartItems().map((item) => {
        const { quantity, options, cropping, modifiedByUser } = item.toObject();
        const name = item.getPhoto().getName();
        return { name, format: item.getProductName(), quantity, options, cropping, modifiedByUser };
      }),
    );
  }
}
