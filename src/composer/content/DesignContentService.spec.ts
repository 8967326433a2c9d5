import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { loadShop } from "@/picture/testing/olderLibraries";
import { Config } from "@/zirca/Config";
import { i18n } from "@/zirca/i18n";
import { useTestFont } from "../testing/designs";
import { addPhotos, createProject, photo } from "../testing/projects";
import { DesignContentService } from "./DesignContentService";

const { useShop, addFault, clearFaults } = await loadShop();
useShop();

const CONFIG = "designContent/config/99600055";
const ids = (items: readonly { getId(): string }[]) => items.map((item) => item.getId());

let service: DesignContentService;
beforeEach(() => {
  new Config("designContent").setString("serviceUrl", `${location.origin}/designContent`);
  i18n.setLocale("fr_FR");
  service = new DesignContentService();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await clearFaults();
});

it("asks once for all lists, and for the revision that the page's query names", async () => {
  const fetch = vi.spyOn(globalThis, "fetch");
  const page = location.href;
  history.replaceState(null, "", "?draftDesignContent&designContentRevision=a%26b");
  await Promise.all([service.getStickers(), service.getFrames(), service.getCategories()]).finally(
    () => history.replaceState(null, "", page),
  );
  await service.getBackgrounds();
  expect(
    fetch.mock.calls.map(([request]) => request instanceof Request && [request.url, request.cache]),
  ).toEqual([
    [`${location.origin}/${CONFIG}?designContentRevision=a%26b&draftMode=true`, "no-store"],
    [expect.stringMatching(/artifact\.json$/), "force-cache"],
  ]);
});

it("keeps a failure until it is reset, and what it has when an update fails", async () => {
  await addFault({ path: CONFIG, status: 503, times: 1 });
  await expect(service.getStickers()).rejects.toThrow("503");
  await expect(service.getFrames()).rejects.toThrow("503");
  service.reset();
  const stickers = await service.getStickers();
  expect(await service.update()).toBe(false);
  await addFault({ path: CONFIG, status: 503, times: 1 });
  await expect(service.update()).rejects.toThrow("503");
  expect(await service.getStickers()).toBe(stickers);
});

it("takes up newly published content, as far as it is meant for the locale", async () => {
  await service.getStickers();
  const sticker = (id: string, ...locales: string[]) => ({
    id,
    type: "Sticker",
    locales,
    url: "a.png",
    previewUrl: "a.png",
    originalSize: { width: 1, height: 1 },
  });
  const artifact = {
    designElements: {
      stickers: [sticker("all"), sticker("language", "fr"), sticker("region", "de", "fr-FR")],
    },
    categories: [
      {
        id: "a",
        translations: { de: "Feste", fr: "Fêtes" },
        content: { stickers: ["region", "gone", "all"] },
      },
      { id: "b", translations: {}, content: { stickers: ["language"], frames: null } },
    ],
  };
  const artifactUrl = `data:application/json,${encodeURIComponent(JSON.stringify(artifact))}`;
  await addFault({ path: CONFIG, status: 200, body: { designContent: { artifactUrl } } });

  expect(await service.update()).toBe(true);
  expect(ids(await service.getStickers())).toEqual(["all", "region"]);
  const categories = await service.getCategories();
  expect(categories.map((category) => ids(category.getStickers()))).toEqual([
    ["region", "all"],
    [],
  ]);
  expect(categories[0].getLocalizedName()).toBe("Fêtes");
});

it("dresses a page with a designed layout, and takes off what the one before has left", async () => {
  await useTestFont();
  const layouts = await service.getLayouts();
  const page = createProject().getComposition().getPage(1);
  const [picture] = addPhotos(page, photo("a"));
  const apply = (id: string) => {
    page.setLayoutGroup(layouts.getLayout(id).getLayoutGroup());
    return [
      picture.getFrame()?.getId(),
      ids(page.getStickerElements().map((element) => element.getSticker())),
    ];
  };
  expect(apply("carte-postale-paysage")).toEqual(["passe-partout", ["soleil"]]);
  expect(apply("grand-jour-paysage")).toEqual(["rond", []]);
  expect(layouts.getLayout("grand-jour").toJSON().layoutDefinition).toMatchObject({
    designed: true,
    background: { image: "rayures" },
  });
});
