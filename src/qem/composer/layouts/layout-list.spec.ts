import "@/qem/testing/late";
import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { show } from "@/nuvel/ui/testing/pointer";
import { createPicture, createSticker, createText, ProductId } from "../../testing/designs";
import { useShop } from "../../testing/shop";
import { EditorDriver, pressDialogButton } from "../testing/editor-driver";
import { computeRanges, findBestRange } from "./picture-count-ranges";

useShop();

const DYNAMIC = "qem.composer.layoutFilter.useDynamicDistribution";

afterEach(() => {
  nuvel.config.setValue(DYNAMIC, null);
  localStorage.clear();
  vi.restoreAllMocks();
});

describe("the ranges of picture counts", () => {
  it.each([
    [false, [0, 1, 1, 1, 1, 0, 1, 0, 0, 1], "1,1 2,2 3,3 4,4 6,9"],
    [false, [3, 0, 2], "2,2"],
    [false, [], ""],
    [true, [0, 0, 5], ""],
    [true, [0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1], "1,4 5,5 6,6 7,7 8,12"],
  ])("(dynamic: %s) of %j are all and %s", (isDynamic, histogram, expected) => {
    nuvel.config.setValue(DYNAMIC, isDynamic);
    const [all, ...ranges] = computeRanges(histogram);
    expect([all, ranges.join(" ")]).toEqual([[0, Infinity], expected]);
  });

  it("keep the chosen one as well as they can", () => {
    expect(
      findBestRange(
        [
          [0, Infinity],
          [1, 2],
          [3, 4],
        ],
        [3, 3],
      ),
    ).toBe(2);
  });
});

async function open(productId = ProductId.BOOK, viewIndex = 2) {
  localStorage.setItem("enableLayoutExport", "true");
  const driver = await EditorDriver.open(productId, viewIndex);
  const list = new qem.composer.LayoutList(show('<div style="width: 300px; height: 300px"></div>'));
  onTestFinished(() => list.destroy());
  const selector = new qem.composer.PackageSelector();
  list.setPackageSelector(selector);
  list.setEditor(driver.editor);
  await expect.poll(() => list.getItemCount()).toBeGreaterThan(0);
  const importTexts = (...texts: string[]) => {
    selector.setSelectedPackage(list.getPackages()!.getCustomPackage());
    return (
      list.getAction("importLayouts") as qem.composer.actions.ImportLayoutsAction
    ).importFiles(texts.map((text) => new File([text], "layouts.json")));
  };
  return { driver, list, importTexts };
}

function download(action: nuvel.ui.Action): Promise<string> {
  const createUrl = vi.spyOn(URL, "createObjectURL");
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(() => {});
  action.execute();
  pressDialogButton("qem.composer.exportLayoutsDialog.button.download");
  return (createUrl.mock.lastCall![0] as Blob).text();
}

describe("the layout list", () => {
  it("offers what suits the page and the chosen picture count", async () => {
    const { driver, list } = await open();
    const getTags = () => [...new Set(list.getValues().flatMap((info) => info.getTags()))];
    expect(getTags()).toEqual(["inner"]);
    list.setCurrentPictureCountRangeIndex(2);
    list.setSelectedIndex(list.getItemCount() - 1);
    list.getAction("applyLayout").execute();
    await expect.poll(() => driver.page.getPictureElements().length).toBe(2);
    driver.run("previousView", "previousView");
    expect(getTags()).toEqual(["cover"]);
  });

  it("saves, exports, deletes and imports a layout of the user's own", async () => {
    const { driver, list, importTexts } = await open();
    driver.run("addEmptyPicture", "saveLayout");
    await expect.poll(() => list.getCustomPackage() && list.getItemCount()).toBe(1);
    const file = await download(list.getAction("exportLayouts"));
    list.setSelectedIndex(0);
    list.element.querySelector<HTMLElement>(".qem-composer-layoutlist-deletebutton")!.click();
    pressDialogButton("qem.composer.deleteLayoutDialog.button.ok");
    await expect.poll(() => list.getItemCount()).toBe(0);

    for (const damaged of [
      "{",
      "null",
      '{"layouts":[{"type":"SONG"}]}',
      '{"layouts":[{"type":"CLIPART","uri":"x"}]}',
    ]) {
      await importTexts(file, damaged);
      expect([list.getItemCount(), driver.toasts.pop()]).toEqual([
        0,
        nuvel.message("qem.composer.importLayout.damaged.message"),
      ]);
    }
    await importTexts(file);
    expect(list.getValues().map((info) => info.toObject())).toEqual(JSON.parse(file).layouts);
  });

  it("imports a chain of layouts as one undo step", async () => {
    const { driver, importTexts } = await open();
    driver.run("clearPage", "addEmptyPicture", "addEmptyPicture");
    const file = await download(driver.editor.getAction("exportChainedLayout"));
    driver.run("clearPage").editor.applyPictures([createPicture("a")]);
    await driver.settle();
    const before = driver.getStored();
    await importTexts(file);
    expect(driver.page.getEmptyPictureElements()).toHaveLength(2);
    expect(driver.run("undo").getStored()).toBe(before);
  });
});

it("another layout keeps the customer's texts and stickers, and not those of the former one", async () => {
  const driver = await EditorDriver.open(ProductId.CARD);
  const { editor, page } = driver;
  const [info] = (await editor.getComposition()!.loadPackages()).getResources("PAGELAYOUT");
  const newYear = await qem.resources.resources.loadPageLayout(info.getUri());
  const christmas = newYear.clone();
  christmas.getElementsByType("text")[0].setText("Joyeux Noël");
  christmas.getLayers()[0].appendElement(createSticker([20, 20, 9, 9], "star"));
  const getContent = () => [
    ...page.getTextElements().map((element) => element.getText()),
    ...page.getElementsByType("clipart").map((element) => element.getClipartUri().split("/").pop()),
  ];
  editor.applyLayout(christmas);
  expect(getContent()).toEqual(["Joyeux Noël", "star"]);

  page.getTextElements()[0].setText("À Mamie");
  page.addElement(createText([50, 20, 60, 10], "2027"));
  page.addElement(createSticker([40, 40, 9, 9], "star"));
  page.addElement(createSticker([60, 40, 9, 9], "heart"));
  const before = driver.getStored();
  editor.applyLayout(newYear);
  expect(getContent()).toEqual(["À Mamie", "2027", "star", "heart"]);
  expect(driver.run("undo").getStored()).toBe(before);

  await editor.getComposition()!.applyFirstLayout();
  expect(getContent()).toEqual(["À Mamie", "2027", "star", "heart"]);
});

it("another layout tells how many photos it has no place for", async () => {
  const driver = await EditorDriver.open(ProductId.CARD);
  const { editor, page } = driver;
  const [info] = (await editor.getComposition()!.loadPackages()).getResources("PAGELAYOUT");
  const layout = await qem.resources.resources.loadPageLayout(info.getUri());
  const places = layout.getElementsByType("picture").length;
  page.clear();
  for (let index = 0; index < places; index++) page.addPicture(createPicture(`photo ${index}`));
  editor.applyLayout(layout);
  expect(driver.toasts).toEqual([]);
  for (const name of ["a", "b"]) page.addPicture(createPicture(name));
  editor.applyLayout(layout);
  expect(driver.toasts).toEqual([nuvel.message("qem.composer.picturesLeft", 2)]);
});
