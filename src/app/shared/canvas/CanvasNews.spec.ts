import "@/locales/fr";
import { beforeAll, expect, it, onTestFinished, vi } from "vitest";
import { openLiveRegion } from "../../services/liveRegion";
import { type CanvasContent, CanvasNews } from "./CanvasNews";

beforeAll(() => nuvel.setMessages(nuvel.localizedMessages["fr"]!));

function place(x: number, y: number, width = 80, height = 60, degrees = 0) {
  return {
    getX: () => x,
    getY: () => y,
    getWidth: () => width,
    getHeight: () => height,
    getRotation: () => (degrees * Math.PI) / 180,
  };
}

const [photo, text] = [place(50, 40), place(90, 40)];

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
    photoRotation: 0,
    lastStep: null,
    canRedo: false,
  };
  const news = new CanvasNews(() => content);
  onTestFinished(() => news.end());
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

it("tells where a moved element has come to once its key is released", () => {
  const change = watch();
  const element = place(50, 40);
  const press = (type: string) => dispatchEvent(new KeyboardEvent(type, { key: "ArrowRight" }));
  change({ selected: [element] });

  press("keydown");
  Object.assign(element, place(51, 40));
  expect(change({})).toBe("");
  Object.assign(element, place(62.34, 40));
  expect(change({})).toBe("");
  press("keyup");
  expect(change()).toBe("Centre à 62,3 mm du bord gauche et à 40 mm du haut");

  Object.assign(element, place(62.34, 40, 100, 60, -15));
  expect(change({})).toBe("Taille\u00a0: 100\u00a0×\u00a060 mm. Angle\u00a0: 345°");

  expect(change({ photoRotation: Math.PI / 2 })).toBe(
    "Angle de la photo dans son cadre\u00a0: 90°",
  );

  change({ selected: [element, text] });
  Object.assign(element, place(62.34, 45, 100, 60, -15));
  expect(change({})).toBe("Éléments déplacés\u00a0: 1");
});
