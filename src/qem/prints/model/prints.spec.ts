import "../../testing/late";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import { createPicture, pickPhoto } from "../../testing/designs";
import { addFault } from "../../testing/shop";
import { describeOrder, FormatId, GLOSSY, MATT, openList, TAG, useOrders } from "../testing/orders";

useOrders();

const { prints } = qem.prints;
const [a, b] = [createPicture("a"), createPicture("b", 4000, 3000)];
const containerOf = (id: number, paper = GLOSSY) =>
  prints.requireFormat(id).getPrintsContainer(paper);

describe("an order of prints", () => {
  it("counts a picture that comes again, up to the product's limit", async () => {
    await openList();
    const container = containerOf(FormatId.F10x15);
    const [first, , again] = container.addPrintsFromPictures([a, b, a]);
    expect(again).toBe(first);
    expect(describeOrder()).toEqual(["1013/glossy a×2", "1013/glossy b×1"]);
    first.setQuantity(5000);
    expect(container.addPrintFromPicture(a).getQuantity()).toBe(999);
    first.getEditablePicture().setCropping(new qem.io.Cropping(0.5, 0.5, 0.5, 0.5));
    expect(container.addPrintFromPicture(a)).not.toBe(first);
  });

  it("merges prints that an option makes alike, and only those", async () => {
    const list = await openList();
    list.createPrintsContainer(FormatId.F10x15, MATT, [a, b]);
    list.selectAll();
    list.setPrintsOptions({ autoAdjustment: "extend", unknown: "1", imageEnhancement: "" });
    list.applyPictures([a, a, b]);
    expect(list.getItemCount()).toBe(4);

    list.selectAll();
    list.setPrintsOptions({ autoAdjustment: "crop", imageEnhancement: "true" });

    expect(describeOrder()).toEqual(["1013/matt a×3", "1013/matt b×2"]);
    expect(list.getItemCount()).toBe(2);
    expect(prints.getProblemsCountInfo().total).toBe(1);
  });

  it("has one container a format when no option is product-specific", async () => {
    nuvel.config.setValue("qem.prints.productSpecificOptions", []);
    onTestFinished(() => nuvel.config.setValue("qem.prints.productSpecificOptions", null));
    await openList();
    expect(containerOf(FormatId.F10x15, MATT)).toBe(containerOf(FormatId.F10x15, GLOSSY));
  });

  it("prices a block by all its prints, and posters one by one", async () => {
    await openList();
    containerOf(FormatId.F10x15).addPrintFromPicture(a).setQuantity(10);
    containerOf(FormatId.F10x15, MATT).addPrintFromPicture(a).setQuantity(5);
    containerOf(FormatId.F13x18).addPrintFromPicture(b);
    expect(containerOf(FormatId.F10x15, MATT).calculateTotalPrice()).toBeCloseTo(2.25);
    expect([prints.getTotalPrice(), prints.buildCart().getPrice()]).toEqual([2.54, 2.54]);

    await openList(null, "category.posters");
    containerOf(1015).addPrintsFromPictures([a, b]);
    containerOf(1015, MATT).addPrintFromPicture(a);
    expect(containerOf(1015).calculateTotalPrice()).toBeCloseTo(39.9);
  });

  it("replaces its own items of the cart in one change, and finds them again", async () => {
    const gift = new qem.cart.CartItem(0, await qem.portfolio.portfolio.loadProduct(1016));
    const cart = new qem.cart.Cart();
    cart.addItem(gift);
    await openList(cart);
    const [first] = containerOf(FormatId.F13x18, MATT).addPrintsFromPictures([a, b]);
    first.setQuantity(3);
    prints.save();

    const list = await openList(cart);
    expect(describeOrder()).toEqual(["1014/matt a×3", "1014/matt b×1"]);
    const [, second] = list.getValues();
    expect(second.isModifiedByUser("IGNORE_ALL_PROBLEMS")).toBe(true);
    expect(second.getValidator().hasProblem("cutting")).toBe(true);
    second.setQuantity(7);
    expect(cart.getTotalQuantity()).toBe(5);
    const changed = vi.fn();
    cart.onChanged().add(changed);
    prints.save();

    expect(cart.getItems().map((item) => item.getQuantity())).toEqual([1, 3, 7]);
    expect(changed).toHaveBeenCalledOnce();
  });

  it("moves a print from a paper that is no longer sold to the one under which it is shown", async () => {
    const cart = new qem.cart.Cart();
    const product = await qem.portfolio.portfolio.loadProduct(FormatId.F10x15);
    cart.addItem(new qem.cart.PhotoCartItem(0, product, 1, a, { paperType: "silk" }));
    await openList(cart);
    prints.save();
    expect(cart.getItems().map((item) => item.getOptions())).toEqual([
      expect.objectContaining(GLOSSY),
    ]);
  });

  it("goes to the server with its pictures, each print once", async () => {
    await openList(null);
    const photo = await pickPhoto();
    containerOf(FormatId.F10x15).addPrintsFromPictures([photo, photo]);
    containerOf(FormatId.F9x13, MATT).addPrintFromPicture(photo);
    await prints.upload();
    await prints.upload();
    // A device would not find the server's copies again.
    const stored = prints.exportPrints().photoCartItems.map((item) => item["photo"]);
    expect(stored).toEqual([expect.objectContaining({ id: photo.getId() }), expect.anything()]);

    await openList(null);
    expect(describeOrder()).toEqual(["1013/glossy beach.jpg×2", "1030/matt beach.jpg×1"]);

    await addFault({ path: "qem/cart/tagItems", method: "PUT", status: 500, times: 1 });
    await expect(new Promise<void>((done, fail) => prints.save(done, fail))).rejects.toThrow();
    expect(prints.getTotalQuantity()).toBe(3);

    const body = { pending: 1, error: true };
    await addFault({ path: "qem/cart/pictures/status", status: 200, body });
    await expect(prints.upload()).rejects.toThrow("Failed to download cloud photos");
  });

  it("tells when it can't start", async () => {
    await expect(openList(null, "category.none")).rejects.toThrow("No products available");
    await addFault({ path: "qem/cart/tagItems", method: "GET", status: 500, times: 1 });
    await expect(openList(null)).rejects.toThrow();
    expect(prints.isInitialized()).toBe(false);
  });

  it("drops what it was loading when it is reset", async () => {
    const loading = prints.setProductTag(TAG);
    prints.reset();
    await loading;
    expect(prints.getFormats()).toEqual([]);
  });
});

describe("the booklet offer", () => {
  async function offer(pictureCount: number, copies = 1, active = true) {
    const config = nuvel.config.getSubConfig("qem.prints.SimpleUpselling");
    config.setValue("active", active);
    config.setValue("upsellingProductId", 1033);
    await openList();
    for (let i = 0; i < pictureCount; i++) {
      containerOf(FormatId.F10x15)
        .addPrintFromPicture(createPicture(`p${i}`))
        .setQuantity(copies);
    }
    return new qem.prints.SimpleUpselling(prints);
  }

  it("has each picture once, as it was edited, on as few pages as it takes", async () => {
    const upselling = await offer(14);
    prints.getAllPhotoCartItems()[1].setCropping(new qem.io.Cropping(0.5, 0.5, 0.5, 0.5));
    containerOf(FormatId.F13x18).addPrintFromPicture(createPicture("p0"));
    expect(await upselling.init()).toBe(true);
    const booklet = await upselling.fillUpsellCartItem();
    expect(booklet.getOptions()["pagecount"]).toBe("16");
    expect(booklet.getPictures()).toHaveLength(14);
    const elements = booklet.getComposition()?.getPictureElements() ?? [];
    const edited = elements.filter((element) => element.getCropping());
    expect(edited.map((element) => element.getPicture()?.getName())).toEqual(["p1"]);
    // The pages are square, and show all that was chosen.
    expect(edited[0].getEffectiveCropping().toString()).toBe("(750, 250) 1500x1500");
  });

  it.each([
    ["too few photos, however many copies", 3, 4, true],
    ["too many copies", 13, 2, true],
    ["a shop without it", 14, 1, false],
  ])("isn't made for %s", async (_, pictures, copies, active) => {
    expect(await (await offer(pictures, copies, active)).init()).toBe(false);
  });

  it("fails for more pictures than pages", async () => {
    await expect((await offer(25)).init()).rejects.toThrow("No valid page count step found");
  });
});
