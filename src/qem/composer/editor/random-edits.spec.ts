import "@/qem/testing/late";
import fc from "fast-check";
import { beforeAll, expect, inject, it, vi } from "vitest";
import { clearStage } from "@/nuvel/ui/testing/pointer";
import { levelRecord, optionRecord, productRecord, variantRecord } from "../../testing/catalogue";
import { createPicture, ProductId } from "../../testing/designs";
import { useShop } from "../../testing/shop";
import { EditorDriver, getBox, pressDialogButton, type Spot } from "../testing/editor-driver";
import { countDifferences, getDrawing, getShares, nameOf } from "../testing/sight";

useShop();

const { Composition, PictureElement, TextElement } = qem.composition;
const { getPageLayouter } = qem.composition.layouter;
const { BackgroundInfo, ClipartInfo, DecoEffectInfo, PageLayoutInfo } = qem.resources;
const { AddClipartCommand, SetBackgroundCommand } = qem.composer.commands;

type Element = qem.composition.Element;
type Page = qem.composition.Page;
type Info = qem.resources.ResourceInfo;

beforeAll(() => nuvel.config.setValue("qem.composer.changeTextSize.delay", 0));

/** Each format has a definition of its own, as no older product of the sample shop has. */
const formats = ["collage", "placemat", "greeting-card"];
const poster = qem.portfolio.Product.fromObject(
  productRecord({
    tags: [qem.portfolio.ProductTag.COMPOSITION_PRODUCT],
    definitionId: formats[0],
    options: [optionRecord("format", formats)],
    dependentOption: levelRecord(
      "format",
      formats.map((id) => variantRecord(id, { productDefinitionId: id })),
    ),
  }),
);

const products = [...Object.keys(ProductId), "POSTER"] as (keyof typeof ProductId | "POSTER")[];

async function open(name: (typeof products)[number]): Promise<EditorDriver> {
  const { portfolio } = qem.portfolio;
  const product = name === "POSTER" ? poster : await portfolio.loadProduct(ProductId[name]);
  const item = new qem.cart.CompositionCartItem(0, product);
  if (name === "GRID") item.getCompositionMetaInfo()["forceGridPageLayout"] = true;
  return new EditorDriver(await item.createComposition());
}

/** Photos on a card. Other products have layouts for more. */
const LARGEST_LAYOUT = 12;

const sentences = [
  "Été",
  "Famille Durand",
  "Nous vous embrassons très fort. À bientôt, les Durand",
];

/** Works an editor by dice, whose numbers below 100 choose among what there is. */
class Customer {
  private dice: readonly number[] = [];
  private photoCount = 0;
  private textCount = 0;
  /** The states between which undo and redo lead, and the present one among them. */
  private readonly states: string[];
  private now = 0;
  /** What has led to each of these states. */
  private readonly causes = ["start"];
  private readonly loading = vi.spyOn(this.driver.editor, "afterLoading");
  private readonly shrinking = vi.spyOn(TextElement.prototype, "shrinkToFit");

  constructor(
    readonly driver: EditorDriver,
    private readonly resources: readonly Info[],
  ) {
    this.states = [driver.getStored()];
  }

  get editor() {
    return this.driver.editor;
  }

  get design() {
    return this.editor.getComposition()!;
  }

  async act(edit: string, dice: readonly number[]): Promise<void> {
    this.dice = dice;
    await edits[edit]!(this);
    await this.finishStep(edit);
  }

  /** Whether all that has been done so far is of a kind. Photos may be laid out anew until there is more to the design. */
  hasOnly(kind: RegExp): boolean {
    return this.causes.slice(1, this.now + 1).every((edit) => kind.test(edit));
  }

  /** One that has changed nothing is none. */
  async finishStep(edit: string): Promise<void> {
    await Promise.all(this.loading.mock.results.map(({ value }) => value));
    await this.driver.settle();
    await Promise.allSettled(this.shrinking.mock.results.map(({ value }) => value));
    this.editor.finishPendingCommands();
    const state = this.driver.getStored();
    if (state === this.states[this.now]) return;
    this.states.splice(++this.now);
    this.states.push(state);
    this.causes.splice(this.now);
    this.causes.push(edit);
  }

  /** Presses the button until something changes. Returns whether it did. */
  async travel(way: "undo" | "redo"): Promise<boolean> {
    const { driver, editor, states } = this;
    const before = driver.getStored();
    while (driver.getStored() === before) {
      if (!editor.getAction(way).isEnabled()) return false;
      await driver.run(way).settle();
    }
    this.now += way === "undo" ? -1 : 1;
    expect(JSON.parse(driver.getStored()), way).toEqual(JSON.parse(states[this.now] ?? "null"));
    return true;
  }

  async travelToEnds(): Promise<void> {
    while (await this.travel("undo"));
    expect(this.now, "undo reaches the start").toBe(0);
    while (await this.travel("redo"));
  }

  private roll(): number {
    const [first = 0, ...others] = this.dice;
    this.dice = others;
    return first / 100;
  }

  pick<T>(values: readonly T[]): T {
    return values[Math.floor(this.roll() * values.length)]!;
  }

  pickInfo<I extends Info>(Kind: new (...members: never[]) => I): I | undefined {
    return this.pick(this.resources.filter((info): info is I => info instanceof Kind));
  }

  pickSpot(): Spot {
    const { width, height } = this.editor.getView()!.getSize().toObject();
    return [this.roll() * width, this.roll() * height];
  }

  /** One colour each, so that none is taken for another. */
  takePhotos(count: number): nuvel.io.Picture[] {
    return Array.from({ length: count }, () => {
      const index = ++this.photoCount;
      const canvas = Object.assign(document.createElement("canvas"), { width: 6, height: 4 });
      const context = canvas.getContext("2d")!;
      context.fillStyle = `hsl(${index * 137} 80% ${35 + (index % 5) * 8}%)`;
      context.fillRect(0, 0, 6, 4);
      const [width, height] = index % 3 === 0 ? [2000, 3000] : [3000, 2000];
      return createPicture(`${canvas.toDataURL()}#${index}`, width, height);
    });
  }

  /** Returns whether there is any. */
  select(test: (element: Element) => boolean): boolean {
    const elements = this.driver.page.getElements();
    const element = this.pick(elements.filter((each) => each.isSelectable() && test(each)));
    this.editor.setSelectedElements(element ? [element] : []);
    return element !== undefined;
  }

  changeOption(): void {
    const item = this.editor.getCartItem()!;
    const id = this.pick(Object.keys(item.getOptions()));
    if (!id) return;
    const value = this.pick(item.getValidOptionValues(id)).getId();
    this.editor.changeOptions({ ...item.getOptions(), [id]: value });
  }

  /** In the dialog, if it has opened. */
  write(): void {
    const field = document.querySelector("textarea");
    if (!field) return;
    field.value = `${this.pick(sentences)} ${++this.textCount}`;
    field.dispatchEvent(new Event("input"));
    pressDialogButton("nuvel.ui.button.ok");
  }
}

const isAny = () => true;
const isText = (element: Element) => element instanceof TextElement;
const isPhoto = (element: Element) => element instanceof PictureElement && !element.isEmpty();
const isFilled = (page: Page) => page.getElements().some(isPhoto);

type Edits = Readonly<Record<string, (customer: Customer) => unknown>>;

const change =
  (test: (element: Element) => boolean, ...actions: readonly string[]) =>
  (customer: Customer) => {
    customer.select(test);
    customer.driver.run(customer.pick(actions));
  };

/** What customers do to the elements themselves may cover others, or remove them. */
const byHand: Edits = {
  drag: (customer) => customer.driver.drag([customer.pickSpot(), customer.pickSpot()]),
  nudge(customer) {
    customer.select(isAny);
    customer.editor.moveElementsByPixels(10, 1);
  },
  dropPhoto: (customer) =>
    customer.driver.dropPictures(customer.takePhotos(1), customer.pickSpot()),
  replacePhoto(customer) {
    customer.select(isPhoto);
    customer.editor.applyPictures(customer.takePhotos(1));
  },
  chooseFrame(customer) {
    const info = customer.pickInfo(DecoEffectInfo);
    customer.driver.drop({ "qem.decoEffectGroupInfo": info }, customer.pickSpot());
  },
  addMorePhotos(customer) {
    customer.editor.clearSelectedElements();
    customer.editor.applyPictures(customer.takePhotos(2));
  },
  undo: (customer) => customer.travel("undo"),
  redo: (customer) => customer.travel("redo"),
  copy(customer) {
    customer.select(isAny);
    customer.driver.run("copy", "paste");
  },
  rewrite(customer) {
    customer.select(isText);
    customer.driver.run("editText");
    customer.write();
  },
  resizeText: change(isText, "increaseTextSize", "decreaseTextSize"),
  changeElement: change(
    isAny,
    ..."deleteElements cut bringElementsToFront sendElementsToBack".split(" "),
    ..."toggleElementMaximization removeDecoEffects".split(" "),
  ),
  changePhoto: change(
    isPhoto,
    ..."turnLeft mirror cropZoomIn cropZoomOut toggleImageEnhancement".split(" "),
    ..."useAsPageBackground useAsViewBackground useAsProductBackground".split(" "),
  ),
  changePages: change(
    isAny,
    ..."clearPage deleteView clearBackground unsetBackground applyBackgroundToAllPages".split(" "),
    ..."flipLayoutHorizontal flipLayoutVertical addEmptyPicture".split(" "),
  ),
};

/** What the editor arranges by itself leaves in view what was in view. */
const byEditor: Edits = {
  turnPages(customer) {
    const { design, editor } = customer;
    editor.setView(customer.pick(design.getViews()));
    editor.setSelectedPage(customer.pick(editor.getView()!.getViewPages()));
  },
  addPhotos(customer) {
    const { design, driver, editor } = customer;
    const pages = design.getPageCount() === 1 ? [] : design.getPages();
    const counts =
      pages.length === 0 || driver.page.hasEmptyPictureElements() ? [1, 3, 12] : [3, 12];
    const count = customer.pick(counts);
    const present = editor.getPictures().length;
    const hasRoom =
      !isFilled(driver.page) ||
      pages.some((page) => page.hasEmptyPictureElements()) ||
      (customer.hasOnly(/^add.*Photos$|Options?$/) && present + count <= LARGEST_LAYOUT);
    // Where there is none, they come on top of what is there.
    if (!hasRoom && !getPageLayouter(driver.page)) return;
    editor.clearSelectedElements();
    editor.applyPictures(customer.takePhotos(count));
  },
  addText(customer) {
    const { page } = customer.driver;
    // A grid has one title.
    if (getPageLayouter(page) && page.getTextElements().length > 0) return;
    customer.driver.run("addText");
    customer.write();
  },
  addSticker(customer) {
    const { driver, editor } = customer;
    if (getPageLayouter(driver.page)) return;
    const uri = customer.pickInfo(ClipartInfo)!.getUri();
    editor.doCommand(new AddClipartCommand(editor, uri, driver.page));
  },
  chooseBackground(customer) {
    const { driver, editor } = customer;
    const uri = customer.pickInfo(BackgroundInfo)!.getUri();
    if (driver.page.getBackgroundPicture()) return;
    editor.doCommand(new SetBackgroundCommand(editor, driver.page, uri));
  },
  async chooseLayout(customer) {
    const { driver, editor } = customer;
    const info = customer.pickInfo(PageLayoutInfo);
    if (!info || !driver.page.isApplyLayoutAllowed()) return;
    // Such as a greeting, which each layout brings in its own place.
    const getOwnWords = () =>
      driver.page.getTextElements().filter((text) => !text.isOwn() && !text.isEmpty()).length;
    const before = getOwnWords();
    editor.applyLayout(info);
    await customer.finishStep("chooseLayout");
    const offered = driver.page.getUsedLayout()?.getElementsByType("text") ?? [];
    const expected = Math.min(before, offered.filter((text) => !text.isEmpty()).length);
    expect(getOwnWords(), "what the page says by itself").toBeGreaterThanOrEqual(expected);
  },
  insertPages: (customer) => customer.driver.run("insertView"),
  changeOption: (customer) => customer.changeOption(),
  /** One after another, to look at them. */
  async tryOptions(customer) {
    const { driver, editor } = customer;
    const item = editor.getCartItem()!;
    const [before, options] = [driver.getStored(), item.getOptions()];
    const id = customer.pick(Object.keys(options));
    for (const value of id ? item.getValidOptionValues(id).slice(0, 3) : []) {
      editor.changeOptions({ ...options, [id]: value.getId() });
      await customer.finishStep("tryOptions");
      await checkPages(customer);
    }
    editor.changeOptions(options);
    await driver.settle();
    expect(JSON.parse(driver.getStored()), "the former option").toEqual(JSON.parse(before));
  },
};

const edits: Edits = { ...byHand, ...byEditor };

/** What is added to a page leaves the others' places alone. */
const isAdding = (edit: string, customer: Customer) =>
  !getPageLayouter(customer.driver.page) &&
  (/^add(Text|Sticker)|Background$/.test(edit) ||
    (/^add.*Photos$/.test(edit) && !customer.hasOnly(/Photos?$|Options?$/)));

const getPlaces = (elements: readonly Element[]) =>
  elements.map((element) => [...getBox(element), element.getRotation()].join(" "));

/** With these, customers take things away. A background may be left on another page, behind what is there. */
const removing = ["dropPhoto", "replacePhoto", "rewrite", "changeElement", "changePhoto"];
/** With these, anything may go. */
const clearing = ["undo", "redo", "changePages"];

const countCopies = ({ design }: Customer, name: string) =>
  design.getPages().flatMap((page) => page.getElements().filter((each) => nameOf(each) === name))
    .length;

/** Whether it has gone behind what the customer has in hand, or is that itself. */
function isCoveredByHand({ design, editor }: Customer, name: string): boolean {
  const inHand = editor.getSelectedElements();
  const elements = design.getPages().flatMap((page) => page.getElements());
  return elements.some((element) => {
    if (nameOf(element) !== name) return false;
    const stack = element.getPage()!.getElements();
    const inFront = stack.slice(stack.indexOf(element));
    return inFront.some(
      (other) =>
        inHand.includes(other) &&
        (other === element || other.getBounds().collidesWith(element.getBounds())),
    );
  });
}

/** The ways in which the editor says that something has no place any more. */
const isToldOfLoss = ({ toasts }: EditorDriver) =>
  toasts.some((text) => /picturesLeft|filledPagesRemoved/.test(text));

const cuts = new Map<string, Promise<boolean>>();

/** Whether the text lacks its end when it is drawn by itself. */
async function isCut(text: qem.composition.TextElement): Promise<boolean> {
  const ask = async () => {
    const copy = text.clone();
    await copy.loadImage();
    return copy.getTextImage().isOverflow();
  };
  const key = text.getRenderState();
  if (!cuts.has(key)) cuts.set(key, ask());
  return cuts.get(key)!;
}

async function checkPages({ design, editor }: Customer): Promise<void> {
  const item = editor.getCartItem()!;
  const definition = await item.loadProductDefinition();
  const fresh = definition.createComposition("", item.getOptions());
  expect(design.isCompatibleTo(fresh), "the pages agree with the options").toBe(true);
}

async function check(customer: Customer): Promise<void> {
  const { editor } = customer;
  await checkPages(customer);
  for (const page of editor.getView()!.getPages()) {
    await getDrawing(page);
    for (const text of page.getTextElements().filter((each) => !each.isEmpty())) {
      const isMarked = text.getValidator().hasProblem("overflow");
      expect(isMarked, `the warning of “${text.getText()}”`).toBe(await isCut(text));
    }
    for (const frame of page.getPictureElements().filter((each) => !each.isEmpty())) {
      const [crop, size] = [frame.getEffectiveCropping().toObject(), frame.getContentSize()];
      const [right, bottom] = [crop.x + crop.width, crop.y + crop.height];
      const rest = Math.min(crop.x, crop.y, size.getWidth() - right, size.getHeight() - bottom);
      expect(rest, "the crop lies in its photo").toBeGreaterThan(-1);
    }
  }
}

/** Saved and opened again, it looks the same. */
async function checkStored({ design, editor }: Customer): Promise<void> {
  const record = JSON.parse(JSON.stringify(design.toObject()));
  const reopened = Composition.fromObject(record);
  expect(JSON.parse(JSON.stringify(reopened.toObject()))).toEqual(record);
  for (const page of editor.getView()!.getPages()) {
    const drawings = await Promise.all([page, reopened.getPageById(page.getId())].map(getDrawing));
    expect(countDifferences(drawings[0]!, drawings[1]!), "drawn otherwise").toBe(0);
  }
}

const step = fc.record({
  edit: fc.oneof(
    fc.constantFrom(...Object.keys(byEditor)),
    fc.constantFrom(...Object.keys(byHand)),
  ),
  dice: fc.array(fc.noBias(fc.nat(99)), { minLength: 4, maxLength: 4 }),
});

const history = fc.record({
  product: fc.constantFrom(...products),
  photos: fc.array(fc.nat(99), { minLength: 1, maxLength: 3 }),
  steps: fc.array(step, { maxLength: 8 }),
});

it("random edits lose nothing, and can all be taken back", async () => {
  const play = fc.asyncProperty(history, async ({ product, photos, steps }) => {
    const driver = await open(product);
    const packages = await driver.editor.getComposition()!.loadPackages();
    const customer = new Customer(driver, packages.getResources());
    // So that there is something to lose.
    const beginning = [
      ...photos.map((count) => ({ edit: "addPhotos", dice: [count] })),
      ...["addText", "addSticker", "tryOptions"].map((edit) => ({ edit, dice: [0] })),
    ];
    for (const { edit, dice } of [...beginning, ...steps]) {
      driver.toasts.length = 0;
      const before = clearing.includes(edit) ? new Map() : await getShares(customer.design);
      const others = isAdding(edit, customer) ? driver.page.getElements() : [];
      const places = getPlaces(others);
      const copies = new Map([...before.keys()].map((name) => [name, countCopies(customer, name)]));
      await customer.act(edit, dice);
      // Photos take along what lies on them when they get new frames.
      if (others.every((each) => each.getPage()))
        expect(getPlaces(others), `places after ${edit}`).toEqual(places);
      const after = before.size > 0 ? await getShares(customer.design) : before;
      const lost = [...before].filter(([name, share]) => {
        if (share <= 0.5 || (after.get(name) ?? 0) > share / 3) return false;
        if (removing.includes(edit) && countCopies(customer, name) < copies.get(name)!)
          return false;
        if (!after.has(name)) return !isToldOfLoss(driver);
        return edit in byEditor || !isCoveredByHand(customer, name);
      });
      expect(lost, `no longer seen after ${edit}`).toEqual([]);
      await check(customer);
    }
    await checkStored(customer);
    await customer.travelToEnds();
    driver.editor.destroy();
    clearStage();
  });
  await fc.assert(play, inject("histories"));
});
