import type { Locator, Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { clickAt } from "./clickAt";
import { expect, test } from "./customer";
import { OlderEditor } from "./olderEditor";
import { phone } from "./phone";
import { changePreferences } from "./test";

const [COLLAGE, CALENDAR, BOOK] = [1006, 1007, 1008];

type Point = readonly [x: number, y: number];

async function pointOf(locator: Locator, x = 0.5, y = 0.5): Promise<Point> {
  const box = (await locator.boundingBox())!;
  return [box.x + box.width * x, box.y + box.height * y];
}

/** With the button held, near a point. What the press itself has set off must end first. */
async function expectMovesWithoutDigests(page: Page, [x, y]: Point): Promise<void> {
  const digests = await page.evaluateHandle(() => {
    const counter = { count: 0 };
    const scope = angular.element(document.body).injector().get("$rootScope");
    scope.$watch(() => void counter.count++);
    return counter;
  });
  let step = 0;
  await expect(async () => {
    const before = await digests.jsonValue();
    await page.mouse.move(x + (step++ % 2) * 20, y, { steps: 15 });
    expect(await digests.jsonValue()).toEqual(before);
  }).toPass();
}

test("photos leave the list one by one, by a double click or a drag that runs no digest", async ({
  page,
  customer,
}) => {
  const editor = new OlderEditor(customer);
  await customer.enter();
  await editor.open(COLLAGE);
  await editor.pickPhotos(3);
  await expect(editor.photos).toHaveCount(3);
  await editor.photos.first().hover();
  const [x, y] = await pointOf(editor.photos.first());
  const start = Date.now();
  for (const count of [1, 2]) await clickAt(page, { x, y }, start + count * 200, count);
  await editor.waitForPhotos(1);

  for (const [index, across] of [
    [1, 0.5],
    [2, 0.75],
  ]) {
    const target = await pointOf(editor.canvas, across, 0.8);
    await editor.photos.nth(index).hover();
    await page.mouse.down();
    await expectMovesWithoutDigests(page, target);
    await page.mouse.up();
  }
  expect(await editor.getPlaces()).toEqual(["107 94", "200 237", "328 237"]);
  await expect(customer.button("Ajouter la sélection (0)")).toBeVisible();
});

test("another paper is a change that is asked about before leaving", async ({ page, customer }) => {
  await customer.enter();
  await new OlderEditor(customer).open(COLLAGE);
  await page.locator(".order-bar .changeOptions").click();
  await customer.dialog.getByText("Beaux-arts").click();
  await customer.answer("Appliquer");
  await expect(page.locator(".order-bar")).toContainText("20,95");
  await customer.goTo("/help");
  await expect(
    customer.dialog.getByRole("button", { name: "Enregistrer", exact: true }),
  ).toBeVisible();
});

test("a collage with empty frames passes its problems and an offer, and is paid for once", async ({
  page,
  customer,
}) => {
  const editor = new OlderEditor(customer);
  await customer.enter();
  await editor.open(COLLAGE);
  await editor.addPhotos();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  await editor.order();
  await customer.answer("Corriger");
  await expect(customer.button(/^Points à vérifier/)).toBeVisible();
  await customer.button("Ajouter au panier").evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await customer.answer("Commander quand même");
  await customer.dialog.getByText("Beaux-arts").click();
  await customer.answer("Continuer");
  await expect(customer.cartRows).toHaveCount(1);

  const { items } = await customer.loadOrder(await customer.order("Carte bancaire"));
  expect(items).toMatchObject([{ options: { paper: "fineart" } }]);
});

test("a book keeps a nudge and a drag, asks before it is left, and opens again as a project", async ({
  page,
  customer,
}) => {
  const editor = new OlderEditor(customer);
  await customer.enter();
  await editor.open(BOOK);
  await customer.press("Page suivante");
  await editor.addPhotos();
  const first = await editor.getPlaces();
  const [x, y] = await pointOf(editor.canvas, 0.15, 0.3);
  await page.mouse.click(x, y);
  await page.keyboard.press("Shift+ArrowDown");

  // The keys are not the design's while a dialog is open.
  await page.locator(".order-bar .changeOptions").click();
  await page.getByRole("dialog").getByRole("button", { name: "Appliquer" }).focus();
  await page.keyboard.press("Delete");
  await page.keyboard.press("Escape");
  await expect(page.locator(".ngdialog")).toHaveCount(0);
  const nudged = await editor.getPlaces();
  expect(nudged).toHaveLength(1);
  expect(nudged).not.toEqual(first);

  await page.mouse.move(x, y);
  await page.mouse.down();
  await expectMovesWithoutDigests(page, [x + 40, y + 30]);
  await page.mouse.up();
  const dragged = await editor.getPlaces();
  expect(dragged).not.toEqual(nudged);
  await page.keyboard.press("Control+z");
  expect(await editor.getPlaces()).toEqual(nudged);
  await page.keyboard.press("Control+y");

  // Back ends the writing, but loses none of it.
  const texts = await editor.getTexts();
  await customer.press("Texte");
  await page.keyboard.type("Été");
  await page.goBack();
  await expect(page.getByPlaceholder("Votre texte")).toHaveCount(0);
  await customer.press("Texte");
  await page.goBack();
  await expect(page.getByPlaceholder("Votre texte")).toHaveCount(0);
  expect(await editor.getTexts()).toEqual([...texts, "Été"]);

  await customer.press("Projet");
  await customer.press("Ouvrir un projet");
  await customer.answer("Annuler");
  await customer.press("Ouvrir un projet");
  await customer.answer("Enregistrer");
  await customer.logIn();
  await page.locator('[test-role="project-list list-item"]').click();
  await customer.answer("Ouvrir");
  await expect.poll(() => editor.getPlaces()).toEqual(dragged);

  // Under another name it is another project.
  await customer.press("Projet");
  await customer.press("Enregistrer sous…");
  await page.getByLabel("Nom du projet").fill("Copie");
  await customer.answer("Enregistrer");
  await customer.expectNotice("« Copie » est enregistré");

  // Nothing is unsaved.
  await customer.goTo("/project/list");
  await expect(customer.heading).toHaveText("Mes projets");
  await expect(page.locator('[test-role="project-list list-item"]')).toHaveCount(2);
});

test("a retailer reminds to save, and a book that is not saved still gets into the cart", async ({
  page,
  customer,
}) => {
  await changePreferences(page, { branding: { editor: { saveReminderTimeout: 1 } } });
  const editor = new OlderEditor(customer);
  await customer.enter();
  await editor.open(BOOK);
  await editor.addPhotos();
  await page.getByRole("dialog").getByRole("checkbox").check();
  await page.keyboard.press("Escape");
  await editor.order();
  // The cover has its photo.
  await customer.answer("Corriger");
  await expect(customer.button("Page précédente")).toBeEnabled();
  await editor.order();
  await customer.answer("Commander quand même");
  await customer.dialog.getByRole("combobox").selectOption("36");
  await customer.answer("Continuer");
  await customer.answer("Ajouter au panier");
  // The added pages are blank.
  await customer.answer("Commander quand même");
  await expect(page.locator("cart-table")).toContainText("36 pages");
});

test("a retailer's link opens the layout that it names, or else the theme's first one", async ({
  customer,
}) => {
  const editor = new OlderEditor(customer);
  const name = (resource: string) =>
    encodeURIComponent(encodeURIComponent(`qem:/resources/SMP/${resource}`));
  await customer.enter();
  const countFrames = () =>
    editor.canvas.evaluate((element: HTMLElement) => {
      const design = nuvel.ui.get(element, qem.composer.Editor)?.getComposition();
      return design?.getPictureElements().length;
    });
  for (const [layout, expected] of [
    ["ocean-card-5", 5],
    ["withdrawn", 1],
  ] as const) {
    const [themeUrl, layoutUrl] = [name("packages/ocean-card"), name(`layouts/${layout}`)];
    await customer.goTo(`/composer;productId=1011;themeUrl=${themeUrl};layoutUrl=${layoutUrl}`);
    await expect.poll(countFrames).toBe(expected);
  }
});

test("no editor outlives its visit", async ({ page, customer }) => {
  test.slow();
  const editor = new OlderEditor(customer);
  await customer.enter();
  const editors = await page.evaluateHandle((): WeakRef<object>[] => []);
  for (let visit = 0; visit < 20; visit++) {
    await editor.open([COLLAGE, CALENDAR, BOOK][visit % 3]);
    await editors.evaluate((all) => {
      const element = document.querySelector<HTMLElement>("editor-component")!;
      all.push(new WeakRef(nuvel.ui.get(element, qem.composer.Editor)!));
    });
    await customer.goTo("/help");
    await expect(customer.heading).toHaveText("Aide");
  }
  const listAlive = async () => {
    await page.requestGC();
    return editors.evaluate((all) => all.flatMap((each, visit) => (each.deref() ? [visit] : [])));
  };
  await expect.poll(listAlive).toEqual([]);
});

test.describe("on a phone", () => {
  test.use({ ...phone, viewport: { width: 844, height: 390 } });

  test("the panel makes way for a dragged photo, comes back, and is swiped away", async ({
    page,
    customer,
  }) => {
    const input = await page.context().newCDPSession(page);
    const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...points: Point[]) =>
      input.send("Input.dispatchTouchEvent", {
        type,
        touchPoints: points.map(([x, y]) => ({ x, y })),
      });
    const slide = async ([x, y]: Point, distance: number) => {
      await touch("touchStart", [x, y]);
      for (let step = 1; step <= 20; step++)
        await touch("touchMove", [x + (distance * step) / 20, y]);
    };
    const panel = page.locator(".side-panel");

    const editor = new OlderEditor(customer);
    await customer.enter();
    await editor.open(CALENDAR);
    await expect(page.locator(".view-caption")).toHaveText("Couverture");
    await editor.pickPhotos();
    await editor.photos.first().hover();
    const from = await pointOf(editor.photos.first());
    await slide(from, (await pointOf(editor.canvas))[0] - from[0]);
    await expect(panel).toContainClass("closed");
    await touch("touchMove", await pointOf(editor.canvas, 0.5, 0.25));
    await touch("touchEnd");
    await expect.poll(() => editor.getPlaces()).toHaveLength(1);
    await expect(panel).not.toContainClass("closed");

    await customer.button("Cadres").hover();
    await slide(await pointOf(customer.button("Cadres")), -150);
    await touch("touchEnd");
    await expect(panel).toContainClass("closed");
    await customer.button(/^Annuler/).tap();
    await expect.poll(() => editor.getPlaces()).toEqual([]);

    await customer.button("Photos").tap();
    await expect(panel).not.toContainClass("closed");
    await page.goBack();
    await expect(panel).toContainClass("closed");
    await expect(editor.photos).toHaveCount(1);
  });
});
