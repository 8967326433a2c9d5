/*
 * Checks which address each router picks for definitions, pictures, product views and effect
 * groups. The same requests run against three shared configurations: an empty one that leads to
 * the platform server, one with repositories on a content server, and one with a mirror. Later
 * tests cover unknown repositories and configurations that are refused, which must leave the
 * earlier settings in place.
 */
import { describe, expect, it, vi } from "vitest";
import { setBaseUrl } from "../core/urls";
import { CloudResourceConfiguration } from "./cloud";
import { DecoEffectGroupRouter, ImageRouter, JsonRouter, ViewImageRouter } from "./routers";

const baseUri = "https://content.example/store";
const cdnBaseUri = "https://cdn.example/";
/**
 * Cliparts are not switched on for this branch, so requests for them are expected to go to the
 * platform server.
 */
const branches = [{ name: "may", backgrounds: true, decoeffects: true, layouts: true }];
const repositories = [{ name: "ALL", active: "may", branches }];

/**
 * The given settings are spread last and so replace the empty repositories. The check inside stops
 * a test at once if its own configuration is refused.
 */
const configured = (configuration: object) => {
  const cloud = new CloudResourceConfiguration();
  expect(cloud.initialize({ baseUri, repositories: [], ...configuration })).toBe(true);
  return cloud;
};

const platform = new CloudResourceConfiguration();
const cloud = configured({ repositories, decoEffectGroups: true });
/**
 * Without repositories nothing is found on the content server, which leaves the mirror as the next
 * choice.
 */
const mirror = configured({ cdnBaseUri, deliverProductViewsViaCDN: true });

/**
 * The query matters: it stays in the address of a picture but is cut from that of a definition,
 * where .json ends the path.
 */
const background = "qem:/resources/ALL/backgrounds/sea?tone=2";

it.each([
  ["the platform server", platform, "layouts/a", "qem:/resources/ALL/layouts/a", true],
  ["the content server", cloud, "layouts/a?b=1", `${baseUri}/ALL/may/layouts/a.json`, false],
  [
    "the platform server what that lacks",
    cloud,
    "cliparts/a",
    "qem:/resources/ALL/cliparts/a",
    true,
  ],
  ["the mirror", mirror, "layouts/a", `${cdnBaseUri}qem/vrx/resources/ALL/layouts/a`, true],
])("asks for a definition from %s", (_, configuration, path, uri, withCredentials) => {
  // Credentials are expected for the platform server and its mirror, not for the content server.
  const route = new JsonRouter(configuration).route(`qem:/resources/ALL/${path}`);
  expect(route).toEqual({ uri, withCredentials });
});

describe("a picture", () => {
  const encoded = encodeURIComponent(background);

  // All cases ask for size 256. The tile still gets 512, the one size used for effects on the
  // content server, and png instead of the jpg of backgrounds.
  it.each([
    ["the content server", cloud, background, `${baseUri}/ALL/may/backgrounds/sea?tone=2_256.jpg`],
    [
      "the content server as a tile",
      cloud,
      "qem:/resources/ALL/decoeffects/wood/overlay/NW",
      `${baseUri}/ALL/may/decoeffects/wood/overlay/NW_512.png`,
    ],
    [
      "the mirror",
      mirror,
      background,
      `${cdnBaseUri}qem/vrx/resourceImage?uri=${encoded}&size=256`,
    ],
    [
      "the platform server",
      platform,
      background,
      `https://shop.example/qem/vrx/resourceImage?uri=${encoded}&size=256`,
    ],
  ])("comes from %s", (_, configuration, uri, expected) => {
    // The base URL is shared by the whole module, so it is set before routing. A host other than
    // the page's makes the platform server's picture cross-origin.
    setBaseUrl("https://shop.example/");
    const route = new ImageRouter(configuration).route(uri, 256);
    expect(route).toMatchObject({ imageUri: expected, isCrossOrigin: true });
  });

  it("of the page's own origin needs no permission", () => {
    setBaseUrl(`${location.origin}/`);
    // The fallback skips the content server even where this configuration would lead there.
    const { isCrossOrigin } = new ImageRouter(cloud).fallbackRoute(background, 256);
    expect(isCrossOrigin).toBe(false);
  });

  it("of a product's view comes from the mirror where that is wanted", () => {
    const path = "/qem/view/1.png";
    expect(new ViewImageRouter(mirror).route(path).imageUri).toBe(`${cdnBaseUri}qem/view/1.png`);
    // A mirror alone is not enough: without deliverProductViewsViaCDN the view stays with the
    // page's server.
    const direct = new ViewImageRouter(configured({ cdnBaseUri })).route(path).imageUri;
    expect(direct).toBe(`${location.origin}/qem/view/1.png`);
  });
});

// For groups the mirror is asked before the content server, the reverse of the order for
// definitions and pictures.
it.each([
  ["platform server", platform, "qem/vrx/resources/decoEffectGroup/wood"],
  ["content server", cloud, `${baseUri}/decoEffectGroup/wood.json`],
  ["mirror", mirror, `${cdnBaseUri}qem/vrx/resources/decoEffectGroup/wood`],
])("asks the %s for a group of effects", (_, configuration, uri) => {
  expect(new DecoEffectGroupRouter(configuration).route("wood").uri).toBe(uri);
});

it("has no address for a repository that is not configured", () => {
  // The cloud address is requested directly because route first asks whether the resource is in
  // the cloud and may choose another server.
  const request = cloud.resourceRequest("qem:/resources/OLD/layouts/a");
  expect(() => new JsonRouter(cloud).createCloudUrl(request)).toThrow(
    "No repository in the configuration matches the determined repository OLD in the source uri: qem:/resources/OLD/layouts/a",
  );
});

it("knows the addresses of both content services", () => {
  const both = configured({ cdnBaseUri });
  const urls = [`${baseUri}/a`, `${cdnBaseUri}b`, "https://shop.example/c"];
  expect(urls.map((url) => both.isCloudUri(url))).toEqual([true, true, false]);
  expect(platform.isCloudUri(urls[0]!)).toBe(false);
});

describe("a configuration is refused", () => {
  const repository = (record: object) => ({ baseUri, repositories: [record] });

  // Each record breaks one rule and names the warning it must cause. The one with a numeric
  // cdnBaseUri also lacks a baseUri, so it fixes which check comes first.
  it.each([
    [undefined, "configuration must be set"],
    ["text", "configuration must be of type Object"],
    [{ cdnBaseUri: 1 }, "cdnBaseUri must be of type string"],
    [{ cdnBaseUri }, "configuration must have a baseUri"],
    [{ baseUri: 1 }, "baseUri must be of type string"],
    [{ baseUri }, "configuration must have a repository property"],
    [{ baseUri, repositories: "ALL" }, "repositories must be of type Object"],
    [repository({ active: "a" }), "repositories must have a name property"],
    [repository({ name: "a" }), "repositories must have an active property"],
    [repository({ name: "a", active: "a", branches: [{}] }), "branch must have a name property"],
    [
      repository({ name: "a", active: "a", branches: [{ name: "a", layouts: "yes" }] }),
      "branch must have layouts property which is of type boolean",
    ],
  ])("%j", (configuration, warning) => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    // Starts from a valid configuration, so there is something to keep when the second initialize
    // returns false.
    const kept = configured({ repositories });
    expect(kept.initialize(configuration)).toBe(false);
    expect(warn).toHaveBeenCalledWith(warning);
    expect(kept.getBaseUri()).toBe(baseUri);
    warn.mockRestore();
  });
});
