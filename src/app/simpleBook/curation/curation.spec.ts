/*
 * Tests the parts of the curation that work without a device: filters, date spans, picture sizes,
 * the two stores and the queue of analyses. Most cases are tables of input and expected result.
 * The last test puts a stub in place of the native bridge, one that never answers, so that an
 * analysis stays running until it is cancelled.
 */
import { expect, it, vi } from "vitest";
import type { Asset, CurationBridge } from "@/picture/curationBridge";
import { Cancel, CancelToken } from "@/zirca/async";
import { stub } from "../../testing/stub";
import { formatDateSpan } from "./sdk/CurationDateFormatterPipe";
import { getFittedSize } from "./sdk/LoadAssetImagePipe";
import { Storyo } from "./sdk/Storyo";
import { CurationPictureStore } from "./service/CurationPictureStore";
import { CurationSettingsStore } from "./service/CurationSettingsStore";
import { defaultCurationSettings, filterEvents } from "./service/curationSettings";

// The events keep their order. A minimum of 60 lies above every count, yet the event with 50
// stays, because the upper bound holds the minimum at 40. With showAll, neither limit counts.
it.each([
  [{ productMinPhotos: 26 }, [30, 50]],
  [{ productMinPhotos: 60 }, [50]],
  [{ percentileFilterValue: 1 }, [20, 30, 10, 50]],
  [{ productMinPhotos: 60, showAll: true }, [20, 30, 10, 50]],
])("filters events by %o", (changes, expected) => {
  const events = [20, 30, 10, 50].map((pictureCount) => ({ pictureCount }));
  const filter = {
    ...defaultCurationSettings.eventFilters,
    percentileFilterValue: 0.5,
    productMinPhotosUpperBound: 40,
    ...changes,
  };
  expect(filterEvents(events, filter).map((event) => event.pictureCount)).toEqual(expected);
});

// Month and year are told once if both dates share them. An empty text makes an invalid date:
// without a start the end stands alone, without both the result is empty.
it.each([
  ["2024/8/3", "2024/8/3", "3 août 2024"],
  ["2024/8/3", "2024/8/17", "3 - 17 août 2024"],
  ["2024/7/3", "2024/8/3", "3 juillet - 3 août 2024"],
  ["2023/8/3", "2024/8/3", "3 août 2023 - 3 août 2024"],
  ["", "2024/8/3", "3 août 2024"],
  ["", "", ""],
])("tells the span from %s to %s", (start, end, text) => {
  expect(formatDateSpan(new Date(start), new Date(end), "fr-FR")).toBe(text);
});

// The result is the longer side of the picture in a box of 390 by 295. To trim, the box must be
// covered: 295 * 4 / 3 = 393.33 wide, or 390 / (3 / 4) = 520 high. To fit in, it must not be
// exceeded, which leaves 390 and 295.
it.each([
  [4 / 3, "trim", 393.33],
  [4 / 3, "fit-in", 390],
  [3 / 4, "trim", 520],
  [3 / 4, "fit-in", 295],
] as const)("sizes a picture of ratio %f for %s", (ratio, kind, size) => {
  expect(getFittedSize(ratio, kind, 390, 295)).toBeCloseTo(size, 1);
});

it("fills partial settings up from the defaults", () => {
  // Must be stored before the store is created. "x" is no number, so the default is expected in
  // its place.
  localStorage.setItem(
    "curationSettings",
    '{"eventFilters":{"showAll":true,"productMinPhotos":"x"}}',
  );
  const eventFilters = { ...defaultCurationSettings.eventFilters, showAll: true };
  expect(new CurationSettingsStore().settings).toEqual({
    ...defaultCurationSettings,
    eventFilters,
  });
  // Later tests must not find these settings.
  localStorage.removeItem("curationSettings");
});

it("keeps what the customer has changed, and takes the rest from the next suggestion", () => {
  const store = new CurationPictureStore();
  const suggest = (...selection: boolean[]) => {
    store.pictures = selection.map((isSelected, index) => {
      // Each suggestion brings new objects, so the id is what links a picture to its earlier
      // choice.
      const asset = stub<Asset>({ vrimage: { id: String(index) } });
      return { isSelectable: true, isSelected, asset };
    });
  };
  suggest(true, true, false);
  store.pictures[0].isSelected = false;
  // Even a suggestion without pictures must not make the store forget the choice.
  suggest();
  suggest(true, false, true);
  expect(store.pictures.map(({ isSelected }) => isSelected)).toEqual([false, false, true]);
});

it("runs one analysis at a time, which only its own token cancels", async () => {
  const started: number[] = [];
  const cancelRequest = vi.fn();
  const sdk = new Storyo(
    stub<CurationBridge["storyoCuration"]>({
      cancelRequest,
      // Notes the start and never answers; void drops the number that push returns.
      getCollectionsById: (ids) => void started.push(...ids),
      getPhotoBookForCollections: () => {},
    }),
  );
  // Three analyses are requested. The third needs no handle, as it shows up in the list of those
  // started.
  const [first, second] = [1, 2, 3].map((id) => {
    const { token, cancel } = CancelToken.source();
    const range = { minPictures: 1, maxPictures: 9 };
    const analysis = sdk.getCurationAnalysisResults(
      [id],
      defaultCurationSettings,
      range,
      () => {},
      token,
    );
    // Turns the rejection into a value at once, so that it doesn't count as unhandled before it is
    // awaited.
    return { cancel, failure: analysis.catch((reason) => reason) };
  });
  second.cancel();
  await expect.poll(() => started).toEqual([1]);
  // The second was still waiting, so its token has no request to cancel.
  expect(cancelRequest).not.toHaveBeenCalled();

  first.cancel();
  expect([await first.failure, await second.failure]).toEqual([
    expect.any(Cancel),
    expect.any(Cancel),
  ]);
  // The end of the first makes room, and the cancelled second is passed over.
  await expect.poll(() => started).toEqual([1, 3]);
  expect(cancelRequest).toHaveBeenCalledOnce();
});
