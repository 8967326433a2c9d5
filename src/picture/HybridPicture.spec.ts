import { expect, it, vi } from "vitest";
import { Cropping } from "./Cropping";
import { EditablePicture } from "./EditablePicture";
import { HybridPicture } from "./HybridPicture";
import { RemotePicture } from "./RemotePicture";
import { Thumbnails } from "./Thumbnails";

const create = (id: string, width = 40, height = 30) => {
  const thumbnails = new Thumbnails([{ size: 10, url: "" }]);
  return new RemotePicture(id, id, "", width, height, 1, new Date(0), "image/png", thumbnails);
};

it("is the server's picture to all but those who draw it", () => {
  const hybrid = new HybridPicture(create("local"), create("server"));
  expect([hybrid.getId(), hybrid.getLocalId()]).toEqual(["server", "local"]);
  expect([hybrid.getCacheId(), hybrid.toJSON()]).toMatchObject([
    "remote-picture:local",
    { id: "server" },
  ]);
  const outer = new EditablePicture(hybrid);
  expect(outer.getWrappedPicture()).toBe(hybrid.getRemotePicture());
  expect(outer.getPictureById("local")).toBe(hybrid.getLocalPicture());
  expect(outer.getPictureById("other")).toBeNull();
});

it.each([
  ["local", "onDelete", "server"],
  ["local", "onChange", "local"],
  ["server", "onDelete", "local"],
  ["server", "onChange", "local"],
] as const)("the %s side's %s leaves the %s picture to its holders", (side, event, expected) => {
  const sides = { local: create("local"), server: create("server") };
  const holder = new EditablePicture(new HybridPicture(sides.local, sides.server));
  sides[side][event].emit(sides[side]);
  expect(holder.getOriginal()).toBe(sides[expected]);
});

it("is as large in its place as it was taken, until its file is gone", () => {
  const [photo, copy] = [create("local", 4000, 3000), create("server", 400, 300)];
  const placed = new EditablePicture(photo, new Cropping(0.5, 0.5, 0.5, 0.5));
  const describe = () => [placed.getWidth(), placed.getHeight(true), placed.getCacheId()];
  const [before, changes] = [describe(), vi.fn()];
  placed.onSourceChange.connect(changes);
  photo.replace(new HybridPicture(photo, copy));
  expect([placed.getId(), describe(), changes.mock.calls.length]).toEqual(["server", before, 0]);
  photo.onDelete.emit(photo);
  expect([placed.getWidth(), changes.mock.calls.length]).toEqual([200, 1]);
});
