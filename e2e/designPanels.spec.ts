import type { Locator } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { type Designer, expect, puzzleId, test } from "./designer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";
import { changePreferences } from "./test";

const upright = phone.viewport;
const sideways = { width: upright.height, height: upright.width };

async function designPuzzle(designer: Designer): Promise<void> {
  await designer.customer.enter();
  await designer.open(puzzleId);
  await designer.addPhotos(await paintPhotos(designer.page, 3, { width: 1200, height: 800 }));
}

const button = (panel: Locator, name: string) => panel.getByRole("button", { name, exact: true });

type Step = (designer: Designer, panel: Locator) => Promise<unknown>;

const tap =
  (...names: string[]): Step =>
  async (designer, panel) => {
    for (const name of names) await designer.tap(button(panel, name));
  };

const chooseBackground: Step = async (designer, panel) => {
  await designer.tap(panel.getByRole("tab", { name: "Motifs" }));
  await tap("Fond 1", "Fond 2")(designer, panel);
};

const chooseFont: Step = async (designer, panel) => {
  await designer.tap(panel.getByRole("combobox", { name: "Police" }));
  await designer.tap(designer.page.getByRole("option").first());
};

const brighten: Step = (_, panel) => panel.getByRole("slider").first().press("PageUp");

/** The title, the element from whose menu it opens, and some changes. */
const phonePanels: readonly [string, "picture" | "text" | null, Step][] = [
  ["Mise en page", null, tap("Au hasard", "Mise en page 2")],
  ["Fonds", null, chooseBackground],
  ["Filtres", "picture", tap("Négatif", "Sépia")],
  ["Lumière et couleurs", "picture", brighten],
  ["Recadrer", "picture", (_, panel) => panel.getByRole("button", { name: "Pivoter" }).tap()],
  ["Cadres", "picture", tap("Cadre 2", "Retirer le cadre", "Cadre 7")],
  ["Modifier le texte", "text", (_, panel) => panel.getByRole("textbox").pressSequentially(" !")],
  ["Style du texte", "text", chooseFont],
  ["Couleur du texte", "text", (_, panel) => panel.getByRole("radio").nth(4).tap()],
];

for (const [way, viewport] of Object.entries({ upright, sideways })) {
  test.describe(`on a phone held ${way}`, () => {
    test.use({ ...phone, viewport });

    test("a panel's Cancel leaves the design as it was, and its Confirm is one undo step", async ({
      designer,
      page,
    }) => {
      test.slow();
      await designPuzzle(designer);
      const withoutText = await designer.getDesign();
      await designer.tap("Ajouter un texte");
      await page.getByRole("textbox").fill("Été");
      await designer.tap("Annuler");
      await expect.poll(() => designer.getDesign()).toBe(withoutText);
      await designer.tap("Ajouter un texte");
      await page.getByRole("textbox").fill("Été");
      await designer.tap("Valider");
      const before = await designer.getDesign();
      // One step for the text, and one for its words.
      for (const _ of [1, 2]) await designer.tap("Annuler la dernière action");
      expect(await designer.getDesign()).toBe(withoutText);
      for (const _ of [1, 2]) await designer.tap("Rétablir l’action annulée");
      expect(await designer.getDesign()).toBe(before);

      for (const [title, element, change] of phonePanels) {
        const panel = designer.panel(title);
        const visit = async (edit: Step | null, way: "Annuler" | "Valider") => {
          await (element ? designer.openFromSheet(element, title) : designer.tap(title));
          await edit?.(designer, panel);
          if (edit) await expect.poll(() => designer.getDesign()).not.toBe(before);
          else expect(await findAccessibilityFaults(page)).toEqual([]);
          await designer.tap(button(panel, way));
          await expect(panel).toBeHidden();
          return designer.getDesign();
        };
        await test.step(title, async () => {
          expect(await visit(null, "Valider")).toBe(before);
          expect(await visit(change, "Annuler")).toBe(before);
          expect(await visit(change, "Valider")).not.toBe(before);
          await designer.tap("Annuler la dernière action");
          expect(await designer.getDesign()).toBe(before);
        });
      }
    });

    test("a tap adds one sticker, and a cropped photo still moves after saving", async ({
      designer,
      page,
    }) => {
      await designPuzzle(designer);
      await designer.tap("Autocollants");
      await designer.tap("Autocollant 2");
      await expect.poll(() => designer.countStickers()).toBe(1);
      await page.keyboard.press("Escape");
      await expect(designer.panel("Autocollants")).toBeHidden();
      expect(await designer.countStickers()).toBe(1);
      await designer.tap("Annuler la dernière action");

      await designer.openFromSheet("picture", "Recadrer");
      await designer.tap(page.getByRole("button", { name: "Pivoter" }));
      await designer.tap("Valider");
      await designer.save("Puzzle");
      await designer.reopen("Puzzle");

      await designer.clickElement("picture");
      const { x, y, width, height } = await designer.getBounds("picture");
      await page.mouse.move(x + width * 0.3, y + height * 0.3);
      await page.mouse.down();
      await page.mouse.move(x + width * 0.3 + 30, y + height * 0.3 + 20, { steps: 6 });
      await page.mouse.up();
      expect((await designer.getBounds("picture")).x).toBeGreaterThan(x + 15);
    });
  });
}

test.describe("on a phone that is turned", () => {
  test.use(phone);

  test("what was done in the open panel counts, and Escape, Back and the save reminder still work", async ({
    designer,
    page,
  }) => {
    await changePreferences(page, { branding: { editor: { saveReminderTimeout: 3600 } } });
    await page.clock.install();
    await designPuzzle(designer);
    const before = await designer.getDesign();
    const panel = designer.panel("Fonds");

    await designer.tap("Fonds");
    await chooseBackground(designer, panel);
    await page.setViewportSize(sideways);
    await expect(panel).toHaveCount(0);
    expect(await designer.getDesign()).not.toBe(before);
    await designer.tap("Annuler la dernière action");
    expect(await designer.getDesign()).toBe(before);

    for (const close of [() => page.keyboard.press("Escape"), () => page.goBack()]) {
      await designer.tap("Fonds");
      await expect(panel).toBeVisible();
      await close();
      await expect(panel).toHaveCount(0);
      await expect(page).toHaveURL(/simpleProducts/);
    }

    await page.clock.fastForward(3600_000);
    await expect(designer.dialog).toContainText("Pensez à enregistrer");
  });
});

test("a design that uses every panel prints the same after saving and reopening", async ({
  designer,
  page,
}) => {
  test.slow();
  await designPuzzle(designer);
  const use = async (entry: string, title: string, change: Step) => {
    const before = await designer.getDesign();
    const panel = designer.panel(title).last();
    await designer.tap(entry);
    await change(designer, panel);
    await expect.poll(() => designer.getDesign(), title).not.toBe(before);
    expect(await findAccessibilityFaults(page)).toEqual([]);
    await designer.tap(button(panel, "Retour"));
    await expect(designer.panel(title)).toHaveCount(0);
  };
  await use("Mise en page", "Mise en page", tap("Mise en page 2"));
  await use("Fonds", "Fonds", chooseBackground);
  const withoutText = await designer.getDesign();
  await designer.tap("Ajouter un texte");
  await designer.tap(button(designer.panel("Texte"), "Retour"));
  await expect.poll(() => designer.getDesign()).toBe(withoutText);
  await use("Ajouter un texte", "Texte", async (_, panel) => {
    await expect(panel.getByRole("textbox")).toBeVisible();
    // The field takes the focus a moment later; no letter may be lost until then.
    await page.keyboard.type("Vacances");
    await expect(panel.getByRole("textbox")).toHaveValue("Vacances");
    await chooseFont(designer, panel);
  });
  await designer.clickElement("picture");
  await use("Recadrer", "Recadrage", async (_, panel) => {
    await panel.getByRole("spinbutton").fill("30");
    await page.keyboard.press("Tab");
  });
  await use("Filtres", "Filtres", tap("Sépia"));
  await use("Lumière et couleurs", "Lumière et couleurs", brighten);
  await use("Cadres", "Cadres", tap("Cadre 2"));
  await page.keyboard.press("Escape");
  await use("Autocollants", "Autocollants", tap("Autocollant 1"));
  await designer.tap("Pièces 112 pièces");
  await designer.tap(page.getByRole("button", { name: /^500 pièces/ }));
  await expect(page.locator("#orderButton")).toContainText("21,95");
  // For those who can't see the button.
  await expect(page.getByRole("status").filter({ hasText: "21,95" })).toBeAttached();

  const printed = await designer.getPrint();
  await designer.save("Été");
  await designer.reopen("Été");
  await expect(page.locator("#orderButton")).toContainText("21,95");
  const reprinted = await designer.getPrint();
  const differences = printed.map((value, index) => Math.abs(value - reprinted[index]));
  expect(Math.max(...differences)).toBeLessThan(24);
});

test("leaving unsaved changes: Escape, Cancel and a failed save stay, a save leaves", async ({
  customer,
  designer,
  page,
}) => {
  await designPuzzle(designer);
  await designer.save("Puzzle");
  await designer.tap("Autocollants");
  await designer.tap("Autocollant 1");
  const changed = await designer.getDesign();
  const expectToStay = async () => {
    await expect(page.locator(".ngdialog")).toHaveCount(0);
    await expect(page).toHaveURL(/simpleProducts/);
    expect(await designer.getDesign()).toBe(changed);
  };

  await customer.goTo("/project/list");
  await expect(designer.dialog).toContainText("n’est pas enregistrée");
  await page.keyboard.press("Escape");
  await designer.answer("Annuler");
  await expectToStay();

  await page.route("**/qem/projects/*", (route) => route.fulfill({ status: 500 }), { times: 1 });
  await customer.goTo("/project/list");
  await designer.answer("Enregistrer");
  await expect(designer.dialog).toContainText(/n’a pas/);
  await designer.dialog.getByRole("button").last().click();
  await expectToStay();

  await customer.goTo("/project/list");
  await designer.answer("Enregistrer");
  await designer.reopen("Puzzle");
  expect(await designer.countStickers()).toBe(1);
});

test("a photo that is too small gets its warning", async ({ customer, designer, page }) => {
  await customer.enter();
  await designer.open(puzzleId);
  await designer.addPhotos(await paintPhotos(page, 1, { width: 300, height: 200 }));
  await expect(page.locator("print-quality-indicator button")).toBeVisible();
  await page.locator("#orderButton").click();
  await expect(designer.dialog).toContainText("Un dernier coup d’œil");
  // Escape must not mean ordering anyway.
  await page.keyboard.press("Escape");
  await expect(page.locator("order-warning-indicator button")).toBeVisible();
});

test("layouts, backgrounds, stickers and frames appear when the device comes online", async ({
  context,
  designer,
  page,
}) => {
  // Otherwise the application's own notice covers the editor.
  await changePreferences(page, { operationMode: "offline" });
  await designPuzzle(designer);
  for (const title of ["Mise en page", "Fonds", "Autocollants", "Cadres"]) {
    const panel = designer.panel(title);
    const isLayouts = title === "Mise en page";
    await context.setOffline(true);
    await designer.tap(title);
    if (title === "Fonds") await designer.tap(panel.getByRole("tab", { name: "Motifs" }));
    const offline = isLayouts
      ? button(panel, "Mise en page 1")
      : panel.locator("offline-notification");
    await expect(offline).toBeVisible();
    await expect(panel.getByRole("combobox")).toBeHidden();

    await context.setOffline(false);
    await expect(panel.getByRole("combobox")).toBeVisible();
    await expect(panel.locator(".contentGrid img[src]").first()).toBeVisible();
    await designer.tap(button(panel, "Retour"));
    await expect(panel).toBeHidden();
  }
});
