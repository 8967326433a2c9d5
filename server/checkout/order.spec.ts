import { beforeEach, describe, expect, it } from "vitest";
import { paths } from "../../src/qem/core/paths";
import type { CartItemRecord, CartPriceRecord } from "../../src/qem/records/cart";
import type {
  OrderedCartRecord,
  OrderHistoryDetailsRecord,
  OrderResultRecord,
} from "../../src/qem/records/checkout";
import { sampleCustomer } from "../shop/sampleCustomer";
import { Client } from "../testing/Client";
import { startShop } from "../testing/startShop";

const [INVOICE, CARD, TRANSFER] = [1, 2, 3];

const shop = startShop();
let client: Client;

const book = {
  id: 0,
  productId: 1003,
  quantity: 1,
  options: { format: "210x210", pagecount: "36", paper: "satin" },
  project: { composition: "a whole book" },
};
const card = { id: 0, productId: 1011, quantity: 10, options: {} };
const print = {
  id: 0,
  productId: 1013,
  quantity: 2,
  options: { paperType: "glossy", autoAdjustment: "crop", imageEnhancement: "true" },
};
/** A plate: unlike cloth, it has no edges to choose. */
const canvas = {
  id: 0,
  productId: 1001,
  quantity: 1,
  options: {
    format: "600x400",
    zodurazerMultiPanel: "1x1",
    orientation: "landscape",
    motif: "photo",
    canvasType: "alu",
    frame: "none",
    depth: "20",
  },
};

const logIn = () => {
  const { email, password } = sampleCustomer;
  return client.post("qem/user/login", { login: email, password });
};

beforeEach(async () => {
  client = await Client.open(shop.url);
  await logIn();
});

/** Returns the ids of the items. */
async function uploadCart(payment: number, items: readonly object[] = [book, card]) {
  await client.delete("qem/cart");
  const ids: number[] = [];
  for (const item of items) {
    ids.push((await client.post<CartItemRecord>("qem/cart/item", item)).id);
  }
  await client.post("qem/cart/shipping", { id: 1 });
  await client.post("qem/cart/payment", { id: payment });
  return ids;
}

const start = (ordered: OrderedCartRecord = {}) =>
  client.post<OrderResultRecord>("qem/checkout/startOrder", ordered);
const finish = (orderId: string | null) =>
  client.post<OrderResultRecord>("qem/checkout/finishOrder", { orderId });
/** Starts an order by card. */
async function openPayment(items: readonly object[]) {
  const { orderId, key } = await start({ itemIds: await uploadCart(CARD, items) });
  const { url } = await client.get<{ url: string }>(paths.checkout.paymentUrl(orderId!));
  return { orderId, key, url };
}
const details = async (id: string | null) =>
  (await client.get<OrderHistoryDetailsRecord>(`qem/user/orderHistoryDetails/${id}`)).order;

async function answerPayment(url: string, pay: "yes" | "no"): Promise<string | null> {
  const response = await fetch(url, {
    method: "POST",
    body: new URLSearchParams({ pay }),
    redirect: "manual",
  });
  return response.headers.get("location");
}

describe("an order", () => {
  it("goes through and stands in the history", async () => {
    await uploadCart(INVOICE);
    expect(await client.post("qem/cart/coupons", { couponCode: "bienvenue10" })).toEqual([]);
    const { orderId } = await start();
    expect(await finish(orderId)).toMatchObject({ successful: true, orderId, error: null });

    expect(await client.get("qem/checkout/orderNumber")).toEqual({ orderNumber: orderId });
    expect(await details(orderId)).toEqual({
      productTotalGross: "39.95",
      shippingFeeGross: "4.95",
      paymentFeeGross: "0",
      baseFeeGross: "0",
      discountGross: "-4.00",
      portfolioPriceReductionGross: "0",
      total: "40.90",
    });
    expect(await client.get(`qem/user/orderHistoryItems/${orderId}`)).toMatchObject([
      {
        productId: 1003,
        options: {
          Format: "Carré, 21\u00a0×\u00a021\u00a0cm",
          "Nombre de pages": "36\u00a0pages",
          Papier: "Satiné",
        },
        unitPrice: "30.95",
      },
      { productId: 1011, quantity: 10, productPrice: "9.00" },
    ]);
    const { items } = await client.get<{ items: CartItemRecord[] }>(
      `qem/checkout/orderedCart/${orderId}`,
    );
    expect(items[0]).toMatchObject({ project: book.project });
  });

  it("has one line in the history for the prints of a format and paper", async () => {
    const prints = (quantity: number, paperType: string, autoAdjustment = "crop") => {
      return { ...print, quantity, options: { ...print.options, paperType, autoAdjustment } };
    };
    await uploadCart(INVOICE, [
      prints(2, "matt"),
      card,
      prints(1, "glossy"),
      card,
      prints(5, "matt", "extend"),
    ]);
    const { orderId } = await start();
    await finish(orderId);

    expect(await client.get(`qem/user/orderHistoryItems/${orderId}`)).toMatchObject([
      { options: { Papier: "Mat" }, quantity: 7, unitPrice: "0.15", productPrice: "1.05" },
      { productId: 1011, quantity: 10 },
      { options: { Papier: "Brillant" }, quantity: 1, productPrice: "0.15" },
      { productId: 1011, quantity: 10 },
    ]);
  });

  it("is one however often it is asked for, and has what was uploaded last", async () => {
    await uploadCart(INVOICE);
    await start();
    // The server goes down in the middle of the second upload.
    await client.delete("qem/cart");
    await client.post("qem/cart/item", book);
    shop.faults.add({ path: "qem/cart/item", restart: true });
    await expect(client.post("qem/cart/item", card)).rejects.toThrow("fetch failed");
    await expect.poll(() => client.readState().catch(() => null)).toBeTruthy();

    await uploadCart(INVOICE, [card, card]);
    const { orderId } = await start();
    shop.faults.add({ path: "qem/checkout/finishOrder", drop: "after" });
    await expect(finish(orderId)).rejects.toThrow("fetch failed");
    expect(await start()).toMatchObject({ successful: true, orderId });
    expect(await finish(orderId)).toMatchObject({ successful: true, orderId });
    expect(await client.get(`qem/user/orderHistoryItems/${orderId}`)).toHaveLength(2);

    await uploadCart(INVOICE);
    expect((await start()).orderId).not.toBe(orderId);
    // Started, but not ordered.
    expect(await client.get("qem/checkout/orderNumber")).toEqual({ orderNumber: orderId });
  });

  it("keeps its designs when another window uploads its cart, and is not taken for that", async () => {
    const itemIds = await uploadCart(INVOICE);
    const { orderId } = await start({ itemIds });
    const otherIds = await uploadCart(CARD, [card]);
    expect(await start({ itemIds })).toMatchObject({ successful: false, orderId: null });
    // What the first window has chosen arrives late.
    await client.post("qem/cart/payment", { id: INVOICE });
    const choice = { itemIds: otherIds, shippingId: 1, paymentId: CARD };
    expect(await start(choice)).toMatchObject({ successful: false });
    const other = await start({ ...choice, paymentId: INVOICE });
    await finish(other.orderId);
    await finish(orderId);
    const ordered = await client.get<{ items: unknown[] }>(paths.checkout.orderedCart(orderId!));
    expect(ordered.items[0]).toMatchObject({ project: book.project });
  });

  it("does not stand for a cart that has changed since", async () => {
    await uploadCart(INVOICE, [book]);
    const first = await start();
    await finish(first.orderId);
    await client.post("qem/cart/item", card);
    const second = await start();
    expect(second.orderId).not.toBe(first.orderId);
    await finish(second.orderId);
    expect(await client.get(`qem/user/orderHistoryItems/${second.orderId}`)).toHaveLength(2);
  });

  it("by card is placed by its payment, even if nobody is left to finish it", async () => {
    const { orderId, key, url } = await openPayment([book]);
    const stranger = await Client.open(shop.url);
    const getState = (givenKey = "") =>
      stranger.send("GET", paths.checkout.orderState(orderId!, givenKey)).then(({ text }) => text);
    expect(await answerPayment(url, "no")).toBe("/checkout/paymentFormbasedFailurePopup.html");
    expect(await finish(orderId)).toMatchObject({ successful: false, orderId: null });
    await client.post("qem/user/logout");

    expect(await getState(key)).toBe('{"paid":false,"placed":false}');
    expect(await answerPayment(url, "yes")).toBe("/checkout/paymentFormbasedSuccessPopup.html");
    expect(await getState(key)).toBe('{"paid":true,"placed":true}');
    expect(await getState()).toContain("NOT_FOUND");
    await logIn();
    expect(await client.get("qem/checkout/orderNumber")).toEqual({ orderNumber: orderId });
    expect(await finish(orderId)).toMatchObject({ successful: true, orderId });
    // Its page takes no money again.
    const page = await fetch(url, { redirect: "manual" });
    expect(page.headers.get("location")).toBe("/checkout/paymentFormbasedSuccessPopup.html");
  });

  it("holds what its own payment page has shown, whatever is ordered beside it", async () => {
    const small = await openPayment([card]);
    const large = await openPayment([book, book]);
    for (const { url } of [large, small]) await answerPayment(url, "yes");
    expect((await details(small.orderId)).total).toBe("13.95");
    expect((await details(large.orderId)).total).toBe("66.85");
  });

  it("goes where its summary has said: to another shop it is another one", async () => {
    await uploadCart(INVOICE, [card]);
    await client.post("qem/cart/shipping", { id: 2 });
    const startFor = async (id: string) => {
      await client.post(paths.checkout.shopLocation, { id });
      return (await start()).orderId;
    };
    const first = await startFor("nantes");
    expect([await startFor("nantes"), await startFor("rennes")]).toEqual([
      first,
      expect.not.stringMatching(`^${first}$`),
    ]);
  });

  it("by transfer can be paid afterwards", async () => {
    await uploadCart(TRANSFER);
    const { orderId } = await finish((await start()).orderId);
    const { paymentUrl = "" } = await details(orderId);
    expect((await fetch(`${paymentUrl}x`)).status).toBe(404);
    await answerPayment(paymentUrl, "yes");
    expect(await details(orderId)).not.toHaveProperty("paymentUrl");
  });

  it("is nobody else's business", async () => {
    await uploadCart(INVOICE);
    const { orderId } = await start();
    await finish(orderId);
    const other = await Client.open(shop.url);
    await other.post("qem/user/current", {
      email: "paul@example.org",
      address: { ...sampleCustomer },
    });
    for (const path of ["orderHistoryDetails", "orderHistoryItems"]) {
      expect((await other.refusal("GET", `qem/user/${path}/${orderId}`)).status).toBe(404);
    }
    // Nor that of the next customer at the same device.
    await client.post("qem/user/logout");
    await client.post("qem/user/current", { email: "lea@example.org", address: sampleCustomer });
    expect(await finish(orderId)).toMatchObject({ successful: false });
    expect((await start()).orderId).not.toBe(orderId);
  });

  it.each([
    ["nothing", [], "Le panier est vide."],
    [
      "what the shop doesn't sell",
      [card, { ...book, options: { ...book.options, pagecount: "37" } }],
      "«\u00a0Livre photo Mervale\u00a0» n’est plus proposé ainsi.",
    ],
    [
      "a canvas whose edges nobody has chosen",
      [{ ...canvas, options: { ...canvas.options, canvasType: "canvas" } }],
      "«\u00a0Toile photo\u00a0» n’est plus proposé ainsi.",
    ],
  ])("of %s is refused with a text", async (_, items, error) => {
    await uploadCart(INVOICE, items);
    expect(await start()).toEqual({ successful: false, orderId: null, error });
  });

  it("needs a known way of shipping, and edges only where there are some", async () => {
    await uploadCart(INVOICE, [canvas]);
    await client.post("qem/cart/shipping", { id: 99 });
    expect(await start()).toMatchObject({ successful: false });
    await client.post("qem/cart/shipping", { id: 1 });
    expect(await start()).toMatchObject({ successful: true });
  });

  it("can be handed to another shop", async () => {
    await uploadCart(INVOICE, [card, card]);
    const { postponePostPageUrl } = await client.post<{ postponePostPageUrl: string }>(
      "qem/externalcartclient/storecart",
      {},
    );
    // Its page is opened with the cart in the URL, or by the customer's own browser.
    for (const path of [postponePostPageUrl.slice(shop.url.length), "external/checkout"]) {
      expect((await client.request("GET", path)).text).toContain("2 articles");
    }
  });
});

describe("a partner's sale", () => {
  const open = async () => {
    const visitor = await Client.open(shop.url);
    const { clientId } = await visitor.readState();
    const ids = [(await visitor.post<CartItemRecord>("qem/cart/item", card)).id];
    const press = async () => {
      const answer = await visitor.fetch(`external/shadowCart?items=${ids}`, { method: "POST" });
      return answer.headers.get("location");
    };
    const isOrdered = async (asking = visitor) => {
      const path = paths.checkout.cartOrdered(ids, clientId);
      return (await asking.get<{ ordered: boolean }>(path)).ordered;
    };
    const loadNumber = () => visitor.get(paths.checkout.cartOrderNumber(ids, clientId));
    return { visitor, press, isOrdered, loadNumber };
  };
  const sell = async () => {
    const { visitor, press, loadNumber } = await open();
    await press();
    client = visitor;
    return loadNumber;
  };

  it("is shown to the account that the partner knows, and no older order to any other", async () => {
    let loadNumber = await sell();
    await logIn();
    const { orderNumber } = await client.get<{ orderNumber: string }>("qem/checkout/orderNumber");
    expect(await loadNumber()).toEqual({ orderNumber });

    loadNumber = await sell();
    await client.post("qem/user/current", { email: "zoe@example.org", address: sampleCustomer });
    expect(await loadNumber()).toEqual({ orderNumber: null });
  });

  it("takes what its page has shown, and tells the window of it that has uploaded that", async () => {
    const { visitor, press, isOrdered } = await open();
    expect(await isOrdered()).toBe(false);
    await press();
    expect(await isOrdered()).toBe(true);

    const other = await open();
    await other.visitor.post("qem/cart/item", card);
    expect(await other.press()).toContain("state=failure");
    expect(await other.isOrdered()).toBe(false);

    // Another window may have filled the cart anew, or the session may be over.
    await visitor.delete("qem/cart");
    await visitor.post("qem/cart/item", card);
    expect([await isOrdered(), await isOrdered(other.visitor)]).toEqual([true, true]);
  });
});

describe("the cart", () => {
  it("stays with its customer: neither a logout nor its client id leads to it", async () => {
    await uploadCart(INVOICE);
    const { clientId } = await client.readState();
    await client.post("qem/user/logout");
    expect(await client.get("qem/cart")).toMatchObject({ items: [] });
    expect((await client.refusal("POST", "qem/cart/clientId", { clientId })).status).toBe(403);
  });

  it("holds an item once although the server was killed before its answer", async () => {
    await uploadCart(INVOICE, []);
    const add = () => client.post<CartItemRecord>("qem/cart/item?requestId=lost", card);
    const { id } = await add();
    await shop.restart();
    expect(await add()).toMatchObject({ id });
    expect(await client.get("qem/cart")).toMatchObject({ items: [{ id }] });
  });

  it("keeps equal items apart and gives designs back unchanged", async () => {
    await uploadCart(INVOICE, [book, book]);
    const { items } = await client.get<{ items: CartItemRecord[] }>("qem/cart");
    const [first, second] = items;
    expect(first?.id).not.toBe(second?.id);
    expect(await client.get(`/qem/cart/items/${second?.id}/project`)).toEqual(book.project);
  });

  it("exchanges the items of one kind and leaves the others", async () => {
    await uploadCart(INVOICE, [print, book, print]);
    await client.put("qem/cart/tagItems?tag=product_type.print", [{ ...print, quantity: 5 }]);
    const { items } = await client.get<{ items: CartItemRecord[] }>("qem/cart");
    expect(items.map(({ productId, quantity }) => [productId, quantity])).toEqual([
      [1003, 1],
      [1013, 5],
    ]);
  });

  it("takes no negative quantity", async () => {
    const item = { ...card, quantity: -1 };
    expect((await client.refusal("POST", "qem/cart/price", { items: [item] })).status).toBe(400);
  });

  it("loses no coupon when several come at once", async () => {
    await uploadCart(INVOICE);
    const codes = ["BIENVENUE10", "bienvenue10", "Bienvenue10"];
    await Promise.all(codes.map((couponCode) => client.post("qem/cart/coupons", { couponCode })));
    const { couponCodes } = await client.get<{ couponCodes: string[] }>("qem/cart");
    expect(couponCodes.toSorted()).toEqual(codes.toSorted());
  });

  it("is priced by the ids that the client gives, unknown coupons and products aside", async () => {
    const price = await client.post<CartPriceRecord>("qem/cart/price", {
      items: [
        { ...card, id: 7 },
        { ...card, id: 9, productId: 4711 },
      ],
      couponCodes: ["PERDU"],
      shipping: null,
    });
    expect(price.itemPrices).toMatchObject({ 7: { price: 9, unitPrice: 0.9 } });
    expect(price).toMatchObject({ totalPrice: 9, totalTax: 1.5, couponValue: 0 });
    expect(price.rejectedCoupons).toMatchObject([{ couponCode: "PERDU" }]);
  });

  it("is checked for what can no longer be ordered", async () => {
    const items = [
      { ...card, id: 1 },
      { ...card, id: 2, productId: 4711 },
      { ...book, id: 3, options: { pagecount: "37" } },
      { ...card, id: 4, quantity: 501 },
      { ...print, id: 9, quantity: 1500 },
    ];
    const gone = await client.post<CartItemRecord[]>("qem/cart/validate", { items });
    expect(gone.map(({ id }) => id)).toEqual([2, 3, 4]);
  });
});
