import type { Page } from "@playwright/test";
import { categories } from "../server/shop/catalogueRecord";
import { products } from "../server/shop/products";
import type { ContainerKind } from "../src/containers/records";
import type { CartItemRecord } from "../src/qem/records/cart";
import { type ProductRecord, ProductTag } from "../src/qem/records/catalogue";
import { BookWizard } from "./bookWizard";
import { openInContainer } from "./container";
import { type Customer, expect, test } from "./customer";
import { Designer } from "./designer";
import { OlderEditor } from "./olderEditor";
import { phone } from "./phone";
import {
  colourOf,
  countOf,
  isFolder,
  type PhotoFile,
  type PhotoFolder,
  paintPhotos,
} from "./photos";
import { PrintsScreen } from "./printsScreen";
import { SimpleBook } from "./simpleBook";

type Place = "desktop" | "phone" | "web edition" | `container ${ContainerKind}`;
type Chosen = PhotoFile[] | PhotoFolder;

/** The way through one kind of editor. */
type Way = (customer: Customer) => {
  /** Before the application starts. */
  prepare?(): Promise<void>;
  /** From the first screen after the product's page to the press that orders. */
  design(photos: Chosen, product: ProductRecord): Promise<void>;
  /** Waits for the editor that the cart has opened, and orders again. */
  reorder(photos: Chosen): Promise<void>;
};

interface Row {
  readonly id: number;
  /** None for what needs no design. */
  readonly way?: Way;
  /** How many and how large: what the product needs not to warn, and no more, which would be shrunk. */
  readonly photos?: readonly [count: number, width: number, height: number] | PhotoFolder;
  /** The side of the first photo, where a cover needs a larger one than the pages. */
  readonly cover?: number;
  /** Chosen in place of the defaults. */
  readonly options?: Readonly<Record<string, string>>;
  /** How many offers of something better are declined on the way into the cart. */
  readonly offers?: number;
  /** What the ordered design holds besides its photos. */
  readonly holds?: readonly string[];
  /** The desktop's browser unless named. */
  readonly places?: readonly Place[];
}

const TITLE = "Été en Bretagne";

const newer =
  (begin: "addPhotos" | "choosePhoto" | "beginCards"): Way =>
  (customer) => {
    const designer = new Designer(customer);
    const order = async () => {
      await designer.waitForEditor();
      await designer.order();
    };
    return { design: (photos) => designer[begin](photos).then(order), reorder: order };
  };

const newerBook =
  (begin: (book: SimpleBook, photos: Chosen) => Promise<void>): Way =>
  (customer) => {
    const book = new SimpleBook(customer);
    const order = () => book.waitForOverview().then(() => book.order());
    return {
      prepare: () => book.skipRecompression(),
      design: (photos) => begin(book, photos).then(order),
      reorder: order,
    };
  };

const photoOnEachPage = newerBook((book, photos) => book.pickPhotos(photos));

const laidOutBook = newerBook(async (book, photos) => {
  await book.passTutorial();
  await book.fillWizard(photos, TITLE);
});

/** Whatever comes first, the cart leads back to the older editor itself. Each of the pages shows all photos. */
const older =
  (
    begin: (editor: OlderEditor, photos: Chosen, customer: Customer) => Promise<void>,
    pages = 1,
  ): Way =>
  (customer) => {
    const editor = new OlderEditor(customer);
    return {
      design: (photos) => begin(editor, photos, customer),
      async reorder(photos) {
        await editor.waitForEditor();
        await editor.waitForPhotos(pages * countOf(photos));
        await editor.order();
      },
    };
  };

/** After these buttons of the theme wizard, if there is one. */
const composer = (pages: number, ...buttons: string[]) =>
  older(async (editor, photos, customer) => {
    for (const name of buttons) await customer.press(name);
    await editor.waitForEditor();
    await editor.addPhotos(photos, pages);
    await editor.order();
  }, pages);

const booklet = older(async (editor, photos) => {
  await editor.waitForEditor();
  await editor.addPhotos(photos, 12, true);
  await editor.order();
}, 12);

const grid = older(async (editor, photos) => {
  await editor.fillGrid(photos);
  await editor.leaveGrid("Ajouter au panier");
});

const bookWizard = (entry: "offered" | "forced") =>
  older(async (_, photos, customer) => {
    const wizard = new BookWizard(customer);
    if (entry === "offered") await wizard.start();
    await wizard.pickPhotos(photos);
    await wizard.goOnTo("à la couverture");
    await wizard.makeCover(TITLE, "IMG_1002");
    await wizard.goOnTo("au thème");
    await wizard.chooseTheme("Océan");
    await wizard.addToCart();
  });

/** Prints take their paper and their quantity on their own screen. */
const prints: Way = (customer) => {
  const screen = new PrintsScreen(customer);
  const order = async (photos: Chosen) => {
    await expect(screen.totals).toHaveText(new RegExp(`\\b${2 * countOf(photos)}\\sex`));
    await customer.press("Ajouter au panier");
  };
  return {
    async design(photos, { name }) {
      await screen.begin(photos, name, "Mat");
      await expect(screen.prints).toHaveCount(countOf(photos));
      await screen.selectAll();
      await screen.addCopies(1);
      await order(photos);
    },
    reorder: order,
  };
};

const matt = { paperType: "matt" };
const onDevice = { folder: "Appareil photo", length: 4 };

// biome-ignore format: a table
const rows: readonly Row[] = [
  { id: 1001, way: newer("choosePhoto"), photos: [1, 2160, 1560], options: { edgeType: "mirror" }, offers: 1, places: ["desktop", "phone"] },
  { id: 1002, way: newer("beginCards"), photos: [4, 1260, 1850], offers: 1, places: ["desktop", "phone"] },
  { id: 1003, way: photoOnEachPage, photos: [25, 2552, 2552], options: { paper: "layflat" }, places: ["phone"] },
  { id: 1004, way: newer("addPhotos"), photos: [1, 3000, 2068], options: { pieces: "500" }, places: ["desktop", "container ios"] },
  { id: 1005, way: newer("addPhotos"), photos: [1, 2420, 1120], options: { color: "green" }, places: ["desktop", "phone"] },
  { id: 1005, way: newer("addPhotos"), photos: [1, 2420, 1120], places: ["web edition"] },
  { id: 1006, way: composer(1), photos: [5, 1560, 1360], options: { paper: "fineart" }, places: ["desktop", "phone"] },
  { id: 1007, way: composer(1, "Fête"), photos: [13, 2300, 2300], holds: ["backgrounds/pois"] },
  { id: 1008, way: bookWizard("offered"), photos: [25, 2200, 1560], offers: 1, holds: [TITLE, "ocean-book"] },
  { id: 1009, way: bookWizard("forced"), photos: [25, 2200, 1560], offers: 1, holds: [TITLE, "ocean-book"], places: ["phone"] },
  { id: 1010, way: grid, photos: [2, 3600, 2700], options: { width: "300" } },
  { id: 1010, way: grid, photos: onDevice, places: ["container osx"] },
  { id: 1010, way: grid, photos: [2, 2400, 1800], places: ["web edition"] },
  { id: 1011, way: composer(1, "Fête"), photos: [1, 1260, 1780], places: ["desktop", "web edition"] },
  { id: 1012, way: composer(1), photos: [1, 3000, 2122] },
  { id: 1013, way: prints, photos: [2, 1824, 1224], options: matt, places: ["desktop", "phone", "web edition"] },
  { id: 1013, way: prints, photos: onDevice, options: matt, places: ["container phone", "container windows"] },
  { id: 1014, way: prints, photos: [1, 2136, 1524], options: matt },
  { id: 1015, way: prints, photos: [1, 2857, 4000], options: matt },
  { id: 1016, options: { amount: "50" } },
  { id: 1017, way: laidOutBook, photos: [25, 1480, 1480], cover: 2560, holds: [TITLE] },
  { id: 1018, way: composer(1), photos: [1, 3000, 2122], options: { finish: "wood" } },
  { id: 1030, way: prints, photos: [1, 1524, 1068], options: matt },
  { id: 1031, way: prints, photos: [1, 3660, 1224], options: matt },
  { id: 1032, way: prints, photos: [1, 1800, 2700], options: matt },
  { id: 1033, way: booklet, photos: [1, 1600, 1600] },
  { id: 1039, way: prints, photos: [1, 1824, 1368], options: matt },
];

const isPrint = ({ tags }: ProductRecord) => tags.includes(ProductTag.PHOTO_PRODUCT);

test("every product that is sold has a row", () => {
  const sold = products.filter(({ state }) => state !== "EXPIRED").map(({ id }) => id);
  expect(new Set(rows.map(({ id }) => id))).toEqual(new Set(sold));
});

for (const row of rows) {
  const product = products.find(({ id }) => id === row.id)!;
  for (const place of row.places ?? ["desktop"]) {
    test.describe(place, () => {
      if (/phone|ios/.test(place)) test.use(phone);

      test(`${product.name} is designed, opened again and ordered`, async ({ customer, page }) => {
        const shop = place === "web edition" ? retailerSite(customer) : ownShop(customer, place);
        const way = row.way?.(customer);
        await way?.prepare?.();
        await shop.open(product, row.options ?? {});
        const photos = await getPhotos(page, row);

        await way?.design(photos, product);
        for (let offer = 0; offer < (row.offers ?? 0); offer++) await customer.answer("Continuer");
        await shop.reachCart();
        const quantity = isPrint(product) ? 2 : await shop.addCopy();
        if (way) {
          await shop.edit();
          await way.reorder(photos);
          await shop.reachCart();
        }
        const { items } = await customer.loadOrder(await shop.order());

        const options = row.options ?? {};
        const item = { productId: product.id, quantity, options };
        expect(items).toMatchObject(Array(isPrint(product) ? countOf(photos) : 1).fill(item));
        for (const text of row.holds ?? []) expect(JSON.stringify(items)).toContain(text);
        await expectPhotos(page, items, photos);
      });
    });
  }
}

function ownShop(customer: Customer, place: Place) {
  const { page } = customer;
  return {
    async open(product: ProductRecord, options: Readonly<Record<string, string>>) {
      const [, container] = place.split("container ");
      if (container)
        await openInContainer(page, container as ContainerKind, { operationMode: "online" });
      else await customer.enter();
      const category = categories.find(({ productIds }) => productIds.includes(product.id))!;
      if (category.name === "posters") await customer.openTile("Décoration murale");
      await customer.openTile(category.title);
      if (isPrint(product)) return;
      await customer.openTile(product.name);
      for (const [id, value] of Object.entries(options))
        await chooseOption(customer, product, id, value);
      await customer.press("Continuer");
    },
    async reachCart() {
      await expect(customer.cartRows).toHaveCount(1);
      await customer.hold("upright");
    },
    addCopy: () => customer.addCopy().then(() => 2),
    edit: () => customer.editItem(),
    order: () => customer.order(),
  };
}

/** Its pages have neither options nor quantities; each visit of an editor starts the application anew. */
function retailerSite(customer: Customer): ReturnType<typeof ownShop> {
  const { page } = customer;
  const follow = (name: string) => page.getByRole("link", { name, exact: true }).first().click();
  return {
    async open(product) {
      // Only the buyer may read the order.
      await page.goto("/#/user/login");
      await customer.logIn();
      await page.addLocatorHandler(customer.button("Envoyer mes photos"), (button) =>
        button.click(),
      );
      await page.goto("/retailer/");
      const category = categories.find(({ productIds }) => productIds.includes(product.id))!;
      await follow(isPrint(product) ? category.title : product.name);
      await page.waitForFunction("window.vrxApp?.initialized");
    },
    reachCart: () => expect(page.getByRole("link", { name: "Modifier" }).first()).toBeVisible(),
    addCopy: async () => 1,
    edit: () => follow("Modifier"),
    async order() {
      await customer.press("Commander");
      await page.waitForURL(/state=success/);
      return new URL(page.url()).searchParams.get("order")!;
    },
  };
}

async function chooseOption(
  customer: Customer,
  product: ProductRecord,
  id: string,
  valueId: string,
): Promise<void> {
  const option = product.options.find((each) => each.id === id)!;
  const { name } = option.values.find((each) => each.id === valueId)!;
  const controls = customer.page.locator("cart-item-options");
  if (option.type === "COMBOBOX") {
    await controls.getByRole("combobox", { name: option.name }).selectOption(valueId);
  } else if (option.type === "RADIO") {
    await customer.tap(controls.locator("label", { hasText: name }));
  } else {
    await customer.press(new RegExp(`^${option.name},`));
    await customer.tap(customer.dialog.getByText(name));
    await customer.tap(customer.dialog.locator(".select"));
  }
}

async function getPhotos(page: Page, { photos, cover }: Row): Promise<Chosen> {
  if (!photos) return [];
  if ("folder" in photos) return photos;
  const [count, width, height] = photos;
  const files = await paintPhotos(page, count, { width, height });
  if (cover) [files[0]] = await paintPhotos(page, 1, { width: cover, height: cover });
  return files;
}

/** The order names each chosen photo and no other, and the server has that very photo under its name. */
async function expectPhotos(
  page: Page,
  items: readonly CartItemRecord[],
  photos: Chosen,
): Promise<void> {
  const urls = new Map<string, string>();
  JSON.stringify(items, (_, value) => {
    const name = value?.title ?? value?.name;
    if (/^IMG_/.test(name)) urls.set(name, value.url);
    return value;
  });
  const names = Array.from({ length: countOf(photos) }, (_, index) => `IMG_${1001 + index}.jpg`);
  expect([...urls.keys()].sort()).toEqual(names);

  const readCorner = (url: string) =>
    page.evaluate(async (url) => {
      const context = new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })!;
      context.drawImage(await createImageBitmap(await (await fetch(url)).blob()), 0, 0);
      return [...context.getImageData(0, 0, 1, 1).data];
    }, url);
  for (const [index, name] of names.entries()) {
    const stored = await readCorner(urls.get(name)!);
    if (isFolder(photos)) continue;
    const differences = colourOf(index).map((value, channel) => Math.abs(value - stored[channel]));
    expect(Math.max(...differences), `the colour of ${name}`).toBeLessThan(8);
  }
}
