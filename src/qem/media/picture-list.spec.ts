import "../testing/late";
import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { setMessages } from "@/nuvel/core/text/messages";
import { createPicture, pickPhoto } from "../testing/designs";
import { AddToPictureConsumerButton, PictureList, PictureListSortOrder } from ".";

const [a, b, c] = [
  createPicture("img2.jpg", 4000, 3000, { time: 3 }),
  Object.assign(createPicture("img10.jpg", 300, 200, { time: 1, orientation: 6 }), {
    getExifDate: () => 1,
  }),
  createPicture("img1.jpg", 600, 400, { time: 2 }),
];
const lists: PictureList[] = [];

function createList(pictures: nuvel.io.Picture[] = [], data: DOMStringMap = {}): PictureList {
  const element = document.createElement("div");
  Object.assign(element.dataset, data);
  const list = new PictureList(element);
  list.element.style.cssText = "position: relative; overflow: auto; width: 500px; height: 300px";
  document.body.append(list.element);
  list.applyPictures(pictures);
  lists.push(list);
  return list;
}

afterEach(() => {
  for (const list of lists.splice(0)) list.destroy();
});

describe("a picture list", () => {
  it("gives up the images of entries that have scrolled out of sight", async () => {
    const waiting = new Set<number>();
    const pictures = Array.from({ length: 500 }, (_, index) => {
      const picture = createPicture(`${index}.jpg`, 400, 300);
      picture.loadImage = () =>
        new nuvel.CancelablePromise<HTMLImageElement>(() => {
          waiting.add(index);
          return (confirm) => {
            waiting.delete(index);
            confirm();
          };
        });
      return picture;
    });
    const list = createList(pictures);
    await expect.poll(() => waiting.has(1)).toBe(true);
    list.scrollIndexIntoView(499);
    await expect.poll(() => [waiting.has(1), waiting.has(499)]).toEqual([false, true]);
    expect(waiting.size).toBeLessThan(40);
  });

  it.each([
    ["NAME", [c, a, b]],
    ["LAST_MODIFIED_INV", [a, c, b]],
    ["DIMENSION", [b, c, a]],
    ["ADDED_TO_LIST_INV", [c, b, a]],
  ] as const)("sorts by %s", (order, expected) => {
    const list = createList([a, b]);
    list.setSortOrder(PictureListSortOrder[order]);
    list.applyPictures([c, a]);
    expect(list.getPictures()).toEqual(expected);
  });

  it("replaces its pictures by a selector's batches, and sorts and counts them after the last", async () => {
    const selector = new qem.io.FileSelector();
    await new Promise((resolve) => selector.onInitialized().add(resolve));
    const list = createList([createPicture("old.jpg")]);
    const added = vi.fn();
    list.onAllPicturesAdded().add(added);
    list.setSortOrder(PictureListSortOrder.NAME);
    list.setPictureConsumer(createList());
    list.setFileSelector(selector);
    const addAll = list.getAction("addAllPicturesToConsumer");

    selector.onPrepareStarted().trigger(null);
    selector.trigger("change", [b], 1, -1).trigger("change", [a, b], 2, -1);
    expect(list.getPictures()).toEqual([b, a]);
    expect(addAll?.isEnabled(), "while more are coming").toBe(false);
    selector.trigger("change", [c], 3, 3);
    expect(list.getPictures()).toEqual([c, a, b]);
    expect(addAll?.isEnabled()).toBe(true);
    expect(added.mock.calls.map(([count]) => count)).toEqual([3]);
    selector.destroy();
  });

  it("knows a file that is chosen again, and reads it from there", async () => {
    nuvel.config.setValue("qem.media.PictureList.clearOnUploader", false);
    onTestFinished(() => nuvel.config.setValue("qem.media.PictureList.clearOnUploader", null));
    const selector = new qem.io.FileSelector();
    await new Promise((resolve) => selector.onInitialized().add(resolve));
    const choose = () => Promise.all(["kept.jpg", "used.jpg"].map(pickPhoto));
    const [kept, used] = await choose();
    const list = createList([kept]);
    list.setPictureConsumer(createList([used]));
    list.setFileSelector(selector);

    selector.trigger("change", [...(await choose()), b], 1, 1);
    expect(list.getPictures()).toEqual([kept, used, b]);

    const [keptAgain, usedAgain] = await choose();
    selector.trigger("change", [keptAgain], 1, 2).trigger("change", [usedAgain], 2, 2);
    expect(list.getSelectedPictures(), "what the consumer lacks").toEqual([kept]);
    selector.trigger("change", [usedAgain], 1, 1);
    expect(list.getSelectedPictures(), "also one more print").toEqual([kept, used]);
    list.deselectAll();
    list.applyPictures([used]);
    expect(list.getSelectedPictures(), "from a device's folder").toEqual([used]);

    list.deselectAll();
    const file = qem.io.HybridPicture.getInitialOf(used) as nuvel.io.UploaderPicture;
    const read = vi.spyOn(Blob.prototype, "arrayBuffer").mockRejectedValue(new Error("Moved"));
    onTestFinished(() => read.mockRestore());
    expect(await file.exists()).toBe(false);
    read.mockRestore();
    const [, found] = await choose();
    selector.trigger("change", [found], 1, 1);
    expect(list.getSelectedPictures(), "no second print of a lost photo").toEqual([]);
    Object.assign(list.getPictureConsumer()!, { getAllPictures: () => [kept, used] });
    expect(list.getMissing([kept]), "nor of one that has another format").toEqual([]);
    list.selectAll();
    expect(list.getMissing([kept]), "unless selected").toEqual(list.getPictures());
    list.setPictureConsumer(createList([]));
    expect(list.getMissing([kept, used]), "for a new format").toEqual([kept, used]);
    expect(file.getUploadData()).toBe(
      (qem.io.HybridPicture.getInitialOf(found) as nuvel.io.UploaderPicture).getUploadData(),
    );
    selector.destroy();
  });

  it("knows a device's photo by the copy that came back from the server, however small", async () => {
    const photo = (await pickPhoto("a.jpg")) as qem.io.HybridPicture;
    const size = new nuvel.Dimension(150, 100);
    photo.setUploadedPicture(
      new qem.io.Picture("1", 1, "a.jpg", 1, null, size, "image/jpeg", "a.jpg"),
    );
    const stored = nuvel.io.Picture.fromObject(photo.toObject());

    const list = createList(await Promise.all(["a.jpg", "b.jpg"].map(pickPhoto)));
    list.setPictureConsumer(createList([stored]));
    expect(list.getPictures().map((each) => list.isConsumed(each))).toEqual([true, false]);
  });

  it("takes its consumer's pictures once, and from then on only marks them", () => {
    const [list, consumer] = [createList(), createList([a, b])];
    list.setPictureConsumer(consumer, true);
    consumer.setValues([b, c]);
    list.validate();

    expect(list.getPictures()).toEqual([a, b]);
    expect(list.getComponent(0)?.hasClass("consumed")).toBe(false);
    expect(list.getComponent(1)?.element.matches(".consumed.rotation-90")).toBe(true);
  });

  it("hands over some selected pictures, or of all those that are missing", () => {
    setMessages({ "qem.media.addToPicureConsumer.addAll": "All ({0})" });
    const [list, consumer] = [createList([a, b, c]), createList()];
    const button = new AddToPictureConsumerButton();
    button.setPictureList(list);
    expect(() => button.getAction()?.execute()).toThrow("No picture consumer defined");
    list.setPictureConsumer(consumer);

    list.setSelectedValues([b]);
    button.element.click();
    expect(consumer.getPictures()).toEqual([b]);
    expect(list.getSelectionCount()).toBe(0);

    const apply = vi.spyOn(consumer, "applyPictures");
    for (const expected of [[a, c], list.getPictures()]) {
      expect(button.getAction()?.getName()).toBe(`All (${expected.length})`);
      button.element.click();
      expect(apply).toHaveBeenLastCalledWith(expected);
    }
    list.setSelectedValues([b]);
    list.getAction("addAllPicturesToConsumer")?.execute();
    expect(apply).toHaveBeenLastCalledWith([b]);
    consumer.removeValues([c]);
    expect(button.getAction()?.getName()).toBe("All (1)");
    list.selectAll();
    button.element.click();
    expect(apply).toHaveBeenLastCalledWith([c]);
  });

  it.each([
    ["in the order in which they came, while it is unsorted", "ADDED_TO_LIST_INV", {}, [a, b, c]],
    ["as it shows them, once it is sorted", "NAME_INV", {}, [b, a, c]],
    ["from the oldest on", "EXIF_DATE_INV", { newestFirst: "true" }, [a, c, b]],
  ] as const)("hands photos over %s", (_, order, data, expected) => {
    const [list, consumer] = [createList([a, b, c], data), createList()];
    list.setSortOrder(PictureListSortOrder[order]);
    list.setPictureConsumer(consumer);
    list.getAction("addAllPicturesToConsumer")?.execute();
    expect(consumer.getPictures()).toEqual(expected);
  });
});
