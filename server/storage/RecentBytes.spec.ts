/*
 * Checks which entries RecentBytes gives up when its limit is exceeded.
 */
import { expect, it } from "vitest";
import { RecentBytes } from "./RecentBytes";

it("within its limit, what was asked for last is kept", () => {
  const recent = new RecentBytes(3);
  const kept = () => ["a", "b", "c", "large"].filter((key) => recent.get(key));
  for (const key of ["a", "b", "b"]) recent.set(key, new Uint8Array(1));
  recent.get("a");
  recent.set("c", new Uint8Array(2));
  // "b" counts once, so "c" makes 4 bytes of 3; "b" goes, being older than the re-read "a".
  expect(kept()).toEqual(["a", "c"]);
  recent.set("large", new Uint8Array(4));
  expect(kept()).toEqual([]);
});
