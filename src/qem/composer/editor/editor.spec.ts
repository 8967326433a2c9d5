import "@/qem/testing/late";
import { describe, expect, it, onTestFinished } from "vitest";
import { show } from "@/nuvel/ui/testing/pointer";
import {
  composeViews,
  createFrame,
  createPage,
  createPicture,
  createText,
  ProductId,
} from "../../testing/designs";
import { colorAt } from "../../testing/drawing";
import { addFault, useShop } from "../../testing/shop";
import { EditorDriver, getBox, pressDialogButton } from "../testing/editor-driver";

useShop();

const { commands } = qem.composer;
const getResources = async (
  { editor }: EditorDriver,
  type: "BACKGROUND" | "CLIPART" | "PAGELAYOUT" | "DECOEFFECT",
) => (await editor.getComposition()!.loadPackages()).getResources(type);

function openPage(...elements: qem.composition.Element[]) {
  return new EditorDriver(composeViews([createPage(380, 280, ...elements)]));
}

function type(selector: string, value: string, event: string) {
  const field = document.querySelector<HTMLInputElement>(selector)!;
  field.value = value;
  field.dispatchEvent(new Event(event));
}

it("shows a background that failed to load as soon as the connection is back", async () => {
  const { editor, page } = openPage();
  const uri = "qem:/resources/SMP/backgrounds/carte-marine";
  await addFault({ path: "qem/vrx/resources/SMP/backgrounds", drop: "before" });
  page.setBackground(new qem.composition.PageBackground(uri));
  const { resources } = qem.resources;
  await expect.poll(() => resources.isBackgroundLoaded(uri)).toBe(true);
  expect(() => resources.getBackground(uri)).toThrow();
  window.dispatchEvent(new Event("online"));
  const canvas = editor.element.querySelector("canvas")!;
  const [x, y] = [canvas.width / 2, canvas.height / 2];
  await expect.poll(() => colorAt(canvas, x, y)).not.toBe("none");
});

it("takes back a command that fails half-way", () => {
  const frames = [createFrame([50, 50, 40, 30]), createFrame([150, 50, 40, 30])];
  const driver = openPage(...frames);
  const before = driver.getStored();
  const failing = new commands.ChangeElementsCommand(frames, (frame) => {
    frame.remove();
    if (frame === frames[1]) throw new Error("half-way");
  });
  expect(() => driver.editor.doCommand(failing)).toThrow("half-way");
  expect([driver.getStored(), driver.editor.canUndo(), driver.editor.isBusy()]).toEqual([
    before,
    false,
    false,
  ]);
});

describe("elements", () => {
  it("are pasted a step further each time", () => {
    const driver = openPage(createFrame([100, 100, 40, 30]))
      .tap([100, 100])
      .run("copy", "paste", "paste");
    expect(driver.page.getElements().map((element) => getBox(element)[0])).toEqual([
      100, 105.6, 111.2,
    ]);
  });

  it("take one dropped picture, while two are for the page", () => {
    const frame = createFrame([100, 100, 80, 60], createPicture("old"));
    const picture = createPicture("new");
    frame.mirror();
    const driver = openPage(frame)
      .dropPictures([picture], [100, 100])
      .dropPictures([createPicture("b"), createPicture("c")], [100, 100]);
    expect([frame.getPicture(), frame.isMirrored()]).toEqual([picture, false]);
    expect(driver.page.getElements()).toHaveLength(3);
  });

  it.each([
    ["a frame", 0],
    ["the page beside it", 0.5],
  ])("let none be lost that is dropped on %s while a layout is loading", async (_, distance) => {
    const driver = await EditorDriver.open(ProductId.COLLAGE);
    const frame = driver.page.getPictureElements()[0]!;
    const spot = [frame.getX() + distance * frame.getWidth() + 1, frame.getY()] as const;
    driver.editor.applyPictures(Array.from({ length: 28 }, (_, i) => createPicture(`${i}`)));
    expect(driver.editor.isBusy()).toBe(true);
    driver.dropPictures([createPicture("late")], spot);
    await expect.poll(() => driver.editor.getPictures()).toHaveLength(29);
  });

  it("take photos one after another, until one of them is tapped", () => {
    const frames = [50, 110, 170].map((x) => createFrame([x, 50, 40, 30]));
    const driver = openPage(...frames);
    const add = (name: string) => {
      driver.editor.applyPictures([createPicture(name)]);
      return frames.map((frame) => frame.getPicture()?.getName());
    };
    expect([add("a"), add("b")]).toEqual([
      ["a", undefined, undefined],
      ["a", "b", undefined],
    ]);
    driver.tap([110, 50]);
    expect([add("c"), add("d")]).toEqual([
      ["a", "c", undefined],
      ["a", "d", undefined],
    ]);

    for (const frame of frames) {
      frame.setError("UNRESOLVED_PICTURE");
      frame.setMirrored(true);
    }
    // One program leaves out that the photo isn't turned, the other has mirrored it.
    const edited = [
      createPicture("edited/d", 3000, 2000, { orientation: 2 }),
      createPicture("edited/a", 3000, 2000, { orientation: 0 }),
    ];
    driver.editor.applyPictures(edited);
    expect(
      frames.map((frame) => frame.getPicture()),
      "edited and chosen again",
    ).toEqual([edited[1], edited[0], null]);
    expect([frames[0]!.isMirrored(), frames[1]!.isMirrored()]).toEqual([true, false]);
  });

  it("of the next pages take the photos that follow when the page is full", async () => {
    const { editor } = await EditorDriver.open(ProductId.BOOK, 2);
    const add = (name: string) => {
      editor.applyPictures([createPicture(name)]);
      return [editor.getPictures().length, editor.getView()?.getIndex()];
    };
    expect([add("a"), add("b"), add("c")]).toEqual([
      [1, 2],
      [2, 2],
      [3, 3],
    ]);
  });

  it("of a calendar take one of several photos each, also across its months", async () => {
    const driver = await EditorDriver.open(ProductId.CALENDAR);
    const { editor } = driver;
    const count = () =>
      editor
        .getComposition()!
        .getPages()
        .map((page) => page.getPictureElements().filter((frame) => !frame.isEmpty()).length);
    const empty = count();
    const pictures = ["a", "b", "c"].map((name) => createPicture(name));
    editor.applyPictures(pictures);
    expect(count()).toEqual(empty.map((_, page) => (page < 3 ? 1 : 0)));
    editor.applyPictures(Array.from({ length: empty.length }, (_, i) => createPicture(String(i))));
    expect(count()).toEqual(empty.map(() => 1));
    expect(driver.toasts).toEqual([
      nuvel.message("qem.composer.picturesSpread", "Couverture – Février"),
      nuvel.message("qem.composer.picturesSpread", "Mars – Décembre"),
      nuvel.message("qem.composer.picturesLeft", 3),
    ]);
    driver.repeat("undo");
    expect(count()).toEqual(empty);
    editor.setView(editor.getComposition()!.getView(3));
    editor.applyPictures(Array.from({ length: 12 }, (_, i) => createPicture(String(i))));
    expect(count()).toEqual(empty.map((_, page) => (page === 0 ? 0 : 1)));
    expect(driver.toasts.at(-1)).toBe(
      nuvel.message("qem.composer.picturesSpread", "Janvier – Décembre"),
    );
    driver.run("undo");
    editor.setView(editor.getComposition()!.getView(0));
    await driver.dropPictures(pictures, [100, 240]).settle();
    expect(count()).toEqual(empty.map((_, page) => (page === 0 ? 3 : 0)));
  });

  it("come from a list once, however often its button is pressed, or the list says why not", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK, 2);
    const list = new qem.composer.ClipartList(show("<ul></ul>"));
    onTestFinished(() => list.destroy());
    list.setEditor(driver.editor);
    const [sticker] = (await getResources(driver, "CLIPART")) as qem.resources.ClipartInfo[];
    const count = () => driver.page.getElementsByType(qem.composition.ElementType.CLIPART).length;
    const press = (chosen: qem.resources.ClipartInfo) => {
      list.setValues([chosen]);
      list.setSelectedIndex(0);
      for (let i = 0; i < 3; i++) list.getAction("addClipart").execute();
    };
    press(sticker);
    await expect.poll(count).toBe(1);
    press(new qem.resources.ClipartInfo("qem:/resources/SMP/cliparts/missing"));
    await expect.poll(() => driver.toasts).toEqual([nuvel.message("qem.composer.loadingFailed")]);
    expect([count(), list.getAction("addClipart").isEnabled()]).toEqual([1, true]);
  });

  it("of a grid lose their picture first, and then their cell", async () => {
    const driver = await EditorDriver.open(ProductId.GRID);
    driver.editor.getCartItem()!.getCompositionMetaInfo()["forceGridPageLayout"] = true;
    driver
      .run("clearPage")
      .editor.applyPictures(["a", "b", "c"].map((name) => createPicture(name)));
    driver.editor.setSelectedElements(driver.page.getPictureElements().slice(0, 1));
    const count = () => [
      driver.page.getPictureElements().length,
      driver.editor.getPictures().length,
    ];
    expect([
      driver.run("deleteElements") && count(),
      driver.run("deleteElements") && count(),
    ]).toEqual([
      [3, 2],
      [2, 2],
    ]);
  });

  it.each([
    ["the only text", null, []],
    ["one of two names", null, [createText([160, 60, 40, 10], "Tom")]],
    ["never moved", "editor", []],
  ])("that were %s on a deleted photo are selected, to be deleted next", (_, placer, others) => {
    const photos = [60, 160].map((x) => createFrame([x, 60, 80, 60], createPicture(`${x}`)));
    const name = createText([60, 60, 40, 10], "Léa");
    name.setPlacer(placer);
    const driver = openPage(...photos, name, ...others);
    driver.editor.setSelectedElements(photos.slice(0, 1));
    driver.run("deleteElements");
    expect(driver.editor.getSelectedElements()).toEqual([name]);
    expect(driver.toasts).toEqual([nuvel.message("qem.composer.companionsLeft")]);
    driver.run("deleteElements");
    expect(driver.page.getElements()).toEqual([photos[1], ...others]);
    expect(driver.toasts).toHaveLength(1);
  });

  it("that were on a month's deleted photo are only told of, as they may be its birthdays", async () => {
    const driver = await EditorDriver.open(ProductId.CALENDAR, 1);
    const { editor, page } = driver;
    const birthday = page.addElement(createText([105, 240, 20, 6], "Tom"));
    editor.applyPictures([createPicture("a")]);
    const [photo] = page.getPictureElements();
    photo.maximize();
    editor.setSelectedElements([photo]);
    driver.run("deleteElements");
    expect(driver.toasts).toEqual([nuvel.message("qem.composer.companionsLeft")]);
    expect(editor.getSelectedElements()).toEqual([]);
    expect(page.getElements()).toEqual([birthday]);
  });

  it("stay in the clipboard when they are cut twice, also with a name on them", () => {
    const photo = createFrame([60, 60, 80, 60], createPicture("a"));
    const driver = openPage(photo, createText([60, 60, 40, 10], "Léa"));
    driver.editor.setSelectedElements([photo]);
    driver.run("cut", "cut", "paste");
    expect(driver.editor.getPictures()).toHaveLength(1);
  });

  it("are placed by typed coordinates of a corner", () => {
    const frame = createFrame([60, 40, 100, 50]);
    openPage(frame).tap([60, 40]).run("openCoordsDialog");
    document.querySelector<HTMLElement>(".anchors > .north-west")!.click();
    type(".qem-composer-coordsdialog .x input", "20", "change");
    type(".qem-composer-coordsdialog .width input", "wide", "change");
    expect(getBox(frame)).toEqual([70, 40, 100, 50]);
  });

  it("take what the picture editor applies as an undo step", () => {
    const frame = createFrame([100, 100, 80, 60], createPicture("a"));
    const driver = openPage(frame).tap([100, 100]);
    const pictureEditor = new qem.picedit.PictureEditor();
    driver.editor
      .getAction("editPicture")
      .onExecute()
      .add((picture) => pictureEditor.setup(picture as qem.picedit.EditablePicture));
    driver.run("editPicture");
    pictureEditor.getEditablePicture()?.setContentRotation(Math.PI);
    pictureEditor.apply();
    expect([frame.getContentRotation(), driver.repeat("undo"), frame.getContentRotation()]).toEqual(
      [Math.PI, 1, 0],
    );
  });
});

describe("a text", () => {
  it("is written in a dialog, whose undo is its own", () => {
    const text = createText([100, 100, 120, 40], "Old");
    const driver = openPage(text).doubleTap([100, 100]);
    type("textarea", "Été <b>", "input");
    document.querySelector<HTMLElement>(".font-style-bold")!.click();
    document.querySelector<HTMLElement>(".alignment-right")!.click();
    document
      .querySelector("textarea")!
      .dispatchEvent(new KeyboardEvent("keydown", { key: "z", ctrlKey: true }));
    pressDialogButton("nuvel.ui.button.ok");
    expect([text.getText(), text.getFormatting()]).toMatchObject([
      "Été <b>",
      { bold: true, alignment: "START" },
    ]);
    expect([driver.repeat("undo"), text.getText(), document.querySelector("textarea")]).toEqual([
      1,
      "Old",
      null,
    ]);
  });

  it("that ends in a line break isn't cut off for it", async () => {
    const text = createText([100, 100, 120, 30], "Old");
    text.setFont(new nuvel.Font("Roboto", nuvel.Font.PLAIN, 12));
    openPage(text).doubleTap([100, 100]);
    type("textarea", "Léa\nTom\n", "input");
    pressDialogButton("nuvel.ui.button.ok");
    expect([text.getText(), (await text.loadImage()).overflow]).toEqual(["Léa\nTom", false]);
  });

  it("that is new has room for all its lines, as far as the page reaches", async () => {
    const driver = openPage(createFrame([190, 60, 360, 100], createPicture("a")));
    const add = async (lines: number) => {
      driver.run("addText");
      type("textarea", Array(lines).fill("Vienne la nuit sonne l'heure").join("\n"), "input");
      pressDialogButton("nuvel.ui.button.ok");
      const text = driver.page.getTextElements().at(-1)!;
      const { overflow } = await text.loadImage();
      const [, y, , height] = getBox(text);
      return [overflow, y - height / 2 >= 0 && y + height / 2 <= 280];
    };
    expect([await add(6), await add(60)]).toEqual([
      [false, true],
      [true, true],
    ]);
    expect([driver.repeat("undo"), driver.page.getTextElements()]).toEqual([2, []]);
  });

  it("of a theme keeps its look, and a birthday takes that of the last one and a free place, and stays where it is dropped", async () => {
    const driver = await EditorDriver.open(ProductId.CALENDAR);
    const { editor, page: cover } = driver;
    const layouts = "qem:/resources/SMP/layouts/fete-calendar";
    await editor.applyLayout(`${layouts}-couverture`);
    const [title] = cover.getTextElements();
    const { fontFamily, fontSize, color } = title!.getFormatting();
    const write = (action: string, words: string, size?: number) => {
      driver.run(action);
      if (size) type(".font-size-selectbox input", String(size), "change");
      type("textarea", words, "input");
      pressDialogButton("nuvel.ui.button.ok");
    };
    const addBirthday = async (month: number, size?: number) => {
      editor.setView(editor.getComposition()!.getView(month));
      await editor.applyLayout(`${layouts}-mois-${month}`);
      write("addText", "Anniv. Léo", size);
      const [text] = driver.page.getTextElements().slice(-1);
      const [, y, , height] = getBox(text!);
      const [, photoY, , photoHeight] = getBox(driver.page.getPictureElements()[0]!);
      expect(y - height / 2).toBeGreaterThan(photoY + photoHeight / 2 - 1);
      return text!.getFormatting().fontSize;
    };
    const small = await addBirthday(3, 9);
    editor.setView(editor.getComposition()!.getView(0)).setSelectedElements([title!]);
    for (const words of ["Notre famile", "Notre famille"]) write("editText", words);
    expect(title!.getFormatting()).toMatchObject({ fontFamily, fontSize, color });
    expect(await addBirthday(7)).toBe(small);
    const birthday = editor.getSelectedElement()!;
    driver.drag([
      [birthday.getX(), birthday.getY()],
      [81, 250],
    ]);
    expect(getBox(birthday).slice(0, 2)).toEqual([81, 250]);
  });

  it("is as large as the last one, unless that is a title", async () => {
    const driver = await EditorDriver.open(ProductId.COLLAGE);
    const add = (words: string) => {
      driver.run("addText");
      type("textarea", words, "input");
      pressDialogButton("nuvel.ui.button.ok");
      return driver.page.getTextElements().at(-1)!;
    };
    const getSize = (text: qem.composition.TextElement) => text.getFormatting().fontSize;
    const usual = getSize(add("Été"));
    driver.run("decreaseTextSize");
    const title = add("Noël");
    expect(getSize(title)).toBeCloseTo(usual - 1);
    driver.run(...Array(9).fill("increaseTextSize"));
    await expect.poll(() => getSize(title)).toBeCloseTo(usual + 8);
    expect(getSize(add("Léa"))).toBeCloseTo(usual);
  });

  it("after a white one is white on photos and on its background, and never on bare paper", () => {
    const driver = openPage(createFrame([95, 120, 190, 240], createPicture("a")));
    const { page } = driver;
    const add = () => {
      driver.run("addText");
      type("textarea", "Été", "input");
      pressDialogButton("nuvel.ui.button.ok");
      return page.getTextElements().at(-1)!;
    };
    const getColor = (text: qem.composition.TextElement) => text.getFormatting().color.toHTML();
    const [black, white] = ["#000000", "#ffffff"];
    // Its words are on the photo, and most of its box is below.
    const caption = createText([95, 250, 120, 40], "Léa");
    caption.setColor(nuvel.Color.fromString(white));
    page.addElement(caption);
    driver.editor.storeTextProperties(caption.getFont(), caption.getColor());

    const beside = add();
    expect(getColor(beside)).toBe(black);
    page.setBackground(new qem.composition.PageBackground("qem:/resources/SMP/backgrounds/nuit"));
    expect(getColor(add())).toBe(black);
    beside.setHtmlAttribute("color", caption.getColor());
    expect(getColor(add())).toBe(white);
    page.setBackground(null);
    expect(getColor(add())).toBe(black);
    // There is no room beside it: a new text lies across its upper edge.
    page.getPictureElements()[0]!.setBox(new nuvel.graphics.Box2(190, 140, 330, 230));
    for (const text of page.getTextElements()) text.remove();
    expect(getColor(add())).toBe(white);
  });

  it("keeps what is written while a layout and a sticker are loading", async () => {
    const driver = openPage(createText([100, 100, 120, 40], "Old"));
    const { editor, page } = driver;
    const layout = createPage(380, 280, createFrame([300, 200, 40, 30])).convertToLayout("late");
    const applied = editor.applyLayout(new qem.resources.CustomPageLayoutInfo(layout));
    driver.doubleTap([100, 100]);
    await driver.settle();
    const uri = "qem:/resources/SMP/cliparts/coeur";
    editor.doCommand(new commands.AddClipartCommand(editor, uri, page));
    type("textarea", "New", "input");
    pressDialogButton("nuvel.ui.button.ok");
    await applied;
    expect(page.getElements().map((each) => each.getType())).toEqual([
      "picture",
      "text",
      "clipart",
    ]);
    expect(page.getTextElements()[0].getText()).toBe("New");
  });

  it("stays on the page only when words were given for it", () => {
    const driver = openPage(createText([100, 100, 120, 40], "Old"));
    const getTexts = () => driver.page.getTextElements().map((each) => each.getText());
    for (const answer of ["cancel", "ok"]) {
      driver.run("addText");
      pressDialogButton(`nuvel.ui.button.${answer}`);
      expect(getTexts()).toEqual(["Old"]);
    }
    const endings = [
      () => pressDialogButton("nuvel.ui.button.ok"),
      () => nuvel.ui.layers.end("escape"),
      () => nuvel.ui.layers.leave("quit"),
    ];
    for (const end of endings) {
      driver.run("addText");
      type("textarea", "New", "input");
      end();
    }
    expect(getTexts()).toEqual(["Old", "New", "New", "New"]);
    expect([driver.repeat("undo"), getTexts()]).toEqual([3, ["Old"]]);
  });

  it("whose warning was read leaves no dialog behind", () => {
    const owner = new nuvel.Object();
    const text = createText([100, 100, 120, 40], "Title");
    new qem.composer.WarningInfoDialog(text).closeWith(owner).open().close();
    expect(owner.onDestroyed().isEmpty()).toBe(true);
  });

  it("grows by a burst of clicks in two steps", async () => {
    const text = createText([100, 100, 120, 40], "Title");
    const size = text.getFormatting().fontSize;
    text.setHtmlAttribute("lineHeight", size * 2);
    const driver = openPage(text)
      .tap([100, 100])
      .run(...Array(5).fill("increaseTextSize"));
    expect(text.getFormatting().fontSize).toBeCloseTo(size + 1);
    await expect.poll(() => text.getFormatting().fontSize).toBeCloseTo(size + 5);
    expect(text.getFormatting().lineHeight).toBeCloseTo((size + 5) * 2);
    expect([driver.repeat("undo"), text.getFormatting().lineHeight]).toEqual([2, size * 2]);
  });

  it("stays in the middle of a spine when it grows, and after a larger one was deleted", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK);
    const { editor, page } = driver;
    const text = createText([page.getWidth() / 2, page.getHeight() / 2, 100, 8], "Été");
    text.setRotation(Math.PI / 2);
    text.setFont(new nuvel.Font("Roboto", 0, 4));
    text.setLineHeight("8mm");
    page.addElement(text);
    text.scaleText(1.5);
    expect(text.getFormatting()).toMatchObject({ fontSize: 6, lineHeight: 8 });

    editor.setSelectedElements([text]);
    driver.run("editText");
    type(".font-size-selectbox input", "20", "change");
    pressDialogButton("nuvel.ui.button.ok");
    expect(text.getFormatting()).toMatchObject({ fontSize: 7.056, lineHeight: 8 });

    text.scaleText(2);
    expect(text.getFormatting().lineHeight).toBeGreaterThan(8);
    text.clear();
    expect(text.getFormatting().lineHeight).toBe(8);
  });
});

describe("the pages of a book", () => {
  const findView = ({ editor }: EditorDriver) =>
    editor
      .getComposition()!
      .getPictureElements()
      .find((each) => !each.isEmpty())
      ?.getPage()
      ?.getViewPage()
      ?.getView()
      .getIndex();

  it("are inserted, sorted and deleted", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK, 2);
    const { editor } = driver;
    const first = editor.getComposition();
    editor.applyPictures([createPicture("a")]);
    await driver.run("useAsPageBackground", "insertView").settle();
    expect([findView(driver), editor.getView()?.getIndex()]).toEqual([3, 2]);

    const sorter = new qem.composer.ViewSorter(show("<ul></ul>"));
    sorter.setCompositionProvider(editor);
    sorter.changeItemPosition(sorter.getItem(5)!, sorter.getItem(3)!, true);
    sorter.movePagesInEditor();
    expect([findView(driver), sorter.getItem(0)?.isDraggable()]).toEqual([5, false]);
    sorter.destroy();

    await driver.run("deleteView").settle();
    expect(findView(driver)).toBe(4);
    driver.repeat("undo");
    expect(editor.getComposition()).toBe(first);
  });

  it("change in number, and undo gives the option back", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK);
    const { editor } = driver;
    const before = driver.getStored();
    const button = new qem.composer.PageCountButton();
    button.setEditor(editor);
    const largest = editor.getCartItem()!.getValidOptionValues("pagecount").at(-1)!.getId();
    (button.getMenu().getChildren().at(-1) as nuvel.ui.MenuItem).choose();
    await expect.poll(() => button.element.textContent).toBe(largest);
    await driver.settle();
    expect(editor.getComposition()?.getPageCount()).toBe(Number(largest) + 1);
    expect(driver.run("undo").getStored()).toBe(before);
  });

  it("come back with the former options, until something else has changed", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK);
    const { editor } = driver;
    const addPages = async (...counts: readonly string[]) => {
      for (const pagecount of counts) {
        editor.changeOptions({ pagecount });
        await driver.settle();
      }
    };
    const addPicture = (id: string, viewIndex: number) =>
      editor
        .setView(editor.getComposition()!.getView(viewIndex))
        .applyPictures([createPicture(id)]);
    await addPages("48");
    addPicture("a", 20);
    const before = driver.getStored();
    await addPages("24", "36", "48");
    expect(driver.getStored()).toBe(before);
    driver.toasts.length = 0;
    await addPages("24");
    expect(driver.toasts).toEqual([expect.stringContaining("filledPagesRemoved")]);
    addPicture("b", 1);
    await addPages("48");
    expect(editor.getComposition()!.getPictures()).toMatchObject([{ url: "b" }]);
  });

  it("stay as they are when a layout of a chain can't be loaded", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK);
    const [good] = await getResources(driver, "PAGELAYOUT");
    const size = driver.page.getSize();
    const chain = [
      new qem.resources.PageLayoutInfo(good.getUri(), [], size, 1, null, null, "qem:/lost"),
      new qem.resources.PageLayoutInfo("qem:/lost", [], size, 1),
    ];
    chain[0].linkTo(chain);
    const before = driver.getStored();
    await expect(
      new commands.ApplyChainedLayoutCommand(driver.editor, chain[1]).doCommand(),
    ).rejects.toThrow();
    expect(driver.getStored()).toBe(before);
  });

  it("count their problems, those of pages only on request", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK, 2);
    const viewer = new qem.composer.ProblemViewer();
    let count = 0;
    viewer.onProblemsChanged().add((shown) => {
      count = shown;
    });
    viewer.setEditor(driver.editor);
    driver.editor.applyPictures([createPicture("tiny", 60, 40)]);
    expect([count, viewer.isEnabled()]).toEqual([1, true]);
    viewer.showAllProblems();
    expect(count).toBe(driver.editor.getComposition()?.getPageCount());
    viewer.destroy();
  });

  it("leave photos unselected that are chosen again: all would come with the one that is dragged", async () => {
    const { editor } = await EditorDriver.open(ProductId.BOOK, 2);
    const list = new qem.media.PictureList();
    list.setPictureConsumer(editor);
    const photos = ["a", "b", "c"].map((name) => createPicture(name));
    list.applyPictures(photos);
    list.applyPictures(photos.slice(1));
    expect(list.getSelectedPictures()).toEqual([]);
    list.destroy();
  });

  it("all take the picture that is selected in a list as their background", async () => {
    const { editor } = await EditorDriver.open(ProductId.BOOK, 2);
    const list = new qem.media.PictureList();
    const entry = editor.getPictureActions().at(-1)!.getPictureListAction(list);
    list.setValues([createPicture("a"), createPicture("b")]);
    list.selectAll();
    expect(entry.isEnabled()).toBe(false);
    list.setSelectedIndex(1);
    entry.execute();
    expect(
      editor
        .getComposition()
        ?.getPages()
        .every((page) => page.getBackgroundPicture()),
    ).toBe(true);
    list.destroy();
  });

  it("are summed up by their problems", async () => {
    const driver = await EditorDriver.open(ProductId.BOOK, 2);
    const summary = new qem.composer.ProblemsSummary();
    summary.setEditor(driver.editor);
    const getKinds = () =>
      [...summary.element.querySelectorAll(".problem")].map(
        (line) => /problem-(\w+)/.exec(line.className)?.[1],
      );
    expect(getKinds()).toEqual(["allPagesEmpty"]);
    driver.run("clearPage").editor.applyPictures([createPicture("tiny", 60, 40)]);
    await driver.settle();
    expect(getKinds()).toEqual(["pictureQuality", "emptyPages"]);
    driver
      .run("nextView")
      .editor.focusProblem(
        driver.editor
          .getProblems()
          .find((each) => each instanceof qem.composition.validation.PictureProblem)!,
      );
    expect(driver.editor.getEditablePicture()?.getContentSize().getWidth()).toBe(60);
  });
});
