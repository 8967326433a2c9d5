import "../../testing/late";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import { createPicture } from "../../testing/designs";
import { createQuarters } from "../../testing/drawing";
import { describeOrder, FormatId, GLOSSY, MATT, openList, TAG, useOrders } from "../testing/orders";

useOrders();

const [a, b, c] = [createPicture("a"), createPicture("b", 3000, 4000), createPicture("c", 90, 60)];

async function openWithPrints() {
  const list = await openList();
  list.createPrintsContainer(FormatId.F10x15, GLOSSY, [a, b, c]);
  return list;
}

describe("the print list", () => {
  it("asks for a container, and then tells new prints from raised ones", async () => {
    const list = await openList();
    const [asked, added] = [vi.fn(), vi.fn()];
    list.on("needPrintsContainer", (_, __, pictures) => asked(pictures));
    list.on("printsAdded", (_, count, fresh: [], updated: []) =>
      added(count, fresh.length, updated.length),
    );
    list.applyPictures([a]);
    expect(asked).toHaveBeenCalledWith([a]);
    expect(list.getAction("addToCart")?.isEnabled()).toBe(false);

    list.createPrintsContainer(FormatId.F10x15, GLOSSY, [a]);
    list.setSortOrder(qem.media.PictureListSortOrder.ADDED_TO_LIST_INV);
    list.applyPictures([c, a, b]);

    expect(added).toHaveBeenLastCalledWith(3, 2, 1);
    expect(list.getPictures()).toEqual([b, c, a]);
    expect(list.getAction("addToCart")?.isEnabled()).toBe(true);
    list.getAction("undo")?.execute();
    expect(describeOrder()).toEqual(["1013/glossy a×1"]);
  });

  it("previews a print of no fixed length on paper as long as its photo", async () => {
    const list = await openList();
    list.createPrintsContainer(FormatId.PANORAMA, GLOSSY, [createQuarters(6)]);
    const preview = new qem.picedit.EditablePictureViewer();
    onTestFinished(() => preview.destroy());
    preview.element.style.cssText = "width: 300px; height: 300px";
    document.body.append(preview.element);
    list.setPicturePreview(preview);
    list.setSelectedIndex(0);
    list.getAction("editablePicturePreview")?.execute();
    await expect.poll(() => preview.element.querySelector(".rotation-90")).not.toBeNull();
    const { width, height } = preview.element.children[0].getBoundingClientRect();
    expect([width, height]).toEqual([200, 300]);
  });

  it("moves prints with their filters and quantity, and as they are to another paper of their format", async () => {
    const list = await openWithPrints();
    const moved = vi.fn();
    list.onPrintsMoved().add(moved);
    const [print] = list.getValues();
    list.setSelectedIndex(0);
    print.setQuantity(4);
    print.setOptions({ autoAdjustment: "extend" });
    print.getEditablePicture().setFilters([new qem.picedit.SepiaFilter()]);
    print.getEditablePicture().setCropping(new qem.io.Cropping(0.5, 0.5, 0.9, 0.9));
    list.movePrints(FormatId.F10x15, GLOSSY);
    expect(moved).not.toHaveBeenCalled();

    list.movePrints(FormatId.F13x18, MATT);

    expect(moved).toHaveBeenCalledExactlyOnceWith(1);
    expect(list.getPictures()).toEqual([b, c]);
    const photos = new qem.media.PictureList();
    onTestFinished(() => photos.destroy());
    photos.setPictureConsumer(list);
    const added = createPicture("d");
    expect(photos.getMissing([a, b, added])).toEqual([added]);
    expect(photos.getMissing([a, b])).toEqual([a]);
    list.changePrintsContainer("1014/matt");
    const item = list.getValues()[0].getPhotoCartItem();
    expect([item.getQuantity(), item.hasFilters(), item.getCropping()]).toEqual([4, true, null]);
    expect(item.getOptions()).toEqual({
      ...MATT,
      autoAdjustment: "extend",
      imageEnhancement: "false",
    });

    item.setCropping(new qem.io.Cropping(0.5, 0.5, 0.9, 0.9));
    item.setModifiedByUser("ACCEPT_QUALITY_PROBLEM");
    const record = item.toObject();
    list.setSelectedIndex(0);
    list.movePrints(FormatId.F13x18, { ...GLOSSY, autoAdjustment: "crop" });
    list.changePrintsContainer("1014/glossy");
    expect(list.getValues()[0].getPhotoCartItem().toObject()).toEqual({
      ...record,
      options: { ...record.options, ...GLOSSY, autoAdjustment: "crop" },
    });
  });

  it("shows different options as mixed, which changes nothing when applied", async () => {
    const list = await openWithPrints();
    list.getValues()[1].setOptions({ autoAdjustment: "extend" });
    list.selectAll();
    const [adjustment, enhancement] = list.getPrintsOptionsList();
    expect(adjustment.getSelectedValue()).toMatchObject({ id: "", mixed: true });
    expect(enhancement.values.map((value) => value.notAvailable)).toEqual([true, false, false]);
    const isCut = () => list.getValues().map((print) => print.isCropDefaultOrActive());
    list.setPrintsOptions({ autoAdjustment: "" });
    expect(isCut()).toEqual([true, false, true]);
    list.movePrints(FormatId.F13x18, { ...GLOSSY, autoAdjustment: "" });
    expect(isCut()).toEqual([true, false, true]);
  });

  it("shows each print in the shape of its format, with its quantity and problems", async () => {
    const list = await openWithPrints();
    list.validate();
    const [upright, small] = [1, 2].map((index) => list.getComponent(index)!.element);
    expect(upright.querySelector<HTMLElement>(".image")?.style).toMatchObject({
      marginLeft: "16%",
      height: "100%",
    });
    expect([upright.matches(".cutting:not(.warning)"), small.matches(".warning")]).toEqual([
      true,
      true,
    ]);
    list.getValues()[1].setQuantity(120);
    list.getValues()[1].setQuantity(9);
    expect(upright.querySelector(".quantity-length-1:not(.quantity-length-3)")?.textContent).toBe(
      "9",
    );
  });

  it.each([
    ["a lying format", TAG, FormatId.F10x15],
    ["an upright one", "category.posters", 1015],
  ])("shows a square cut on %s as it will be printed", async (_, tag, formatId) => {
    const cart = new qem.cart.Cart();
    const list = await openList(cart, tag);
    list.createPrintsContainer(formatId, GLOSSY, [b]);
    list
      .getValues()[0]
      .getEditablePicture()
      .setCropping(new qem.io.Cropping(0.5, 0.5, 1, 0.75));
    list.validate();
    const tile = list.getComponent(0)!.element.querySelector<HTMLElement>(".image")!.style;

    list.getPrints().save();

    const [item] = cart.getItems() as qem.cart.PhotoCartItem[];
    const printed = item.getCropping()!.toRectangle(new nuvel.Dimension(3000, 4000)).getSize();
    expect(parseFloat(tile.width) / parseFloat(tile.height)).toBeCloseTo(printed.getAspectRatio());
  });
});

describe("the quantity spinner", () => {
  it("steps different quantities each, and sets them all within the product's limit", async () => {
    const list = await openList(null, "category.posters");
    list.createPrintsContainer(1015, GLOSSY, [a, a, b, c]);
    const spinner = new qem.prints.QuantitySpinner();
    onTestFinished(() => spinner.destroy());
    spinner.setMin(1).setMax(999).setPrintList(list);
    const getQuantities = () => list.getValues().map((print) => print.getQuantity());
    expect([spinner.getValue(), spinner.isEnabled()]).toEqual([0, false]);

    list.selectAll();
    expect([spinner.isEmptyMode(), spinner.emptyModeMin, spinner.emptyModeMax]).toEqual([
      true,
      1,
      2,
    ]);
    spinner.upButton.element.click();
    expect(getQuantities()).toEqual([3, 2, 2]);

    const changed = vi.fn();
    list.on("listChanged", changed);
    spinner.textField.element.value = "500";
    spinner.textField.element.dispatchEvent(new Event("input"));
    expect([...getQuantities(), spinner.textField.getValue()]).toEqual([99, 99, 99, "99"]);
    expect(changed).toHaveBeenCalledOnce();
  });
});

describe("the container buttons", () => {
  it("show each container's share of a block price, and switch and remove containers", async () => {
    nuvel.setMessages({ "qem.prints.printsContainerButtonList.printsCount": "{0}|{1}|{2}" });
    const list = await openWithPrints();
    const row = new qem.prints.PrintsContainerButtonList();
    onTestFinished(() => row.destroy());
    row.setPrintList(list);
    row.onRemoveDefaultContainer().add(() => list.removeDefaultPrintsContainer());
    list.createPrintsContainer(FormatId.F10x15, MATT, [a]);
    list.createPrintsContainer(FormatId.F13x18, MATT);
    const getCounts = () =>
      [...row.element.querySelectorAll(".count")].map((each) => each.textContent);
    const count = (quantity: number, ...prices: number[]) =>
      [quantity, ...prices.map((price) => nuvel.formatter.formatPrice(price))].join("|");
    await expect
      .poll(getCounts)
      .toEqual([count(3, 0.15, 0.45), count(1, 0.15, 0.15), count(0, 0.29, 0)]);

    row.getButtons()[1].selectButton.element.click();
    expect(list.getPictures()).toEqual([a]);
    row.getButtons()[1].removeButton.element.click();

    expect(getCounts()).toEqual([count(3, 0.15, 0.45), count(0, 0.29, 0)]);
    expect(list.getPictures()).toEqual([a, b, c]);
  });
});
