import { TestBed } from "@angular/core/testing";
import { BehaviorSubject } from "rxjs";
import { beforeEach, describe, expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { Composition } from "@/composer/composition/Composition";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { bookDefinition, createProject, photo } from "@/composer/testing/projects";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { Signal } from "@/zirca/Signal";
import { Composer3Service } from "../composer3/core/Composer3Service";
import { createService } from "../composer3/leftMenu/testing/services";
import { stub } from "../testing/stub";
import { PhotosManagerService } from "./photosManager/PhotosManagerService";
import { SimpleBookService } from "./service/SimpleBookService";
import { HighlightedElementClass, TutorialService } from "./tutorial/TutorialService";

it.each([
  ["a new picture", "ec", "e|bcd"],
  ["one from the pages, which keep it", "c", "c|bcd"],
  ["the new one of several", "cbe", "e|bcd"],
])("an emptied cover takes %s", (_, chosen, expected) => {
  const compositionSnapshot = createProject().getComposition();
  const composition = new BehaviorSubject<Composition | null>(compositionSnapshot);
  const photos = createService(PhotosManagerService, { composition, compositionSnapshot });
  const add = (ids: string) => photos.addPictures([...ids].map((id) => photo(id)));
  const read = () =>
    [photos.coverPictures, photos.pictures]
      .map((group) => group.map((picture) => picture.getId()).join(""))
      .join("|");
  add("abcd");
  expect(read()).toBe("a|bcd");
  photos.deletePictureFromCover(photos.coverPictures[0]);
  add(chosen);
  expect(read()).toBe(expected);
});

it("tells the last price alone, and after what went wrong", () => {
  const onOptionChange = new Signal<CompositionCartItem>();
  const item = stub<CompositionCartItem>({ onOptionChange });
  const books = createService(SimpleBookService, { getActiveCartItem: () => item });
  const toaster = TestBed.inject(ToasterService);
  const failure = toaster.showFailureToast("11 photos are left out");
  books.showUpgradeNotification(12, 30.95);
  onOptionChange.emit(item);
  books.showUpgradeNotification(24, 36.95);
  expect(toaster.getActiveToast()).toBe(failure);
  expect(toaster.queuedToastsCount).toBe(1);
  toaster.closeAllToasts();
});

describe("filling a book with one picture a page", () => {
  const steps = [4, 6, 8];

  async function fill(changes: object, ...batches: string[]) {
    const definition = { ...bookDefinition(), template: "simplebook", merged: false, ...changes };
    const project = createProject(definition, { pages: "4" });
    const item = stub<CompositionCartItem>({
      getProject: async () => project,
      getOptions: () => ({ pagecount: project.getOptions()["pages"] }),
    });
    const composer3 = stub<Composer3Service>({
      getSortedValidItemCounts: () => steps,
      setItemCountToNeeded: async (_item, needed) => {
        const step = steps.find((count) => count >= needed) ?? 8;
        project.convert(definition, project.getSettings().setOptions({ pages: String(step) }));
        return step;
      },
    });
    TestBed.resetTestingModule().configureTestingModule({
      providers: [{ provide: Composer3Service, useValue: composer3 }],
    });
    for (const batch of batches) {
      await TestBed.inject(SimpleBookService).addSinglePicturePages(
        item,
        [...batch].map((id) => photo(id)),
      );
    }
    return project
      .getComposition()
      .getPages()
      .map((page) => page.getPictures()[0]?.getId() ?? "-")
      .join("");
  }

  it.each([
    ["begins on the cover", {}, ["abc"], "abc--"],
    ["grows by the step that is needed", {}, ["abcd", "ef"], "abcdef-"],
    [
      "counts a blank inside of the cover",
      { designableInnerFrontCover: false },
      ["abcde"],
      "abcde-",
    ],
    [
      "keeps a fixed last page at the end",
      { merged: true, designableInnerFrontCover: false, designableInnerBackCover: false },
      ["abcde", "fg"],
      "abcdfge",
    ],
  ])("%s", async (_, changes, batches, expected) => {
    expect(await fill(changes, ...batches)).toBe(expected);
  });
});

describe("a step of a tour", () => {
  let tutorial: TutorialService;

  beforeEach(() => {
    tutorial = TestBed.inject(TutorialService);
    tutorial.tutorialActive = true;
  });

  it("ends by a press that comes before its bubble", async () => {
    const highlightedElement = document.createElement("div");
    const step = tutorial.showTutorialForElement({ highlightedElement, tutorialText: "Hello" });
    expect(highlightedElement.classList).toContain(HighlightedElementClass);
    document.body.dispatchEvent(new PointerEvent("pointerdown", { clientX: 50, clientY: 50 }));
    await step;
    expect(highlightedElement.classList).not.toContain(HighlightedElementClass);
  });

  it("is read out, keeps the keys to its element, and ends by one of them", async () => {
    const main = document.createElement("main");
    main.innerHTML = "<button>Menu</button><div><input type=text><button></button></div>";
    document.body.append(main);
    const highlightedElement = main.querySelector("div")!;
    const [field, button] = highlightedElement.children;
    const step = tutorial.showTutorialForElement({ highlightedElement, tutorialText: "Hello" });
    await expect.poll(() => document.activeElement?.ariaLabel).toBe("Hello");
    await userEvent.keyboard("{Tab}A title{Tab}");
    expect([document.activeElement, (field as HTMLInputElement).value]).toEqual([
      button,
      "A title",
    ]);
    await userEvent.keyboard("{Tab}");
    expect(document.activeElement).toBe(field);
    await userEvent.keyboard("{Enter}");
    await step;
    expect(tutorial.tutorialActive).toBe(true);
    main.remove();
  });

  it("takes the others along when the tour is skipped", async () => {
    const highlightedElement = document.body;
    const step = tutorial.showTutorialForElement({ highlightedElement, tutorialText: "Hello" });
    await userEvent.click(page.getByRole("button", { name: /skip/ }));
    await step;
    expect(tutorial.tutorialActive).toBe(false);
  });
});
