import "@/locales/fr";
import { beforeAll, expect, it, onTestFinished, vi } from "vitest";
import { openLiveRegion } from "../../services/liveRegion";
import { type CanvasContent, CanvasNews } from "./CanvasNews";

beforeAll(() => nuvel.setMessages(nuvel.localizedMessages["fr"]!));

const [photo, text] = [{}, {}];

/** A canvas with a photo on its second page. */
function watch() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let content: CanvasContent = {
    page: "Janvier",
    photos: ["a.jpg"],
    texts: 0,
    stickers: 0,
    selected: [],
    selectedName: "",
    lastStep: null,
    canRedo: false,
  };
  const news = new CanvasNews(() => content);
  /** Returns what is said of it. */
  const change = (...changes: Partial<CanvasContent>[]) => {
    openLiveRegion().replaceChildren();
    for (const each of changes) {
      content = { ...content, ...each };
      news.update();
    }
    vi.advanceTimersByTime(400);
    return openLiveRegion().textContent;
  };
  expect(change({})).toBe("");
  return change;
}

it.each<[string, Partial<CanvasContent>[], string]>([
  [
    "a photo that arrives and is selected",
    [{ photos: ["a.jpg", "b.jpg"] }, { selected: [photo], selectedName: "photo b.jpg" }],
    "Photos ajoutées\u00a0: 1. Sélection\u00a0: photo b.jpg",
  ],
  ["the same photo once more", [{ photos: ["a.jpg", "a.jpg"] }], "Photos ajoutées\u00a0: 1"],
  [
    "a photo in the place of another",
    [{ photos: ["b.jpg"] }],
    "Photos ajoutées\u00a0: 1. Photos retirées\u00a0: 1",
  ],
  ["photos in another order", [{ photos: ["a.jpg"] }], ""],
  ["the next page", [{ page: "Février" }], "Février"],
  ["a way back to where there are no pages", [{ page: "" }], ""],
  ["several elements", [{ selected: [photo, text] }], "Sélection\u00a0: 2 éléments"],
])("tells of %s", (_, changes, said) => {
  expect(watch()(...changes)).toBe(said);
});

it("tells steps back and forward from new ones", () => {
  const change = watch();
  const [first, second, third] = [{}, {}, {}];
  expect(change({ lastStep: first, texts: 1 })).toBe("Textes ajoutés\u00a0: 1");
  expect(change({ lastStep: second })).toBe("");
  expect(change({ lastStep: first, canRedo: true })).toBe("Action annulée");
  expect(change({ lastStep: null, texts: 0 })).toBe("Action annulée. Textes retirés\u00a0: 1");
  expect(change({ lastStep: first, texts: 1 })).toBe("Action rétablie. Textes ajoutés\u00a0: 1");
  expect(change({ lastStep: third, canRedo: false })).toBe("");
  expect(change({ lastStep: null })).toBe("");
});

it("tells that nothing is selected any more only when that is all", () => {
  const change = watch();
  change({ selected: [photo] });
  expect(change({ selected: [] })).toBe("Plus rien n’est sélectionné");
  change({ selected: [photo] });
  expect(change({ selected: [], photos: [] })).toBe("Photos retirées\u00a0: 1");
});
