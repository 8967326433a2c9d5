import { expect, it, vi } from "vitest";
import { createItem, createPage, createPicture, ProductId } from "../testing/designs";
import { useShop } from "../testing/shop";
import { applyQuickfoldArrangement } from "./apply-arrangement";

const { Arranger, BookWizard, Strategy, WizardStrategy } = qem.arvix;

useShop();

const DAY = 24 * 60 * 60_000;
const dayOf = (picture: nuvel.io.Picture) => Math.floor(picture.getLastModified() / DAY);
const photos = [17, 31, 12].flatMap((length, day) =>
  Array.from({ length }, (_, i) =>
    createPicture(`${day}-${i}`, 4000, 3000, {
      time: day * DAY + i * 600_000,
      orientation: i % 4 ? 1 : 6,
    }),
  ),
);

async function startWizard(pageCount = "24") {
  const { item } = await createItem(ProductId.BOOK);
  item.setOptionValue("pagecount", pageCount);
  const wizard = new BookWizard(item);
  await new Promise((resolve) => wizard.onChangeThemePictures().add(resolve));
  wizard.setPictures(photos);
  wizard.setCoverPicture(photos[20]);
  wizard.setCoverTitle("Été");
  wizard.setTheme(wizard.getThemePictures()[0].getPackage());
  await wizard.whenArranged();
  return wizard;
}

const pagesOf = (wizard: qem.arvix.BookWizard) =>
  wizard
    .getComposition()!
    .getPages()
    .map((page) => page.getPictureElements().map((each) => each.getPicture()!));

it("makes a book with every photo once and no two days on a page, and the same book again", async () => {
  const wizard = await startWizard();
  const pages = pagesOf(wizard);
  expect(pages[0]).toEqual([photos[20]]);
  expect([pages.flat().length, new Set(pages.flat()).size]).toEqual([60, 60]);
  expect(pages.map((page) => new Set(page.map(dayOf)).size)).toEqual(pages.map(() => 1));
  expect(wizard.getComposition()?.getTextElements()[0].getText()).toBe("Été");
  expect(pagesOf(await startWizard())).toEqual(pages);
});

it("makes the automatic book as large as was chosen before, as far as its photos fill it", async () => {
  const wizard = await startWizard("48");
  const counts = [];
  for (const length of [60, 40, 20, 60]) {
    wizard.setPictures(photos.slice(0, length));
    await wizard.whenArranged();
    counts.push(pagesOf(wizard).length - 1);
  }
  expect(counts).toEqual([48, 36, 24, 48]);
});

it("ends with the latest of overlapping requests, and without a cover photo that was removed", async () => {
  const wizard = await startWizard();
  const arranged = vi.fn();
  wizard.onArrangement().add(arranged);
  wizard.setStrategyPageCount(48);
  await Promise.resolve();
  wizard.setStrategyPageCount(24);
  wizard.setPictures(photos.filter((_, i) => i !== 20));
  await wizard.whenArranged();
  const pages = pagesOf(wizard);
  expect([pages.length, pages[0], pages.flat().length]).toEqual([25, [null], 60]);
  expect(arranged).toHaveBeenCalledOnce();
  wizard.getCompositionCartItem().validate();
});

it("names the theme that its pages are made of, not one whose layouts haven't come", async () => {
  const wizard = await startWizard();
  const [first, second] = wizard.getThemePictures().map((each) => each.getPackage());
  const [info] = BookWizard.getLayoutInfos(null, second);
  const loading = vi.spyOn(info, "loadResource").mockReturnValue(new Promise(() => {}));
  wizard.setTheme(second);
  loading.mockRestore();
  wizard.setStrategyPageCount(48);
  await new Promise((resolve) => wizard.onArrangement().add(resolve));
  expect(wizard.getComposition()?.getSelectedPackageUris()).toEqual([first.getUri()]);
});

it("loads a theme again whose layouts have failed, and no other", async () => {
  const wizard = await startWizard();
  const theme = wizard.getThemePictures()[1].getPackage();
  const [info] = BookWizard.getLayoutInfos(null, theme);
  const failure = nuvel.CancelablePromise.PROMISE_CANCELED;
  const loading = vi.spyOn(info, "loadResource").mockRejectedValueOnce(failure);
  wizard.setTheme(theme);
  for (let i = 0; i < 3; i++) {
    await wizard.whenArranged();
    wizard.retryTheme();
  }
  expect(loading).toHaveBeenCalledTimes(2);
  expect(wizard.getComposition()?.getSelectedPackageUris()).toEqual([theme.getUri()]);
  loading.mockRestore();
});

it("shows a book with a long title at once, makes that small enough for the cover, and a shorter one large again", async () => {
  const wizard = await startWizard();
  const getTitle = () => wizard.getComposition()!.getTextElements()[0];
  const { fontSize } = getTitle().getFormatting();
  wizard.setCoverTitle("Nos vacances en Bretagne 2026");
  await new Promise((resolve) => wizard.onArrangement().addOnce(resolve));
  expect(getTitle().getFormatting().fontSize).toBe(fontSize);
  await expect.poll(() => getTitle().getFormatting().fontSize).toBeLessThan(fontSize);
  await wizard.whenArranged();
  await getTitle().loadImage();
  expect(getTitle().getTextImage().isOverflow()).toBe(false);
  wizard.setCoverTitle("Été");
  await wizard.whenArranged();
  expect(getTitle().getFormatting().fontSize).toBe(fontSize);
});

it("gives pages without photos the theme's background, and counts them as empty", async () => {
  const wizard = await startWizard();
  wizard.setPictures(photos.slice(0, 9));
  await wizard.whenArranged();
  const pages = wizard.getComposition()!.getPages();
  expect(pages.filter((page) => !page.getBackground())).toEqual([]);
  expect(pages.filter((page) => page.isEmpty()).length).toBeGreaterThan(10);
});

it("tells of a failed arrangement, and tries again when only the title changes then", async () => {
  const wizard = await startWizard();
  const [arranged, failed] = [vi.fn(), vi.fn()];
  wizard.onArrangement().add(arranged);
  wizard.onArrangementFailed().add(failed);
  const failure = nuvel.CancelablePromise.PROMISE_CANCELED;
  vi.spyOn(Arranger.prototype, "arrange").mockRejectedValueOnce(failure);
  wizard.setPictures(photos.slice(1));
  await wizard.whenArranged();
  expect([arranged, failed].map((each) => each.mock.calls.length)).toEqual([0, 1]);
  wizard.setCoverTitle("Hiver");
  await wizard.whenArranged();
  expect(arranged).toHaveBeenCalledOnce();
  expect(wizard.getComposition()!.getPictures()).not.toContain(photos[0]);
});

it("fills a booklet with one picture on each page", async () => {
  const { item } = await createItem(ProductId.CALENDAR);
  await Arranger.createQuickfold(item, photos);
  expect(item.getPictures()).toEqual(photos.slice(0, 13));
});

it("refuses a booklet's arrangement that is longer than the booklet", () => {
  const arrangement = new qem.arranging.Arrangement(2);
  arrangement.addLayouts([null, null]);
  const apply = () => applyQuickfoldArrangement(arrangement, photos, [createPage(100, 100)]);
  expect(apply).toThrow("Invalid page index");
});

it("offers only the controls of the chosen strategy", () => {
  const chooser = new WizardStrategy();
  const countShown = () =>
    chooser.getChildren().filter((each) => each.element.style.display !== "none").length;
  document.body.append(chooser.element);
  chooser.setPageCount([24, 26, 32], 32);
  chooser.setStrategy(Strategy.AUTOMATIC);
  expect(countShown()).toBe(1);
  chooser.setStrategy(Strategy.PAGE_COUNT);
  expect([countShown(), (chooser.getChildren()[3] as nuvel.ui.Slider).getValue()]).toEqual([3, 2]);
  chooser.remove().destroy();
});
