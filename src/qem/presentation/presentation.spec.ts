import { afterEach, describe, expect, it, vi } from "vitest";
import { setLocale } from "@/nuvel/core/text/messages";
import type { LocalizedPresentationRecord, PresentationNodeRecord } from "../records/presentation";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { PresentationModel, PresentationTreeNode } from "./model";
import { PresentationImage, PresentationResource, PresentationVarImage } from "./resource";
import { PresentationResourceError, presentationService } from "./service";

useShop();
const open = vi.spyOn(XMLHttpRequest.prototype, "open");
afterEach(async () => {
  presentationService.clear();
  await clearFaults();
});

const image = (id: string, global = false): LocalizedPresentationRecord => ({
  c: { type: "IMAGE", id, global, url: id, maxWidth: 10, maxHeight: 10 },
});

describe("the resources for a choice", () => {
  const node = (value: string, resources: readonly LocalizedPresentationRecord[]) => ({
    productOptionName: "cover",
    productOptionValue: value,
    resources,
    children: [],
  });
  const record: PresentationNodeRecord = {
    resources: [image("root"), image("everywhere", true)],
    children: [node("hard", [image("hard")]), node("soft", [])],
  };
  const root = PresentationTreeNode.fromObject(record);

  it.each([
    ["hard", ["hard", "everywhere"]],
    ["soft", ["root", "everywhere"]],
    ["unknown", ["root", "everywhere"]],
  ])("%s are those of its node, then the global ones above", (cover, expected) => {
    const found = root.getPresentationResourcesByOptions({ cover });
    expect(found.map((resources) => resources.getResource()?.getId())).toEqual(expected);
  });
});

it("shows the picture of the locale, else the one for all", () => {
  const german = { de: image("german")["c"]!, ...image("all") };
  const model = PresentationModel.fromObject({
    metaData: {},
    rootNode: { resources: [german], children: [] },
  });
  expect(model.getMasterPresentationImage("de_AT")?.getId()).toBe("german");
  setLocale("fr_FR");
  expect(model.getMasterPresentationImage()?.getId()).toBe("all");
  expect(model.getMasterPresentationVideo()).toBeNull();
});

it("takes the nearest size that a variable picture has", () => {
  const record = { type: "VAR_IMAGE", global: false, mediumUrl: null } as const;
  const both = new PresentationVarImage({ ...record, smallUrl: "s", largeUrl: "l" });
  expect([both.getUrl("SMALL"), both.getUrl("MEDIUM"), both.getUrl("LARGE")]).toEqual([
    "s",
    "s",
    "l",
  ]);
  const large = new PresentationVarImage({ ...record, smallUrl: null, largeUrl: "l" });
  expect(large.getUrl("SMALL")).toBe("l");
  expect(() => both.getUrl("HUGE" as "LARGE")).toThrow("Unkown PresentationVarImageType: HUGE");
});

it("refuses resources that it doesn't know", () => {
  const record = { ...image("x")["c"]!, type: "HOLOGRAM" } as never;
  expect(() => PresentationResource.fromObject(record)).toThrow(
    "Unknown product presentation resource type: HOLOGRAM",
  );
});

describe("presentation models", () => {
  it("are loaded once, except from the server", async () => {
    open.mockClear();
    const first = presentationService.loadPresentationModel("canvas");
    const again = presentationService.loadPresentationModel("canvas");
    const model = await first;
    expect(await again).toBe(model);
    expect(await presentationService.loadPresentationModel("canvas")).toBe(model);
    expect(model.getMasterPresentationImage()).toBeInstanceOf(PresentationImage);
    expect(open).toHaveBeenCalledOnce();
    await presentationService.loadPresentationModel("canvas", true);
    expect(open).toHaveBeenCalledTimes(2);
  });

  it("may have been asked for earlier", async () => {
    const node = { resources: [], children: [] };
    presentationService.takeAnswer(
      "canvas",
      Promise.resolve({ metaData: { isEarly: true }, rootNode: node }),
    );
    presentationService.takeAnswer("category_books", Promise.reject(new Error("No answer")));
    const [canvas, books] = await Promise.all([
      presentationService.loadPresentationModel("canvas"),
      presentationService.loadPresentationModel("category_books"),
    ]);
    expect(canvas.getMetaData()).toEqual({ isEarly: true });
    expect(books.getMasterPresentationImage()).toBeInstanceOf(PresentationImage);
  });

  it("can be asked for again after a failure", async () => {
    await addFault({ path: "qem/presentationResources", status: 500, body: {} });
    const failure = presentationService.loadPresentationModel("canvas");
    await expect(failure).rejects.toBeInstanceOf(PresentationResourceError);
    await expect(presentationService.loadPresentationModel("canvas")).resolves.toBeDefined();
  });
});
