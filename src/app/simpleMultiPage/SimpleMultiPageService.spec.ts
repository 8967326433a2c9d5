import { TestBed } from "@angular/core/testing";
import { afterEach, expect, it, vi } from "vitest";
import { ColorBackground } from "@/composer/composition/background/ColorBackground";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { photo, recordHistory } from "@/composer/testing/projects";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import type { ToastRef } from "@/vrx-ui/toast/ToastRef";
import { createItem, idleNeighbours } from "../composer3/testing/items";
import { createApp, useShop } from "../testing/application";
import { stub } from "../testing/stub";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { SimpleMultiPageService } from "./SimpleMultiPageService";

/** Sets of 4, 8 or 12. */
const CARDS = 1002;

useShop();
afterEach(() => void TestBed.resetTestingModule());

/** Pictures are letters, and an empty card is a dot. */
async function open(letters: string, item = createItem(CARDS)) {
  const toast = vi.fn(() => stub<ToastRef>({ close: async () => {} }));
  TestBed.configureTestingModule({
    providers: [
      idleNeighbours,
      { provide: VistrelXApp, useValue: createApp() },
      {
        provide: ToasterService,
        useValue: stub<ToasterService>({ showSimpleMessageToast: toast, showFailureToast: toast }),
      },
    ],
  });
  const service = TestBed.inject(SimpleMultiPageService);
  const project = await item.getProject();
  const add = (more: string) =>
    service.placePictures(
      item,
      [...more].map((id) => photo(id)),
    );
  await add(letters);
  const cards = () =>
    project
      .getComposition()
      .getPictureElements()
      .map((element) => element.getPicture()?.getId() ?? ".")
      .join("");
  return { service, item, project, add, cards, toast, history: recordHistory(project) };
}

it.each([
  ["fill the free cards", "c", "abc.", 0],
  ["make the set grow", "cde", "abcde...", 1],
  ["beyond the largest set are left out", "cdefghijklmn", "abcdefghijkl", 1],
])("pictures %s, in one undo step", async (_, letters, expected, toasts) => {
  const { service, item, project, add, cards, toast, history } = await open("ab");
  const getPages = () => project.getComposition().getPages();
  const [first] = getPages();
  const layout = first.getLayoutGroup()!.getSuitableLayouts(first).at(-1)!;
  for (const page of getPages()) layout.apply(page.setBackground(new ColorBackground("#fc0")));
  await add(letters);
  expect([cards(), service.getItemCount(item), toast.mock.calls.length]).toEqual([
    expected,
    expected.length,
    toasts,
  ]);
  // Later cards look like the others.
  expect(new Set(getPages().map((page) => page.getLayoutId()))).toEqual(new Set([layout.getId()]));
  expect(getPages().every((page) => page.getBackground())).toBe(true);
  history.undo();
  expect([cards(), service.getItemCount(item)]).toEqual(["ab..", 4]);
});

it("pictures beyond a set that is sold in one size are left out, too", async () => {
  const cardSets = createItem(CARDS).getProduct().toObject();
  const product = qem.portfolio.Product.fromObject({ ...cardSets, options: [] });
  const { cards, toast } = await open("abcdef", new CompositionCartItem(0, product));
  expect([cards(), toast.mock.calls.length]).toEqual(["abcd", 1]);
});

it("deleting counts filled cards only, and frees their places at the end", async () => {
  const { service, item, project, cards, history } = await open("abcd");
  project.getComposition().getPictureElements()[0].setPicture(null);
  history.commit();
  const marker = history.mark();
  await service.clearViewsAndMoveToEnd(item, [1]);
  history.commit();
  expect(cards()).toBe(".bd.");
  history.rollback(marker);
  expect(cards()).toBe(".bcd");
});
