import "@/qem/testing/late";
import { expect, it } from "vitest";
import { type Box, createPicture, ProductId } from "../../testing/designs";
import { useShop } from "../../testing/shop";
import { EditorDriver, getBox } from "../testing/editor-driver";

useShop();

const createPictures = (count: number, width: number, height: number) =>
  Array.from({ length: count }, (_, i) => createPicture(`${i}`, width, height));

const getFrames = ({ page }: EditorDriver) => page.getPictureElements().map(getBox);

const overlap = ([ax, ay, aw, ah]: Box, [bx, by, bw, bh]: Box) =>
  Math.abs(ax - bx) < (aw + bw) / 2 && Math.abs(ay - by) < (ah + bh) / 2;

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

it("photos that come one after another stay, each in a frame of its own", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  for (const [count, name] of [[3], [4, "late"], [5, "later"]] as const) {
    driver.editor.applyPictures(name ? [createPicture(name)] : createPictures(3, 4000, 3000));
    await expect.poll(() => driver.editor.getPictures()).toHaveLength(count);
    const frames = getFrames(driver);
    expect(frames.flatMap((a, i) => frames.slice(i + 1).filter((b) => overlap(a, b)))).toEqual([]);
  }
});

it("photos without a frame are told of, and one more goes where the customer wants it", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(45, 4000, 3000));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(40);
  expect(driver.toasts).toEqual([nuvel.message("qem.composer.picturesLeft", 5)]);
  const frames = getFrames(driver);
  driver.editor.setSelectedElements([]);
  driver.editor.applyPictures([createPicture("late")]);
  await expect.poll(() => getFrames(driver)).toHaveLength(41);
  expect(getFrames(driver).slice(0, 40)).toEqual(frames);
});

it("a page that was arranged by hand stays so", async () => {
  const driver = await EditorDriver.open(ProductId.COLLAGE);
  driver.editor.applyPictures(createPictures(5, 4000, 3000));
  await expect.poll(() => driver.editor.getPictures()).toHaveLength(5);
  const [frame] = driver.page.getPictureElements();
  driver.editor.setSelectedElements([frame!]);
  driver.press([
    [frame!.getX(), frame!.getY()],
    [frame!.getX() + 40, frame!.getY() + 25],
  ])();
  const arranged = getFrames(driver);
  driver.editor.setSelectedElements([]);
  driver.editor.applyPictures(createPictures(2, 4000, 3000));
  await expect.poll(() => driver.page.getPictureElements()).toHaveLength(7);
  expect(getFrames(driver).slice(0, 5)).toEqual(arranged);
});
