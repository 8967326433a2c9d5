/*
 * Tests the album client against prepared server answers. The cases share the same helpers: one
 * queues an answer for a path below the albums address, the other builds the plain fields of an
 * item in album 7.
 */
import "../testing/late";
import { afterEach, expect, it } from "vitest";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { AlbumItem, MyPhotos } from ".";

useShop();
afterEach(clearFaults);

/**
 * Each answer serves one request, so a test must queue one before every call that is to reach the
 * server.
 */
const answer = (path: string, body: unknown, status = 200) =>
  addFault({ path: `qem/myphotos/albums${path}`, status, body, times: 1 });

const picture = {
  className: "nuvel.io.URLPicture",
  url: "a.jpg",
  dimension: { width: 3, height: 2 },
  mimeType: "image/jpeg",
};
const item = (id: number, title = "") => ({ id, albumId: 7, picture, title });

it("answers with the statistics that it has, and again with fresh ones", async () => {
  const photos = new MyPhotos();
  const counts: number[] = [];
  const ask = () =>
    photos.getAlbumStatistics(7, (each) => counts.push(each.get("albumItemsCount")));
  // The first pass has nothing stored and reports 1. The second reports the stored 1 and then the
  // fresh 2, which makes [1, 1, 2].
  for (const albumItemsCount of [1, 2]) {
    await answer("/7/statistics", { albumItemsCount });
    await ask();
  }
  expect(counts).toEqual([1, 1, 2]);
  await answer("/7/statistics", {}, 500);
  await expect(ask()).rejects.toThrow('Could not get album statistics for the album with id "7"');
});

it("follows its own updates and deletions", async () => {
  const photos = new MyPhotos();
  await answer("", [{ id: 7, headItem: item(2) }]);
  const [album] = await photos.getAlbums();
  await answer("/7/items", [item(1), item(2), item(3)]);
  await photos.getAlbumItems(7);

  await answer("/7/items/3", item(3, "Saved"));
  // The typed title goes out and the server's "Saved" comes back, so the check below shows that
  // the answer is what is kept.
  await photos.updateAlbumItem(AlbumItem.fromObject(item(3, "Typed")), () => {});
  // The server names item 3 as the new cover after item 2 is deleted.
  await answer("/7/items/2", 3);
  await photos.deleteAlbumItem(7, 2, () => {});
  expect(album.getHeadItem()?.get("title")).toBe("Saved");
  // No answer is queued here: the stored list, now without item 2, decides.
  await expect(photos.getAlbumItem(7, 2, () => {})).rejects.toThrow(
    'There is no album item with id "2" in the album with id "7"',
  );
});
