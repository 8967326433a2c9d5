import "@/qem/testing/late";
import { expect, it } from "vitest";
import {
  type Box,
  createItem,
  createPicture,
  createSticker,
  createText,
  ProductId,
} from "../../testing/designs";
import { useShop } from "../../testing/shop";
import { createLayoutUri } from "../layouts/exchange/layout-uri";
import { EditorDriver, getBox, pressDialogButton, type Spot } from "../testing/editor-driver";
import { SwapPicturesCommand } from "./pictures";

useShop();

const LAYOUTS = "qem:/resources/SMP/layouts/";

const createPictures = (count: number, width: number, height: number) =>
  Array.from({ length: count }, (_, i) => createPicture(`${i}`, width, height));

const getFrames = ({ page }: EditorDriver) => page.getPictureElements().map(getBox);

const overlap = ([ax, ay, aw, ah]: Box, [bx, by, bw, bh]: Box) =>
  Math.abs(ax - bx) < (aw + bw) / 2 && Math.abs(ay - by) < (ah + bh) / 2;

/** In the text's dialog. */
function write(text: string): void {
  const field = document.querySelector("textarea")!;
  field.value = text;
  field.dispatchEvent(new Event("input"));
  pressDialogButton("nuvel.ui.button.ok");
}

it.each([
  ["a collage", ProductId.COLLAGE, 28, 4000, 3000],
  ["a collage for upright photos", ProductId.COLLAGE, 28, 3000, 4000],
  ["a collage with fewer photos than frames", ProductId.COLLAGE, 3, 4000, 3000],
  ["a card", ProductId.CARD, 2, 4000, 3000],
])("%s has a frame for each photo, in one step", async (_, id, count, width, height) => {
  const driver = await EditorDriver.open(id);
  const before = getFrames(driver);
  driver.editor.applyPictures(createPictures(count, width, height));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(count);
  const frames = getFrames(driver);
  expect(frames).toHaveLength(count);
  expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
  const [, , frameWidth, frameHeight] = frames[0]!;
  if (count === 28) expect(frameWidth > frameHeight).toBe(width > height);
  expect(driver.repeat("undo")).toBe(1);
  expect(getFrames(driver)).toEqual(before);
});

it("photos that come quickly one after another stay, each in a frame of its own", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(5, 4000, 3000));
  for (const name of ["late", "later", "latest"])
    driver.editor.applyPictures([createPicture(name)]);
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(8);
  const frames = getFrames(driver);
  expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
});

it("the page's words, background and effects stay as they are", async () => {
  const driver = await EditorDriver.open(ProductId.CARD);
  const getLook = () => [
    driver.page.getBackground(),
    ...driver.page.getTextElements().map((text) => [text.getText(), ...getBox(text)]),
    new Set(driver.page.getPictureElements().map((frame) => frame.getDecoEffectGroupId())),
  ];
  const before = getLook();
  driver.editor.applyPictures(createPictures(3, 4000, 3000));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(3);
  expect(getLook()).toEqual(before);
});

it.each([
  ["is rewritten", ["editText"]],
  ["is deleted", ["deleteElements"]],
  ["gets another beside it", ["addText"]],
])("photos that come after the greeting %s have frames, too", async (_, actions) => {
  const driver = await EditorDriver.open(ProductId.CARD);
  driver.editor.setSelectedElements(driver.page.getTextElements());
  driver.run(...actions);
  if (document.querySelector("textarea")) write("Joyeux Noël");
  driver.editor.moveElementsByPixels(0, 5);
  const texts = driver.page.getTextElements().map(getBox);
  driver.editor.applyPictures(createPictures(5, 4000, 3000));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(5);
  const frames = getFrames(driver);
  expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
  expect(driver.page.getTextElements().map(getBox)).toEqual(texts);
});

it("photos have frames also after more steps than can be undone", async () => {
  const driver = await EditorDriver.open(ProductId.CARD);
  driver.editor.applyPictures(createPictures(1, 4000, 3000));
  await driver.settle();
  driver.editor.setSelectedElements(driver.page.getTextElements());
  for (let step = 0; step < 101; step++) {
    driver.editor.moveElementsByPixels(0, step % 2 ? 1 : -1);
    driver.editor.finishPendingCommands();
  }
  driver.editor.clearSelectedElements().applyPictures([createPicture("a"), createPicture("b")]);
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(3);
  const frames = getFrames(driver);
  expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
});

it.each<[string, (driver: EditorDriver) => unknown]>([
  ["moves a photo", ({ editor }) => editor.moveElementsByPixels(0, 1)],
  ["gives a photo the whole page", (driver) => driver.run("toggleElementMaximization")],
  ["flips the page", (driver) => driver.run("flipLayoutHorizontal")],
  [
    "takes a layout of his own",
    ({ editor, page }) => editor.applyLayout(page.convertToLayout(createLayoutUri())),
  ],
])("photos stay as they are once the customer %s, and more lie on top", async (_, arrange) => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(5, 4000, 3000));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(5);
  driver.editor.setSelectedElements(driver.page.getPictureElements().slice(0, 1));
  await arrange(driver);
  const frames = getFrames(driver);
  driver.editor.clearSelectedElements().applyPictures(createPictures(2, 4000, 3000));
  await driver.settle();
  expect(getFrames(driver)).toHaveLength(7);
  expect(getFrames(driver).slice(0, 5)).toEqual(frames);
});

it("photos that were exchanged keep their order when more come", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(5, 4000, 3000));
  await driver.settle();
  const photos = driver.page.getPictureElements();
  driver.editor.doCommand(new SwapPicturesCommand(driver.editor, photos[0]!, photos[4]!));
  driver.editor.clearSelectedElements().applyPictures([createPicture("late")]);
  await driver.settle();
  const order = driver.page.getPictureElements().map((frame) => frame.getPicture()?.getId());
  expect(order).toEqual(["4", "1", "2", "3", "0", "late"]);
  const frames = getFrames(driver);
  expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
});

it("a layout that was chosen stays while it is being filled", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  await driver.editor.applyLayout(`${LAYOUTS}ocean-collage-6`);
  const frames = getFrames(driver);
  driver.editor.applyPictures(createPictures(3, 4000, 3000));
  await driver.settle();
  expect(driver.editor.getPictures()).toHaveLength(3);
  expect(getFrames(driver)).toEqual(frames);
});

it("names and stickers go along with their photos into new frames, but titles stay", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(8, 4000, 3000));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(8);
  const getTexts = () => driver.page.getTextElements().map(getBox);
  /** Under the middle letters, at the foot of the first line. */
  const getFoot = (text: qem.composition.TextElement): Spot => {
    const { x, y, width, height } = text.getBox();
    const { alignment, fontSize } = text.getFormatting();
    const half = (text.getText().length * fontSize) / 4;
    return [alignment === "START" ? x - width / 2 + half : x, y - height / 2 + fontSize - 1];
  };
  const getNamedPhotos = () =>
    driver.page.getTextElements().map((text) => {
      const frame = driver.page
        .getPictureElements()
        .find((each) => each.contains(...getFoot(text)));
      return frame?.getPicture()?.getId();
    });
  const findPhoto = (id: string) =>
    driver.page.getPictureElements().find((each) => each.getPicture()?.getId() === id)!;
  const writeOn = (id: string, words: string, alignment: "START" | "MIDDLE" = "MIDDLE") => {
    const photo = findPhoto(id);
    driver.editor.clearSelectedElements();
    driver.run("addText");
    write(words);
    const text = driver.page.getTextElements().at(-1)!;
    text.setHtmlAttribute("alignment", alignment);
    const [x, y] = getFoot(text);
    // Half over its lower edge, where names come to lie by the snap lines.
    const belowEdge = photo.getY() + photo.getHeight() / 2 + 6;
    text.setPosition(text.getX() + photo.getX() - x, text.getY() + belowEdge - y);
    text.placeByHand();
  };
  const addPhotos = async (count: number) => {
    const total = driver.editor.getPictures().length + count;
    const pictures = Array.from({ length: count }, (_, i) => createPicture(`${total}-${i}`));
    driver.editor.clearSelectedElements().applyPictures(pictures);
    await expect.poll(() => driver.editor.getPictures()).toHaveLength(total);
  };

  writeOn("3", "Joyeux Noël");
  const [single] = getTexts();
  const sticker = driver.page.addElement(createSticker([0, 0, 40, 40], "heart"));
  /** Over the upper edge of the last photo. */
  const getEdge = () => [findPhoto("7").getX(), findPhoto("7").getBounds().getTop() + 1] as const;
  sticker.setPosition(...getEdge());
  const { x, y, height } = findPhoto("7").getBox();
  const below = driver.page.addElement(createSticker([x, y + height / 2 + 11, 20, 20], "star"));
  const place = getBox(below);
  await addPhotos(1);
  expect([...getTexts(), getBox(below)]).toEqual([single, place]);
  expect(sticker.getX()).toBeCloseTo(getEdge()[0]);
  expect(sticker.getY()).toBeCloseTo(getEdge()[1], 0);
  // Now it lies by chance on another photo.
  writeOn("0", "Léa");
  await addPhotos(3);
  expect(getTexts()[0]).toEqual(single);

  driver.run("undo", "undo", "undo", "undo");
  writeOn("3", "Joyeux anniversaire !");
  writeOn("0", "Léa");
  const before = getTexts();
  await addPhotos(1);
  expect(getTexts()[0]).toEqual(before[0]);
  expect(getNamedPhotos()[1]).toBe("0");
  driver.run("undo");
  expect(getTexts()).toEqual(before);

  // Wider than the photo will be.
  writeOn("7", "Noël chez Mamie", "START");
  for (const count of [4, 4]) await addPhotos(count);
  expect(getNamedPhotos().slice(1)).toEqual(["0", "7"]);

  await driver.editor.applyLayout(`${LAYOUTS}ocean-collage-17`);
  const titles = driver.page.getUsedLayout()!.getElementsByType("text").map(getBox);
  expect(getTexts().slice(0, 1)).toEqual(titles);
  expect(getNamedPhotos().slice(1)).toEqual(["0", "7"]);
});

it("the first name is no title while it lies on its photo", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(8, 4000, 3000));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(8);
  for (const [i, name] of ["Léa", "Tom"].entries()) {
    driver.editor.clearSelectedElements();
    driver.run("addText");
    write(name);
    const text = driver.page.getTextElements().at(-1)!;
    text.setPosition(driver.page.getPictureElements()[i]!.getPosition());
    text.placeByHand();
    driver.editor.clearSelectedElements().applyPictures([createPicture(name)]);
    await expect.poll(() => driver.editor.getPictures()).toHaveLength(9 + i);
  }
  await driver.editor.applyLayout(`${LAYOUTS}ocean-collage-17`);
  const words = driver.page.getTextElements().map((text) => text.getText());
  expect(words).toEqual(["", "Léa", "Tom"]);
});

it("what lies on the only photo stays where it is in another layout", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(1, 4000, 3000));
  const marks = [
    createText([107, 60, 150, 40], "Joyeux Noël"),
    createText([107, 140, 150, 40], "Léa"),
    createSticker([25, 25, 40, 40], "heart"),
  ];
  for (const mark of marks) driver.page.addElement(mark);
  await driver.editor.applyLayout(`${LAYOUTS}epure-collage-12`);
  const others = driver.page.getElements().filter((each) => each.getType() !== "picture");
  expect(others.map(getBox)).toEqual(marks.map(getBox));
});

it("names on the only photo stay on it when another one comes", async () => {
  const driver = await EditorDriver.open(ProductId.CARD);
  driver.editor.applyPictures([createPicture("a")]);
  const [photo] = driver.page.getPictureElements();
  const { x, y } = photo!.getBox();
  for (const [dx, name] of [
    [-20, "Léa"],
    [20, "Tom"],
  ] as const)
    driver.page.addElement(createText([x + dx, y + 20, 30, 10], name));
  driver.editor.clearSelectedElements().applyPictures([createPicture("b")]);
  await driver.settle();
  const frames = driver.page.getPictureElements();
  const names = driver.page.getTextElements().filter((text) => text.isOwn());
  const photos = names.map((text) => {
    const { x, y, height } = text.getBox();
    return frames
      .find((frame) => frame.contains(x, y - height / 2))
      ?.getPicture()
      ?.getName();
  });
  expect(photos).toEqual(["a", "a"]);
});

it.each([
  ["book", ProductId.BOOK],
  ["calendar", ProductId.CALENDAR],
])("a full page of a %s has a frame for each further photo", async (_, id) => {
  const driver = await EditorDriver.open(id, 1);
  for (const name of ["a", "b", "c"]) {
    driver.editor.clearSelectedElements().applyPictures([createPicture(name)]);
    await driver.settle();
  }
  const frames = getFrames(driver);
  expect(frames).toHaveLength(3);
  expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
});

it.each([
  ["a book's page", ProductId.BOOK, 1, "abc"],
  ["a collage as it began", ProductId.COLLAGE, 0, "abcde"],
])("on %s photos take the places of deleted ones, and the others stay", async (_, id, i, names) => {
  const driver = await EditorDriver.open(id, i);
  const { editor, page } = driver;
  const add = async (name: string) => {
    editor.clearSelectedElements().applyPictures([createPicture(name)]);
    await driver.settle();
  };
  const getNames = () => page.getPictureElements().map((frame) => frame.getPicture()!.getName());
  for (const name of names) await add(name);
  driver.run("turnLeft");
  const [frames, former] = [getFrames(driver), getNames()];
  for (const name of ["a", "b"]) {
    editor.setSelectedElements([page.getPictureElements()[getNames().indexOf(name)]!]);
    driver.run("deleteElements");
    await add(name.toUpperCase());
  }
  expect(getFrames(driver)).toEqual(frames);
  expect(getNames()).toEqual(former.map((name) => ({ a: "A", b: "B" })[name] ?? name));
});

it("an emptied collage has a frame for each new photo, and no more", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(5, 4000, 3000));
  await driver.settle();
  driver.run("selectAll", "deleteElements").editor.applyPictures(createPictures(3, 4000, 3000));
  await driver.settle();
  expect(driver.page.getPictureElements().map((frame) => frame.isEmpty())).toEqual([
    false,
    false,
    false,
  ]);
});

it("three photos replace three deleted ones, one by one", async () => {
  const driver = await EditorDriver.open(ProductId.BOOK, 1);
  const { editor, page } = driver;
  await editor.applyLayout(`${LAYOUTS}ocean-book-18`);
  editor.applyPictures(["a", "b", "c", "d"].map((name) => createPicture(name)));
  await driver.settle();
  const former = getFrames(driver);
  editor.setSelectedElements(page.getPictureElements().slice(0, 3));
  driver.run("deleteElements");
  for (const name of ["e", "f", "g"]) {
    editor.clearSelectedElements().applyPictures([createPicture(name)]);
    await driver.settle();
  }
  expect(getFrames(driver)).toEqual(former);
});

it("a plain page stays so beside one with a theme, when its photo is replaced and another one comes", async () => {
  const driver = await EditorDriver.open(ProductId.BOOKLET, 1);
  const { editor, page } = driver;
  const former = getFrames(driver);
  const other = editor.getComposition()!.getPages().at(-1)!;
  other.applyLayout(await qem.resources.resources.loadPageLayout(`${LAYOUTS}ocean-booklet-1`));
  other.applyPictures([createPicture("a")]);
  editor.setSelectedElements(page.getPictureElements());
  driver.run("deleteElements").editor.applyPictures([createPicture("b", 3000, 4000)]);
  await driver.settle();
  expect(getFrames(driver)).toEqual(former);
  editor.clearSelectedElements().applyPictures([createPicture("c")]);
  await driver.settle();
  const placers = page.getPictureElements().map((frame) => frame.getPlacer());
  expect(placers).toEqual(Array(2).fill(expect.stringContaining("epure-booklet")));
});

it("who turns the page while its layout is loading isn't turned back", async () => {
  const driver = await EditorDriver.open(ProductId.CALENDAR, 1);
  const { editor } = driver;
  for (const name of ["a", "b"])
    editor.clearSelectedElements().applyPictures([createPicture(name)]);
  const february = editor.getComposition()!.getView(2);
  editor.setView(february);
  await driver.settle();
  expect(editor.getPictures()).toHaveLength(2);
  expect(editor.getView()).toBe(february);
});

it.each([
  ["calendar's cover", ProductId.CALENDAR, 0, "jardin-calendar-couverture"],
  ["calendar's month", ProductId.CALENDAR, 7, "jardin-calendar-mois-7"],
  ["book's cover", ProductId.BOOK, 0, "jardin-book-couverture"],
  ["card", ProductId.CARD, 0, "jardin-card-1"],
])(
  "a photo that is taken off a %s looks as before when it comes back",
  async (_, id, i, layout) => {
    const driver = await EditorDriver.open(id, i);
    await driver.editor.applyLayout(LAYOUTS + layout);
    // Of a gaudy theme, customers keep the frames alone.
    driver.page.setBackground(null);
    const place = async () => {
      driver.editor.clearSelectedElements().applyPictures([createPicture("a")]);
      await driver.settle();
      const frames = driver.page.getPictureElements();
      return frames.map((frame) => [getBox(frame), frame.getDecoEffectGroupId()]);
    };
    const former = await place();
    driver.run("deleteElements");
    expect(driver.page.getPictureElements()).toEqual([]);
    expect(await place()).toEqual(former);
  },
);

it.each([
  ["a theme has its frame", "jardin-card-1", "tirage"],
  ["no theme has none", null, undefined],
])(
  "on a card that is opened again, a photo in place of the only one with %s",
  async (_, layout, expected) => {
    const { item, composition } = await createItem(ProductId.CARD);
    const [page] = composition.getPages();
    if (layout) page!.applyLayout(await qem.resources.resources.loadPageLayout(LAYOUTS + layout));
    const stored = JSON.parse(JSON.stringify(composition.toObject()));
    item.setComposition(qem.composition.Composition.fromObject(stored));
    const driver = new EditorDriver(item.getComposition()!);
    driver.editor.setSelectedElements(driver.page.getPictureElements());
    driver.run("deleteElements").editor.applyPictures([createPicture("a")]);
    await driver.settle();
    const effects = driver.page.getPictureElements().map((frame) => frame.getDecoEffectGroupId());
    expect(effects.map((id) => id?.split("/").at(-1))).toEqual([expected]);
  },
);

it.each<[string, (driver: EditorDriver, theme: qem.resources.Package) => unknown]>([
  [
    "in the editor",
    ({ editor }, theme) =>
      editor.applyLayout(theme.getResources("PAGELAYOUT")[0] as qem.resources.PageLayoutInfo),
  ],
  ["before it", ({ editor }) => editor.getComposition()!.applyFirstLayout()],
])("a theme for a whole calendar that is chosen %s has places for all photos", async (_, apply) => {
  const driver = await EditorDriver.open(ProductId.CALENDAR);
  const composition = driver.editor.getComposition()!;
  for (const [i, count] of [1, 3, 1, 2].entries())
    composition.getPages()[i]!.applyPictures(createPictures(count, 3000, 4000));
  const packages = await composition.loadPackages();
  const theme = packages.getPackage("qem:/resources/SMP/packages/jardin-calendar")!;
  packages.selectPackage(theme);
  await apply(driver, theme);
  await driver.settle();
  const layouts = composition.getPages().map((page) => page.getUsedLayout()?.getUri());
  expect(layouts.slice(0, 5).map((uri) => uri?.split("jardin-calendar-")[1])).toEqual([
    "couverture-annee",
    "3-portrait",
    "mois-2",
    "2-portrait",
    "mois-4",
  ]);
});

it("another layout leaves birthdays on their days", async () => {
  const driver = await EditorDriver.open(ProductId.CALENDAR, 1);
  driver.editor.applyPictures(createPictures(1, 4000, 3000));
  driver.page.getPictureElements()[0]!.maximize();
  for (const name of ["Léa", "Tom"]) {
    driver.editor.clearSelectedElements();
    driver.run("addText");
    write(name);
    driver.editor.moveElementsByPixels(0, 1);
  }
  const days = driver.page.getTextElements().map(getBox);
  await driver.editor.applyLayout(`${LAYOUTS}ocean-calendar-2`);
  expect(driver.page.getTextElements().map(getBox)).toEqual(days);
});

it("another layout doesn't repeat a greeting that lies on a photo", async () => {
  const driver = await EditorDriver.open(ProductId.CARD);
  driver.editor.applyPictures(createPictures(1, 4000, 3000));
  driver.editor.setSelectedElements(driver.page.getTextElements());
  driver.run("editText");
  write("Merci à tous");
  driver.run("addText");
  write("Léa");
  for (const text of driver.page.getTextElements()) {
    text.setPosition(driver.page.getPictureElements()[0]!.getPosition());
    text.placeByHand();
  }
  await driver.editor.applyLayout(`${LAYOUTS}ocean-card-2`);
  const words = driver.page.getTextElements().map((text) => text.getText());
  expect(words.filter(Boolean)).toEqual(["Merci à tous", "Léa"]);
});

it("a text that fits is not cut off in another layout", async () => {
  const driver = await EditorDriver.open(ProductId.CARD);
  driver.editor.setSelectedElements(driver.page.getTextElements());
  driver.run("editText");
  write("Léa et Tom\n12 juin\nAnnecy\nÀ bientôt !");
  await driver.page.getTextElements()[0]!.shrinkToFit();
  await driver.editor.applyLayout(`${LAYOUTS}ocean-card-2`);
  const [text] = driver.page.getTextElements();
  await expect.poll(async () => (await text!.loadImage()).overflow).toBe(false);
});

it("a design that is opened again has frames for late photos, and shows the others as before", async () => {
  const { item, composition } = await createItem(ProductId.COLLAGE);
  const former = new EditorDriver(composition);
  former.editor.applyPictures(createPictures(5, 4000, 3000));
  await former.settle();
  await former.editor.applyLayout(`${LAYOUTS}ocean-collage-5`);
  former.editor.setSelectedElements(former.page.getPictureElements().slice(0, 1));
  former.run("turnLeft");
  const getTurned = ({ page }: EditorDriver) =>
    page
      .getPictureElements()
      .filter((frame) => frame.getContentRotation() !== 0)
      .map((frame) => frame.getPicture()?.getId());
  const turned = getTurned(former);

  const stored = JSON.parse(JSON.stringify(composition.toObject()));
  item.setComposition(qem.composition.Composition.fromObject(stored));
  const driver = new EditorDriver(item.getComposition()!);
  driver.editor.applyPictures([createPicture("late"), createPicture("later")]);
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(7);
  const frames = getFrames(driver);
  expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
  expect(getTurned(driver)).toEqual(turned);
  // This theme has a place for a title below its photos.
  expect(Math.max(...frames.map(([, y, , height]) => y + height / 2))).toBeLessThan(258);
});
