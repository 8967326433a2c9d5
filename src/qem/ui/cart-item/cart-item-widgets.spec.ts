import { afterEach, describe, expect, it, vi } from "vitest";
import { optionRecord } from "../../testing/catalogue";
import { createItem, press, show, texts } from "../testing/items";

afterEach(() => vi.restoreAllMocks());

const createCanvas = () =>
  createItem(
    [
      optionRecord("size", ["m", "s", "<b>l</b>"], { type: "ADAPTIVE" }),
      optionRecord("only", ["one"]),
      optionRecord("later", ["a", "b"], { hideOnCreation: true }),
      optionRecord("edge", ["white", "black"], { type: "LIST" }),
    ],
    { size: { s: -2.5, "<b>l</b>": 4 } },
  );

describe("the options panel", () => {
  it("offers what can be chosen, with what it does to the price", () => {
    const panel = show(new qem.ui.CartItemOptions()).setCartItem(createCanvas());
    expect(texts(".product-option-label")).toEqual(["size", "edge"]);
    expect(texts(".product-option-value")).toEqual(["m", "s (- 2,50 €)", "<b>l</b> (+ 4,00 €)"]);
    panel.setCreation(false).setShowDeltaPrices(false);
    expect(texts(".product-option-label")).toEqual(["size", "later", "edge"]);
    expect(texts(".delta-price")).toEqual([]);
  });

  it("offers the only value that is left in place of one that is no longer sold", () => {
    const item = createCanvas();
    item.restoreOptions({ only: "two" });
    show(new qem.ui.CartItemOptions()).setCartItem(item);
    const list = document.querySelector<HTMLSelectElement>('[name="only"]')!;
    expect([list.value, list.length]).toEqual(["", 1]);
    list.selectedIndex = 0;
    list.dispatchEvent(new Event("change", { bubbles: true }));
    expect(item.getOptions()["only"]).toBe("one");
  });

  it("sets a choice, tells of it once, keeps the focus, and the price follows", () => {
    const panel = show(new qem.ui.CartItemOptions()).setCartItem(createCanvas());
    show(new qem.ui.CartItemPrice()).setOffline(true).setProvider(panel);
    const changed = vi.fn();
    panel.on("change", changed);
    document.querySelector<HTMLElement>('[value="s"]')!.focus();
    press('[value="s"]');
    expect(changed).toHaveBeenCalledOnce();
    expect(document.activeElement).toBe(document.querySelector('[value="s"]:checked'));
    expect(texts(".qem-ui-cartitemprice")).toEqual(["7,50 €"]);
  });

  it("stays where it is scrolled to when a choice is made", () => {
    const rows = ["a", "b", "c"].map((id) => optionRecord(id, ["x", "y"], { type: "RADIO" }));
    const { element } = show(new qem.ui.CartItemOptions()).setCartItem(createItem(rows));
    Object.assign(element.style, { height: "60px", overflow: "auto" });
    element.scrollTop = element.scrollHeight;
    const before = element.scrollTop;
    const choice = document.querySelector<HTMLElement>('[name="b"][value="y"]')!;
    choice.focus({ preventScroll: true });
    press('[name="b"][value="y"]');
    expect(element.scrollTop).toBe(before);
  });

  it.each([
    ["cancel", "white"],
    ["select", "black"],
  ])("after a tile of a list and the button %s has the value %s", (button, value) => {
    const item = createCanvas();
    show(new qem.ui.CartItemOptions()).setCartItem(item);
    press(".qem-portfolio-ui-optionselectbox > button");
    press("li:not(.selected) > button");
    press(`.qem-portfolio-optionselectbox-dialog .${button}`);
    expect(item.getOptions()["edge"]).toBe(value);
    expect(texts(".qem-portfolio-ui-optionselectbox > button")).toEqual([value]);
  });

  it("lets the customer finish a choice in a dialog before new prices rebuild the controls", () => {
    const item = createCanvas();
    const panel = show(new qem.ui.CartItemOptions()).setCartItem(item);
    const changed = vi.fn();
    panel.on("change", changed);
    press(".qem-portfolio-ui-optionselectbox > button");
    press("li:not(.selected) > button");
    panel.updatePrices();
    expect(changed).not.toHaveBeenCalled();
    press(".qem-portfolio-optionselectbox-dialog .select");
    expect(changed).toHaveBeenCalled();
    expect(item.getOptions()["edge"]).toBe("black");
    expect(texts(".qem-portfolio-ui-optionselectbox > button")).toEqual(["black"]);
  });

  it("shows the old value of a list again when the item refuses the new one", async () => {
    const item = createCanvas();
    show(new qem.ui.CartItemOptions()).setCartItem(item);
    press(".qem-portfolio-ui-optionselectbox > button");
    press("li:not(.selected) > button");
    const refusal = new Error("No design for this value");
    vi.spyOn(item, "setOptionValue").mockImplementation(() => Promise.reject(refusal));
    const reported = new Promise((resolve) =>
      addEventListener("unhandledrejection", ({ reason }) => resolve(reason), { once: true }),
    );
    press(".qem-portfolio-optionselectbox-dialog .select");
    expect(await reported).toBe(refusal);
    expect(texts(".qem-portfolio-ui-optionselectbox > button")).toEqual(["white"]);
  });
});

describe("the price", () => {
  it("is the lowest one while the pages are still to be chosen", () => {
    const item = createItem([optionRecord("pagecount", ["24", "36"], { type: "HIDDEN" })]);
    show(new qem.ui.CartItemPrice()).setOffline(true).setCartItem(item);
    expect(texts(".qem-ui-cartitemprice")).toEqual(["dès 10,00 €"]);
  });

  it("is the server's latest, whichever answer comes last", async () => {
    const answers: ((price: number) => void)[] = [];
    const reduced = {
      unitPrice: null,
      originalPrice: 20,
      promotion: true,
      reductionInPercent: 24.6,
    };
    vi.spyOn(qem.cart.cartService, "loadCartItemPrice").mockImplementation(async () => {
      const price = await new Promise<number>((resolve) => answers.push(resolve));
      return qem.cart.CartItemPrice.fromObject({ ...reduced, price });
    });
    const item = createCanvas();
    show(new qem.ui.CartItemPrice()).setCartItem(item);
    item.setQuantity(2);
    answers[1]!(15);
    answers[0]!(7);
    await expect.poll(() => texts(".qem-ui-cartitemprice")).toEqual(["-25 % 15,00 € 20,00 €"]);
  });
});

it("a form's fields follow the quantity that is chosen among the allowed ones", () => {
  const quantityRestriction = {
    type: "FIXED_VALUES",
    minimum: 10,
    maximum: 50,
    stepSize: 1,
    allowedValues: [10, 20, 50],
  } as const;
  const item = createItem([optionRecord("paper", ["matt"])], {}, { quantityRestriction });
  const form = show(new qem.ui.CartItemForm()).setCartItem(item).element as HTMLFormElement;
  const select = show(new qem.ui.CartItemQuantity())
    .setCartItem(item)
    .element.querySelector("select")!;
  select.value = "20";
  select.dispatchEvent(new Event("input"));
  expect(Object.fromEntries(new FormData(form))).toEqual({
    id: "0",
    productId: "1",
    quantity: "20",
    "options[paper]": "matt",
  });
});

it("thumbnails keep the current picture through another order, and drop the surplus", () => {
  const size = new nuvel.Dimension(10, 10);
  const images = (...ids: string[]) =>
    ids.map((id) => new qem.presentation.PresentationImage(id, true, "data:,", size));
  const thumbnails = show(new qem.ui.CartItemThumbnails());
  thumbnails.setPresentationResources(images("a", "b", "c"));
  press('[data-resource-id="c"]');
  thumbnails.setPresentationResources(images("c", "a"));
  expect([thumbnails.getResource()?.getId(), thumbnails.getChildren().length]).toEqual(["c", 2]);
});

describe("the dialogs", () => {
  it("change the options only when confirmed", async () => {
    const item = createCanvas();
    const dialog = show(new qem.ui.OptionsDialog()).setCartItem(item);
    dialog.open();
    press('[value="s"]');
    dialog.handleCancelClick();
    expect(item.getOptions()["size"]).toBe("m");
    dialog.open();
    press('[value="s"]');
    await dialog.handleOkClick();
    expect(item.getOptions()["size"]).toBe("s");
  });

  it("convert to a listed product, with the choices that it shares", async () => {
    const poster = createItem([optionRecord("size", ["xl", "m"])], {}, { id: 2, name: "Poster" });
    const { portfolio } = qem.portfolio;
    vi.spyOn(portfolio, "loadProductList").mockResolvedValue({ 2: poster.getProduct() });
    const dialog = show(new qem.ui.ConversionDialog()).setOfflinePrice(true);
    expect(() => dialog.open()).toThrow("No cart item set");
    const converted = vi.fn();
    const item = createItem([optionRecord("size", ["m", "s"])], {}, { conversionTargets: [2] });
    dialog.setCartItem(item).open(converted);
    await expect.poll(() => texts(".product option")).toEqual(["Book", "Poster"]);
    const select = document.querySelector<HTMLSelectElement>(".product select")!;
    select.value = "2";
    select.dispatchEvent(new Event("change"));
    await dialog.handleOkClick();
    expect(converted.mock.lastCall?.[0].toObject()).toMatchObject({
      productId: 2,
      options: { size: "m" },
    });
  });
});
