import { expect, it } from "vitest";
import { EditablePicture } from "./EditablePicture";
import { HybridPicture } from "./HybridPicture";
import { RemotePicture } from "./RemotePicture";
import { Thumbnails } from "./Thumbnails";

const create = (id: string) => {
  const thumbnails = new Thumbnails([{ size: 10, url: "" }]);
  return new RemotePicture(id, id, "", 40, 30, 1, new Date(0), "image/png", thumbnails);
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
