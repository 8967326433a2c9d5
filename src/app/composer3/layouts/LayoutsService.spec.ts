import { beforeAll, expect, it } from "vitest";
import { PageLayout } from "@/composer/composition/layout/PageLayout";
import { PageLayoutGroup } from "@/composer/composition/layout/PageLayoutGroup";
import { useTestFont } from "@/composer/testing/designs";
import { addPhotos, createProject, photo, recordHistory } from "@/composer/testing/projects";
import { createService } from "../leftMenu/testing/services";
import { LayoutsService } from "./LayoutsService";

beforeAll(() => useTestFont());

/** Two facing pages of two photos each. */
function open() {
  const project = createProject();
  const pages = project.getComposition().getPageGroup(1).getPages();
  for (const page of pages) addPhotos(page, photo("a"), photo("b"));
  const service = createService(LayoutsService);
  const layouts = service
    .getSuitableStandardLayouts(pages[0])
    .filter((layout) => !layout.isMultipage());
  return {
    service,
    pages,
    history: recordHistory(project),
    previews: service.getLayoutPreviews(layouts, pages[0], 205),
  };
}

it("automatic layouts are told apart by their own ids, and applied only where they are missing", () => {
  const { service, pages, history, previews } = open();
  const [page] = pages;
  const before = service.getSharedLayoutId([page]);
  const other = previews.filter(({ layoutId }) => layoutId !== before)[0];

  expect(service.applyLayout([page], other)).toBe(true);
  expect(service.applyLayout([page], other)).toBe(false);
  expect(service.getSharedLayoutId([page])).toBe(other.layoutId);
  expect(service.getSharedLayoutId(pages)).toBeNull();
  history.commit();
  history.undo();
  expect(service.getSharedLayoutId([page])).toBe(before);
});

it("of many pages a layout takes only those whose elements fill its places", () => {
  const { service, pages } = open();
  const [page, other] = pages;
  const getFitting = () => {
    const [layout] = service.getSuitableStandardLayouts(page);
    return service.getFittingPages(pages, service.getLayoutPreviews([layout], page, 205)[0]);
  };
  expect(getFitting()).toEqual(pages);
  addPhotos(other, photo("c"));
  expect(getFitting()).toEqual([page]);
  // An empty page would get an empty frame, and one of two texts would lose its place.
  page.getPictureElements()[0].remove();
  other.clear();
  expect(getFitting()).toEqual([page]);
  other.addTextElement();
  other.addTextElement();
  expect(getFitting()).toEqual([page]);
});

it("of all pages of a book, a designed layout takes only covers or only the others", () => {
  const { service, pages } = open();
  const cover = pages[0].getComposition().getCoverPage()!;
  addPhotos(cover, photo("a"), photo("b"));
  const getFitting = (designed: boolean) => {
    const [layout] = service.getSuitableStandardLayouts(cover) as PageLayout[];
    const json = layout.toJSON();
    const group = new PageLayoutGroup("group", [PageLayout.fromJSON({ ...json, designed })]);
    const [preview] = service.getLayoutPreviews(group.getLayouts(), cover, 205);
    return service.getFittingPages([...pages, cover], preview);
  };
  expect(getFitting(false)).toEqual([...pages, cover]);
  expect(getFitting(true)).toEqual(pages);
  // Most of its pages are blank.
  pages[0].addTextElement();
  expect(service.putTypicalFirst(cover.getComposition().getPages())[0]).toBe(pages[1]);
});
