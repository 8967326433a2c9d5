import type { Locator, Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { type Customer, expect, test } from "./customer";
import { phone } from "./phone";
import { changePreferences } from "./test";

const [COLLAGE, CALENDAR, BOOK] = [1006, 1007, 1008];

type Point = readonly [x: number, y: number];

const editorOf = (page: Page) => page.locator("editor-component");
const photosOf = (page: Page) => page.locator("picture-list .nuvel-ui-listitem");
const answer = (page: Page, name: string) =>
  page
    .locator(".ngdialog:not(.ngdialog-closing), .nuvel-ui-dialog.open")
    .getByRole("button", { name, exact: true })
    .last()
    .click();

async function open(customer: Customer, productId: number): Promise<void> {
  await customer.goTo(`/composer;productId=${productId}`);
  await expect(customer.page.locator("navi-container .undo").first()).toBeAttached();
}

/** Where the design's photos lie, to the millimetre. */
function getPlaces(page: Page): Promise<string[]> {
  return editorOf(page).evaluate((element) =>
    (
      nuvel.ui
        .get(element as HTMLElement, qem.composer.Editor)
        ?.getComposition()
        ?.getPictureElements() ?? []
    )
      .filter((frame) => !frame.isEmpty())
      .map((frame) => `${Math.round(frame.getX())} ${Math.round(frame.getY())}`),
  );
}

async function pointOf(locator: Locator, x = 0.5, y = 0.5): Promise<Point> {
  const box = (await locator.boundingBox())!;
  return [box.x + box.width * x, box.y + box.height * y];
}

async function addPhoto(customer: Customer): Promise<void> {
  await customer.pickPhotos(() => customer.press("Ajouter des photos"));
  await photosOf(customer.page).first().click();
  await customer.press(/^Ajouter la sélection/);
  await expect.poll(() => getPlaces(customer.page)).toHaveLength(1);
}

test("a collage passes its problems, opens again from the cart, and is ordered", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.goTo(`/shop/product/${COLLAGE}`);
  await customer.press("Continuer");
  await addPhoto(customer);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  const places = await getPlaces(page);

  await customer.press("Ajouter au panier");
  await answer(page, "Corriger");
  await expect(customer.button(/^Points à vérifier/)).toBeVisible();
  await customer.button("Ajouter au panier").evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await answer(page, "Commander quand même");
  await expect(customer.heading).toHaveText("Panier");

  await customer.press(/^Modifier/);
  await expect.poll(() => getPlaces(page)).toEqual(places);
  await expect(async () => {
    await customer.press("Ajouter au panier");
    await expect(page.locator("problems-dialog")).toBeVisible({ timeout: 2000 });
  }).toPass();
  await answer(page, "Commander quand même");
  await expect(customer.heading).toHaveText("Panier");

  const { items } = await customer.loadOrder(await customer.order("Carte bancaire"));
  expect(items).toHaveLength(1);
});

test("a book keeps a nudge and a drag, asks before it is left, and opens again as a project", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await open(customer, BOOK);
  await customer.press("Page suivante");
  await addPhoto(customer);
  const first = await getPlaces(page);
  const [x, y] = await pointOf(editorOf(page), 0.15, 0.3);
  await page.mouse.click(x, y);
  await page.keyboard.press("Shift+ArrowDown");

  // The keys are not the design's while a dialog is open.
  await page.locator(".order-bar .changeOptions").click();
  await page.getByRole("dialog").getByRole("button", { name: "Appliquer" }).focus();
  await page.keyboard.press("Delete");
  await page.keyboard.press("Escape");
  await expect(page.locator(".ngdialog")).toHaveCount(0);
  const nudged = await getPlaces(page);
  expect(nudged).toHaveLength(1);
  expect(nudged).not.toEqual(first);

  const digests = await page.evaluateHandle(() => {
    const counter = { count: 0 };
    const scope = angular.element(document.body).injector().get("$rootScope");
    scope.$watch(() => void counter.count++);
    return counter;
  });
  await page.mouse.move(x, y);
  await page.mouse.down();
  let step = 0;
  // What the press itself has set off must end first.
  await expect(async () => {
    const before = await digests.jsonValue();
    await page.mouse.move(x + 40 + (step++ % 2) * 20, y + 30, { steps: 15 });
    expect(await digests.jsonValue()).toEqual(before);
  }).toPass();
  await page.mouse.up();
  const dragged = await getPlaces(page);
  expect(dragged).not.toEqual(nudged);
  await page.keyboard.press("Control+z");
  expect(await getPlaces(page)).toEqual(nudged);
  await page.keyboard.press("Control+y");

  await customer.press("Projet");
  await customer.press("Ouvrir un projet");
  await answer(page, "Annuler");
  await customer.press("Ouvrir un projet");
  await answer(page, "Enregistrer");
  await customer.logIn();
  await page.locator('[test-role="project-list list-item"]').click();
  await answer(page, "Ouvrir");
  await expect.poll(() => getPlaces(page)).toEqual(dragged);

  // Nothing is unsaved.
  await customer.goTo("/project/list");
  await expect(customer.heading).toHaveText("Mes projets");
});

test("a retailer reminds and offers to save, and a book that is not saved still gets into the cart", async ({
  page,
  customer,
}) => {
  await changePreferences(page, {
    branding: { editor: { saveReminderTimeout: 1, autoSave: true } },
  });
  await customer.enter();
  await open(customer, BOOK);
  await addPhoto(customer);
  await page.getByRole("dialog").getByRole("checkbox").check();
  await page.keyboard.press("Escape");
  await customer.press("Ajouter au panier");
  await answer(page, "Commander quand même");
  await answer(page, "Continuer");
  await page.locator("offer-to-save-project-dialog").getByRole("button").first().click();
  await expect(page.locator("cart-table")).toContainText("Livre photo Classique");
});

test("no editor outlives its visit", async ({ page, customer }) => {
  test.slow();
  await customer.enter();
  const editors = await page.evaluateHandle((): WeakRef<object>[] => []);
  for (let visit = 0; visit < 20; visit++) {
    await open(customer, [COLLAGE, CALENDAR, BOOK][visit % 3]);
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

    await customer.enter();
    await open(customer, CALENDAR);
    await expect(page.locator(".view-caption")).toHaveText("Couverture");
    await customer.button("Photos").tap();
    await customer.pickPhotos(() => customer.press("Ajouter des photos"));
    await photosOf(page).first().hover();
    const from = await pointOf(photosOf(page).first());
    await slide(from, (await pointOf(editorOf(page)))[0] - from[0]);
    await expect(panel).toContainClass("closed");
    await touch("touchMove", await pointOf(editorOf(page), 0.5, 0.25));
    await touch("touchEnd");
    await expect.poll(() => getPlaces(page)).toHaveLength(1);
    await expect(panel).not.toContainClass("closed");

    await customer.button("Cadres").hover();
    await slide(await pointOf(customer.button("Cadres")), -150);
    await touch("touchEnd");
    await expect(panel).toContainClass("closed");
    await customer.button(/^Annuler/).tap();
    await expect.poll(() => getPlaces(page)).toEqual([]);
  });
});
