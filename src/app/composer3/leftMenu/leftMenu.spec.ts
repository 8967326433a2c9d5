import { BehaviorSubject } from "rxjs";
import { expect, it, vi } from "vitest";
import { StickersService } from "../stickers/StickersService";
import { getGridSize } from "./gridSize";
import { createService } from "./testing/services";

it.each([
  [300, 3, 80],
  [204, 2, 78],
  [203, 1, 167],
  [0, 1, 78],
])("a panel of %i pixels has %i columns of %i", (width, columns, tileSize) => {
  expect(getGridSize(width, 12)).toEqual({ columns, tileSize });
});

it("design content is kept only from a successful load while online", async () => {
  const deviceOnlineStatus$ = new BehaviorSubject(false);
  const loadCategories = vi.fn().mockResolvedValue([]);
  const stickers = createService(StickersService, {}, { deviceOnlineStatus$, loadCategories });
  await stickers.getCategories();

  deviceOnlineStatus$.next(true);
  loadCategories.mockRejectedValueOnce(new Error("No answer"));
  await expect(stickers.getCategories()).rejects.toThrow("No answer");
  await Promise.all([stickers.getCategories(), stickers.getCategories()]);
  expect(loadCategories).toHaveBeenCalledTimes(3);

  deviceOnlineStatus$.next(false);
  deviceOnlineStatus$.next(true);
  await stickers.getCategories();
  expect(loadCategories).toHaveBeenCalledTimes(4);
});
