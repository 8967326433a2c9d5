import { afterEach, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { Dimension } from "@/nuvel/core/geometry";
import type { Picture } from "@/nuvel/io/files";
import { pictureImageLoader } from "@/nuvel/io/picture-image-loader";
import { createJpeg } from "@/nuvel/io/testing/jpeg";
import type { UploaderPicture } from "@/nuvel/io/uploader-files";
import { checkoutService } from "../../checkout";
import { post } from "../../core/ajax";
import { paths } from "../../core/paths";
import { NetworkError } from "../../core/server-errors";
import { session } from "../../core/session";
import { fileSystem, Picture as ServerPicture, Upload } from "../../io";
import { HybridPicture, type UploadablePicture } from "../../io/hybrid";
import { imageCache } from "../../io/image-cache";
import { portfolio } from "../../portfolio/portfolio";
import type { StepwiseEvent } from "../../progress/stepwise-progress";
import { ProductTag } from "../../records/catalogue";
import "../../runtime/browser-runtime";
import { createDesign, createItem, createText, ProductId } from "../../testing/designs";
import { addFault, clearFaults, useShop } from "../../testing/shop";
import { userService } from "../../user/user-service";
import { Cart, CartItem, CompositionCartItem, cartService, PhotoCartItem } from "..";
import { ReservePictures } from "./reserve-pictures";

useShop();

let cart: Cart;

/** Landscape except the second, with `length` pixels along the longer side. */
const createPhotos = (length: number) =>
  Promise.all(
    ["a.jpg", "b.jpg", "c.jpg", "d.jpg", "e.jpg"].map(async (name, photo) => {
      const field = length / 6;
      const [columns, rows] = photo === 1 ? [4, 6] : [6, 4];
      const jpeg = await createJpeg(columns * field, rows * field, (context) => {
        for (let i = 0; i < 24; i++) {
          context.fillStyle = `hsl(${i * 15 + photo * 50} 80% 50%)`;
          const [x, y] = [i % columns, Math.floor(i / columns)];
          context.fillRect(x * field, y * field, field * 0.9, field * 0.9);
        }
      });
      return new File([jpeg], name, { type: "image/jpeg" });
    }),
  );

/** Three prints, and a design with the last three photos. */
async function createCart(photoLength: number): Promise<Cart> {
  const photos = await fileSystem.createPictures(await createPhotos(photoLength));
  const created = new Cart();
  const [print] = portfolio.getProductsByTag(ProductTag.PRINT);
  for (const photo of photos.slice(0, 3)) created.addItem(new PhotoCartItem(0, print!, 2, photo));
  const older = portfolio
    .getProductsByTag(ProductTag.COMPOSITION_PRODUCT)
    .find((product) => !product.hasTag(ProductTag.TENZO_PRODUCT));
  const design = createDesign(photos.slice(2), new Dimension(40, 40));
  created.addItem(new CompositionCartItem(0, older!, 1, null, design));
  const [shipping] = await cartService.loadShippings(created.getPriceCart());
  const [payment] = await cartService.loadPayments(created.getPriceCart());
  created.setShipping(shipping!);
  created.setPayment(payment!);
  return created;
}

const getServerItems = async () =>
  (await cartService.loadCart())
    .getItems()
    .map((item) => [
      item.getProduct().getId(),
      item.getQuantity(),
      item.getPictures().map((picture) => picture.getName()),
    ]);

beforeAll(async () => {
  await new Promise<void>((resolve, reject) => fileSystem.init(resolve, reject));
  await new Promise((resolve, reject) =>
    userService.login("marie.durand@example.org", "photos-de-marie", resolve, reject),
  );
  await portfolio.load();
});

beforeEach(async () => {
  cart = await createCart(300);
});

afterEach(async () => {
  await clearFaults();
  vi.restoreAllMocks();
});

/** The sample server keeps everything. */
const loseOnServer = (id: string) =>
  addFault({ path: "qem/pictures/validate", status: 200, body: { [id]: "PICTURE_NOT_FOUND" } });

const expectedItems = () => [
  ...["a.jpg", "b.jpg", "c.jpg"].map((name) => [
    cart.getItems()[0]!.getProduct().getId(),
    2,
    [name],
  ]),
  [cart.getItems()[3]!.getProduct().getId(), 1, ["c.jpg", "d.jpg", "e.jpg"]],
];

it("is read from the server without what the shop has withdrawn since", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const [giftCard, withdrawn] = [1016, 4711];
  const items = [withdrawn, giftCard].map((id) => ({
    id,
    productId: id,
    quantity: 1,
    options: {},
  }));
  for (const body of [{ items }, items]) await addFault({ path: "qem/cart", status: 200, body });
  const loaded = [
    (await cartService.loadCart()).getItems(),
    await new Promise<readonly CartItem[]>((resolve, reject) =>
      cartService.loadProductTagCartItems("category.gifts", resolve, reject),
    ),
  ];
  expect(loaded.flat().map((item) => item.getId())).toEqual([giftCard, giftCard]);
});

it("finds its items in the server's cart in any order, and each once though an answer was lost", async () => {
  const giftCard = new CartItem(0, await portfolio.loadProduct(1016));
  await cartService.clearCart();
  await addFault({ path: "qem/cart/item", drop: "after" });
  await expect(cartService.addCartItem(giftCard)).rejects.toBeInstanceOf(NetworkError);
  giftCard.setQuantity(3);
  await cartService.addCartItem(giftCard);
  giftCard.setQuantity(1);
  await cartService.addCartItem(giftCard);
  expect((await getServerItems()).map(([, quantity]) => quantity)).toEqual([3, 1]);

  const listed = (...ids: number[]) =>
    addFault({ path: "qem/cart", status: 200, body: { items: ids.map((id) => ({ id })) } });
  const [first, second] = cartService.getUploadedItemIds();
  await listed(second!, first!);
  expect(await cartService.hasOnlyUploadedItems()).toBe(true);
  await listed(first!, first! + 100);
  expect(await cartService.hasOnlyUploadedItems()).toBe(false);
});

describe("an order with five photos", () => {
  it("goes up with each photo as small as its products allow", async () => {
    cart = await createCart(2400);
    // Photos this small can be up before their previews are drawn.
    const drawPreview = (photo: Picture) =>
      pictureImageLoader.loadImage(photo, 256, imageCache).getPromise();
    await Promise.all(cart.getLocalPictures().map(drawPreview));
    cart.setCouponCode("BIENVENUE10");
    // The server prices this print apart from the others of its row.
    cart.getItems()[1]!.setOptionValue("autoAdjustment", "extend");
    const priceCart = cart.getPriceCart();
    expect(priceCart.getItems()).toHaveLength(3);
    expect(await cartService.validateCartItems(priceCart)).toEqual([]);
    const price = await cartService.loadCartPrice(priceCart);
    expect(price.price).toBe(priceCart.getPrice());
    expect(price.getItemPrice(1)?.getPrice()).toBe(cart.getGroupedItems()[0]!.getPrice());
    const upload = cart.upload();
    const shares: number[] = [];
    const steps: unknown[] = [];
    const actions = new Set<string>();
    const photosLeft = new Set<number | null | undefined>();
    const previews: HTMLImageElement[] = [];
    upload.onProgress().add(({ progress }) => shares.push(progress));
    upload.onStep().add(({ stepIndex, stepCount, step }) => {
      steps.push([stepIndex, stepCount, step?.id]);
    });
    upload.onStepAction().add(({ step }) => {
      actions.add(`${step?.id} ${step?.action}`);
      photosLeft.add(step?.itemsLeft);
    });
    upload.onStepPicture().add(({ step }) => {
      if (step?.picture?.src) previews.push(step.picture);
    });
    await upload;

    expect(steps).toEqual([
      [0, 2, "uploadPictures"],
      [1, 2, "uploadCartItems"],
    ]);
    expect([...actions]).toEqual([
      "uploadPictures process",
      "uploadPictures upload",
      "uploadCartItems process",
      "uploadCartItems upload",
    ]);
    expect([...photosLeft]).toEqual([5, 4, 3, 2, 1, 0, null]);
    expect(shares).toEqual([...shares].sort((a, b) => a - b));
    expect(shares.at(-1)).toBe(100);
    await previews[0]!.decode();
    expect(previews[0]!.naturalWidth).toBeLessThanOrEqual(300);

    expect(await getServerItems()).toEqual(expectedItems());
    expect(cart.getLocalPictures()).toEqual([]);
    const lengths = cart
      .getItems()
      .flatMap((item) => item.getPictures())
      .map((picture) =>
        (picture as HybridPicture).getUploadedPicture()!.getDimension().getMaximum(),
      );
    // 300 dots an inch: a print of 15 cm, and 4 cm of the photos' shorter side with its reserve.
    const printLengths = lengths.slice(0, 3);
    expect(Math.min(...printLengths)).toBeGreaterThan(1770);
    expect(Math.max(...printLengths)).toBeLessThan(2000);
    expect(lengths.at(-1)).toBeLessThan(1400);

    const started = await checkoutService.startOrder({
      itemIds: cartService.getUploadedItemIds(),
    });
    const finished = await checkoutService.finishOrder();
    expect(finished.isSuccessful()).toBe(true);
    expect(finished.getOrderId()).toBe(started.getOrderId());
    const latest = new Promise((resolve) => checkoutService.loadOrderNumber(resolve));
    expect(await latest).toBe(finished.getOrderId());
    const ordered = await cartService.loadOrderedCart(finished.getOrderId()!);
    expect(ordered.getItems()).toHaveLength(4);
    expect(ordered.getCouponCodes()).toEqual(["BIENVENUE10"]);
  });

  it.each([
    ["a photo is refused", { path: "qem/upload", method: "POST", times: 9, status: 500, body: "" }],
    [
      "the server restarts between two photos",
      { path: "qem/upload/register", restart: true, times: 3 },
    ],
    ["the connection breaks after an item was stored", { path: "qem/cart/item", drop: "after" }],
    ["the server restarts between two items", { path: "qem/cart/shipping", restart: true }],
  ] as const)("is whole after a second try when %s", async (_, fault) => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    await addFault(fault);
    await expect(cart.upload()).rejects.toBeDefined();
    // A server that restarts keeps its faults and hears of nothing.
    await expect.poll(() => session.update()).toBe(session);
    await clearFaults();
    await cart.upload();
    expect(await getServerItems()).toEqual(expectedItems());
    const orders = [await checkoutService.startOrder(), await checkoutService.startOrder()];
    expect(orders[0]!.getOrderId()).toMatch(/^\d+$/);
    expect(orders[0]!.getOrderId()).toBe(orders[1]!.getOrderId());
  });

  it("has each item once, though the browser has repeated a request", async () => {
    const add = cartService.addCartItem.bind(cartService);
    const adding = vi.spyOn(cartService, "addCartItem").mockImplementationOnce(async (item) => {
      await post(paths.cart.add, item);
      return add(item);
    });
    onTestFinished(() => adding.mockRestore());
    await cart.upload();
    expect(await getServerItems()).toEqual(expectedItems());
  });

  it("sends a photo again whose copy the server has dropped", async () => {
    const getCopies = () =>
      cart.getItems().flatMap((item) => item.getUploadedCopies().map(({ id }) => id));
    await cart.upload();
    // The third print and the design share one.
    const [first, second, lost, , fourth, fifth] = getCopies();
    await loseOnServer(lost!);
    const upload = cart.upload();
    const steps: unknown[] = [];
    upload.onStep().add(({ stepCount, step }) => steps.push([stepCount, step?.id]));
    await upload;
    expect(steps[0]).toEqual([3, "uploadPictures"]);
    const sent = getCopies()[2];
    expect(sent).not.toBe(lost);
    expect(getCopies()).toEqual([first, second, sent, sent, fourth, fifth]);
    expect(await getServerItems()).toEqual(expectedItems());
  });

  const isAt = (stepId: string, action: string) => (event: StepwiseEvent) =>
    event.step?.id === stepId && event.step.action === action;

  it.each([
    ["before it begins", null],
    ["while a photo goes up", isAt("uploadPictures", "upload")],
    ["between two photos", isAt("uploadPictures", "process")],
    ["while the items are stored", isAt("uploadCartItems", "upload")],
  ])("can be cancelled %s", async (_, isMoment) => {
    const upload = cart.upload();
    if (isMoment) {
      await new Promise<void>((resolve) => {
        upload.onStepAction().add((event) => {
          if (isMoment(event)) resolve();
        });
      });
    }
    expect(await upload.cancel()).toBe(true);
    await expect(upload).rejects.toBe(CancelablePromise.PROMISE_CANCELED);
    await cart.upload();
    expect(await getServerItems()).toEqual(expectedItems());
  });

  it.each([
    ["the session", () => vi.spyOn(session, "update")],
    ["an item", () => vi.spyOn(cartService, "addCartItem")],
  ])("is cancelled at once while the server says nothing about %s", async (_, watch) => {
    let giveUp = () => {};
    const silence = new Promise<never>((_resolve, reject) => (giveUp = reject));
    const request = watch().mockReturnValueOnce(silence);
    const upload = cart.upload();
    await expect.poll(() => request).toHaveBeenCalled();
    expect(await upload.cancel()).toBe(true);
    giveUp();
  });

  it("finds out which photos were moved together when the first of them stops it", async () => {
    const files = cart.getLocalPictures().map(HybridPicture.getInitialOf) as UploaderPicture[];
    vi.spyOn(Blob.prototype, "arrayBuffer").mockRejectedValue(new Error("Moved"));
    await expect(cart.upload()).rejects.toThrow();
    await expect.poll(() => files.map((file) => file.follow(file))).toEqual(files.map(() => true));
  });

  it("counts a photo when it is up, however long the next takes to prepare", async () => {
    const second = cart.getLocalPictures()[1] as UploadablePicture;
    vi.spyOn(second, "prepareForUpload").mockImplementation(() => {});
    const upload = cart.upload();
    const shares: unknown[] = [];
    upload.onStepProgress().add(({ step }) => shares.push(step?.progress));
    await expect.poll(() => shares).toContain(20);
    await upload.cancel();
  });

  it("ends with the server's reason when a coupon is refused", async () => {
    cart.setCouponCode("GRATUIT");
    await expect(cart.upload()).rejects.toMatchObject({
      name: "qem.cart.CouponRejectedError",
      message: "Le code «\u00a0GRATUIT\u00a0» n’est pas valable.",
    });
    expect(await getServerItems()).toHaveLength(4);
  });
});

it("keeps all pixels of a design that waits in the server's cart, for a larger format", async () => {
  const design = (await createCart(1200)).getItems()[3]!;
  design.setId(0);
  await design.upload();
  const copies = design.getPictures() as readonly HybridPicture[];
  const lengths = copies.map((copy) => copy.getUploadedPicture()!.getDimension().getMaximum());
  expect(lengths).toEqual([1200, 1200, 1200]);
});

it("sends no photo of a design again because the server has kept less of it", async () => {
  const { loadPicture } = Upload.prototype;
  const load = vi.spyOn(Upload.prototype, "loadPicture");
  load.mockImplementation(async function (this: Upload) {
    const copy = (await loadPicture.call(this)).toObject();
    const logicalSize = { width: 90, height: 60 };
    return ServerPicture.fromObject({ ...copy, logicalSize, transformations: undefined });
  });
  const design = cart.getItems()[3]!;
  for (const _ of [1, 2]) {
    design.setId(0);
    await design.upload();
  }
  expect(load).toHaveBeenCalledTimes(3);
});

describe("pictures that lie in other stores", () => {
  const status = (pending: number, error = false) => ({ pending, error });

  beforeEach(async () => {
    await cart.upload();
  });

  it("are waited for", async () => {
    vi.spyOn(ReservePictures, "PULL_INTERVAL", "get").mockReturnValue(1);
    for (const pending of [5, 2, 0]) {
      await addFault({ path: "qem/cart/pictures/status", status: 200, body: status(pending) });
    }
    const upload = cart.upload();
    const shares: unknown[] = [];
    upload.onStepProgress().add(({ step }) => {
      if (step?.id === "reservePictures") shares.push(step.progress);
    });
    await upload;
    expect(shares).toEqual([60, 100]);
  });

  it("are reserved with the token of the refreshed session", async () => {
    const calls: string[] = [];
    const update = session.update.bind(session);
    vi.spyOn(session, "update").mockImplementation(() =>
      update().finally(() => calls.push("session")),
    );
    vi.spyOn(cartService, "reservePictures").mockImplementation(async () => {
      calls.push("reservation");
    });
    await cart.upload();
    expect(calls).toEqual(["session", "reservation"]);
  });

  it("stop the order when the server can't get them", async () => {
    await addFault({ path: "qem/cart/pictures/status", status: 200, body: status(1, true) });
    await expect(cart.upload()).rejects.toThrow("Failed to download cloud photos");
  });
});

it("draws texts anew for the next order when one fails, or when the server has dropped them", async () => {
  const { ClientRenderedCanvasTextImage: Drawn } = qem.composition;
  vi.spyOn(qem.runtime.Runtime.get(), "getTextImageClass").mockReturnValue(Drawn);
  const { item, composition } = await createItem(ProductId.COLLAGE);
  const text = createText([50, 50, 20, 80], "Grüße", Drawn.displayName);
  composition.getPages()[0].addElement(text);
  await addFault({ path: "qem/cart/item", status: 500, body: "" });
  await expect(item.upload()).rejects.toBeDefined();
  expect(text.getTextImage().isLocal()).toBe(true);
  await item.upload();
  expect(text.getTextImageId()).toMatch(/^server_/);
  expect((await text.loadImage(512)).element.naturalHeight).toBe(512);
  const lost = text.getTextImageId()!;
  await loseOnServer(lost);
  await item.upload();
  expect(text.getTextImageId()).not.toBe(lost);
  expect(text.getTextImage().isLocal()).toBe(false);
});
