import { TestBed } from "@angular/core/testing";
import { BehaviorSubject } from "rxjs";
import { expect, it, vi } from "vitest";
import type { Composition } from "@/composer/composition/Composition";
import { addPicture, createPicture, createSheet } from "@/composer/testing/designs";
import type { LocalPicture } from "@/picture/LocalPicture";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { stub } from "../../testing/stub";
import { createService } from "../leftMenu/testing/services";
import { PictureManagerService } from "./PictureManagerService";

const file = (name: string) =>
  stub<LocalPicture>({
    getLocalId: () => name,
    getName: () => name,
    getCreationDate: () => new Date(0),
  });

function open() {
  const page = createSheet();
  const composition = new BehaviorSubject<Composition | null>(page.getComposition());
  const [addPicturesByDialog, completeAddPicturesProcess, showToast] = [vi.fn(), vi.fn(), vi.fn()];
  TestBed.overrideProvider(ToasterService, { useValue: { showToast } });
  const manager = createService(PictureManagerService, {
    composition,
    compositionSnapshot: page.getComposition(),
    addPicturesByDialog,
    completeAddPicturesProcess,
  });
  const choose = (...names: string[]) => {
    addPicturesByDialog.mockResolvedValue(names.map(file));
    return manager.addPicturesOnlyToManager();
  };
  const names = () => manager.pictures.map((picture) => picture.getName());
  return { manager, page, composition, choose, names, showToast, completeAddPicturesProcess };
}

it("new pictures go to the front, and known ones are only reported", async () => {
  const { manager, choose, names, showToast, completeAddPicturesProcess } = open();
  await choose("a", "b");
  manager.sortByAlphabet();
  await choose("b");
  expect([manager.sortedBy, showToast.mock.calls.length]).toEqual(["alphabet", 1]);
  await choose("c", "a", "d", "c");
  expect([manager.sortedBy, names()]).toEqual(["unsorted", ["d", "c", "a", "b"]]);
  expect(completeAddPicturesProcess).toHaveBeenCalledTimes(3);
});

it("names sort naturally without their endings; equal pictures keep their order when descending", async () => {
  const { manager, choose, names } = open();
  await choose("IMG_10.jpg", "IMG_31", "img_2.jpg", "IMG_4.png");
  manager.sortByAlphabet();
  const sorted = ["img_2.jpg", "IMG_4.png", "IMG_10.jpg", "IMG_31"];
  expect(names()).toEqual(sorted);
  manager.sortByDate(true);
  expect(names()).toEqual(sorted);
});

it("a picture stays after it has left the design, until the editor drops its item", () => {
  const { manager, page, composition, names } = open();
  const picture = createPicture(400, 300, "beach");
  addPicture(page, [50, 50, 40, 30], picture);
  addPicture(page, [150, 50, 40, 30], picture);
  manager.syncWithComposition();
  page.clear();
  manager.syncWithComposition();
  expect(names()).toEqual(["beach"]);
  composition.next(null);
  expect(names()).toEqual([]);
});
