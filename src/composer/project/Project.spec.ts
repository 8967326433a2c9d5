import { describe, expect, it } from "vitest";
import { URI } from "@/zirca/URI";
import { ColorBackground } from "../composition/background/ColorBackground";
import { addText, createSticker, useTestFont } from "../testing/designs";
import {
  addPhotos,
  bookDefinition,
  createProject,
  photo,
  recordHistory,
} from "../testing/projects";
import { Project, type ProjectJSON } from "./Project";

const stored = (project: Project): ProjectJSON => JSON.parse(JSON.stringify(project));
const design = (project: Project) => ({ ...stored(project).composition, lastModified: 0 });
const picturesByPage = (project: Project) =>
  project
    .getComposition()
    .getPages()
    .map((page) =>
      page
        .getPictureElements()
        .flatMap((element) => element.getPicture()?.getId() ?? [])
        .join(),
    );
const choose = (
  project: Project,
  options: Record<string, string>,
  definition = project.getProductDefinition(),
) => project.convert(definition, project.getSettings().setOptions(options));

function filledBook(): Project {
  const project = createProject();
  for (const [index, page] of project.getComposition().getPages().entries()) {
    addPhotos(page, photo(`${index}`));
    page.autoLayout();
  }
  return project;
}

describe("converting a project", () => {
  it.each([
    [{ pages: "6" }, ["0", "1", "2", "3", "4", "", ""], []],
    [{ pages: "2" }, ["0", "1", "2"], []],
    [{ cover: "linen" }, ["1", "2", "3", "4"], ["COVER_CONTENT_REMOVED"]],
  ])(
    "to %j carries the pictures over, and can be undone and redone",
    (options, pictures, changes) => {
      const project = filledBook();
      const history = recordHistory(project);
      const before = design(project);
      expect(choose(project, options)).toEqual(changes);
      history.commit();
      expect(picturesByPage(project)).toEqual(pictures);
      expect(project.getViewModels().getFirst("print").getViews().at(-1)?.getPages()).toContain(
        project.getComposition().getPages().at(-1),
      );
      history.undo();
      expect([design(project), project.getOptions()]).toEqual([before, {}]);
      history.redo();
      expect([picturesByPage(project), project.getOptions()]).toEqual([pictures, options]);
    },
  );

  it.each([
    ["an option that changes no page", {}, true],
    [
      "providers that an expression gives the same values",
      { pageLayoutProviders: [{ type: { $eval: "'single'" } }, { type: "double" }] },
      true,
    ],
    ["other providers", { pageLayoutProviders: [{ type: "single" }] }, false],
    ["pages that are no longer merged", { merged: false }, false],
    ["other spine bleeds", { spine: { outerBleedSize: 4 } }, false],
  ])("with %s keeps the composition: %j", (_, differences, isKept) => {
    const project = createProject();
    const composition = project.getComposition();
    choose(project, { paper: "matt" }, { ...bookDefinition(), ...differences });
    expect([project.getComposition() === composition, project.getOption("paper")]).toEqual([
      isKept,
      "matt",
    ]);
  });

  it.each([
    ["more pages", { pages: "6" }, {}],
    ["another cover", { cover: "linen" }, {}],
    ["wider pages", {}, { size: "300x150" }],
    ["other margins", {}, { pageLayoutProviders: [{ type: "single", margin: "20mm" }] }],
  ])("to %s leaves each page as its layout has it", (_, options, differences) => {
    const project = filledBook();
    project
      .getComposition()
      .getPage(1)
      .addPictures([photo("a"), photo("b")]);
    choose(project, options, { ...bookDefinition(), ...differences });
    const composition = project.getComposition();
    const getPlaces = () =>
      composition.getPages().map((page) =>
        page
          .getPageElements()
          .map((element) => `${element.getRotatedRectangle()}`)
          .sort(),
      );
    const places = getPlaces();
    composition.reapplyAutoLayout();
    expect(getPlaces()).toEqual(places);
  });

  it.each([
    [[1, 2, 3], 3],
    [[1, 2, 3, 4], 6],
  ])("to 6 pages, of which %j have a background, gives %i pages one", (painted, expected) => {
    const project = filledBook();
    for (const index of painted)
      project.getComposition().getPage(index).setBackground(new ColorBackground("red"));
    choose(project, { pages: "6" });
    const pages = project.getComposition().getPages();
    expect(pages.filter((page) => page.getBackground())).toHaveLength(expected);
  });

  it("to a linen cover and more pages at once lays out all pages", () => {
    const project = createProject();
    choose(project, { cover: "linen", pages: "10" });
    const groups = project
      .getComposition()
      .getPages()
      .map((page) => page.getLayoutGroupId());
    expect(groups).toEqual(Array(10).fill("single"));
  });

  it("to a linen cover tells once what that costs, and gives it back with the old cover", () => {
    const project = filledBook();
    const before = design(project);
    expect(choose(project, { cover: "linen" })).toEqual(["COVER_CONTENT_REMOVED"]);
    expect(choose(project, { cover: "linen", pages: "6" })).toEqual([]);
    expect(choose(project, {})).toEqual([]);
    expect(design(project)).toEqual(before);
  });

  it("to another format and back gives back the same design, unless it was edited there", async () => {
    await useTestFont();
    const sheet = (printSize: string) => ({ template: "simple", printSize }) as const;
    const project = createProject(sheet("400x300"));
    const turn = (size: string) => {
      choose(project, {}, sheet(size));
      return project.getComposition().getPage(0);
    };
    const page = project.getComposition().getPage(0);
    page.addStickerElement(createSticker()).setPosition(345, 270);
    addText(page, [200, 150, 380, 12], "Vacances chez Mamie Lucette en août");
    const before = design(project);
    turn("300x400");
    expect(turn("400x300")).toBe(page);
    expect(design(project)).toEqual(before);
    turn("300x400").getStickerElements()[0].setX(150);
    expect(turn("400x300").getStickerElements()[0].getX()).toBe(200);
  });

  it("to another format leaves a page as the customer has arranged it after a layout", () => {
    const sheet = { template: "simple", printSize: "400x300" } as const;
    const layouted = { ...sheet, printSize: "300x300", pageLayoutProviders: [{ type: "single" }] };
    const project = createProject(sheet);
    const getPage = () => project.getComposition().getPage(0);
    const getPlaces = () =>
      getPage()
        .getPictureElements()
        .map((element) => element.getX() / getPage().getWidth());
    for (const element of addPhotos(getPage(), photo("a"), photo("b")))
      element.setRectangle(90, 200, 50, 50);
    choose(project, {}, layouted);
    getPage().getPictureElements()[0].manuallyEdited().moveBy(20, 0);
    const places = getPlaces();
    choose(project, {}, sheet);
    expect(getPlaces()).toEqual(places.map((place) => expect.closeTo(place)));
  });

  it("does nothing for the same settings, and doesn't count as the first modification", () => {
    const project = createProject();
    project.resetLastModified();
    const viewModels = project.getViewModels();
    expect(project.setVariable("barcode", null).setLocale("FR_fr").getViewModels()).toBe(
      viewModels,
    );
    expect(project.setVariable("barcode", "1").getViewModels()).not.toBe(viewModels);
    expect(project.getLastModified()).toBe(0);
  });

  it("leaves it as it was when the definition is broken", () => {
    const project = filledBook();
    const before = stored(project);
    const definition = { ...bookDefinition(), size: { $eval: "1 +\n  option('format')" } };
    expect(() => choose(project, { pages: "8" }, definition)).toThrow(
      "Option 'format' not found at line 2 column 9",
    );
    expect(stored(project)).toEqual(before);
  });
});

it("undoing a new order of spreads is reported once, when all views can be built again", () => {
  const project = filledBook();
  const history = recordHistory(project);
  const [cover, first, second] = project.getComposition().getPageGroups();
  project.getComposition().rearrangePageGroups([cover, second, first], 0);
  history.commit();

  const shown: unknown[] = [];
  project.onChange.connect(() =>
    shown.push(project.getViewModels().getFirst("edit").getViews()[1].getPageGroups()[0]),
  );
  history.undo();
  history.redo();
  expect(shown.map((group) => [first, second].indexOf(group as typeof first))).toEqual([0, 1]);
});

it("a title can be undone, but is no modification", () => {
  const project = createProject();
  project.resetLastModified();
  const history = recordHistory(project);
  project.setTitle("Été");
  history.commit();
  expect([stored(project).data, project.getLastModified()]).toEqual([{ title: "Été" }, 0]);
  history.undo();
  expect(stored(project)).not.toHaveProperty("data");
});

describe("a stored project", () => {
  it("reads back equal, with its expressions and layouts", () => {
    const json = stored(filledBook().setVariable("gift", { to: "Léa" }));
    const project = Project.fromJSON(structuredClone(json));
    expect(stored(project)).toEqual(json);
    expect(json.productDefinition).toEqual(bookDefinition());
    expect(project.getComposition().getPage(1).getLayout()).not.toBeNull();
  });

  it("of older times gets its title, product type and base URI", () => {
    const { productDefinition, composition } = stored(createProject());
    const older = JSON.parse(
      JSON.stringify({
        productDefinition,
        composition: { ...composition, productType: null },
        title: "Été",
      }),
    );
    const project = Project.fromJSON(older, URI.fromString("https://store.example/7/"));
    expect(stored(project)).toMatchObject({
      productDefinition: { baseURI: "https://store.example/7/" },
      composition: { productType: "book" },
      data: { title: "Été" },
    });
  });

  it.each([
    "Array.from(['globalThis.hacked = 1'], Function)[0]()",
    "Object.assign(option.constructor.prototype, { hacked: 1 })",
    "locale.constructor.constructor('globalThis.hacked = 1')()",
  ])("runs no code from %s", ($eval) => {
    const json = stored(createProject());
    const project = Project.fromJSON({
      ...json,
      productDefinition: { ...json.productDefinition, logo: { $eval } },
    });
    expect(() => project.getViewModels()).toThrow(/not allowed at line 1 column \d+$/);
    expect(["hacked" in globalThis, "hacked" in createProject]).toEqual([false, false]);
  });
});
