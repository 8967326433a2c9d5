/*
 * Tests the resource loader against the sample shop, largely by the requests that reach
 * `XMLHttpRequest.open`. It covers shared loads, remembered failures, the clearing of the cache
 * and the way from the content server back to the platform server. All tests but the last make a
 * loader of their own, so that nothing kept by one answers for another. The configuration of the
 * content server is shared, however, and must be put back by the test that changes it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { FatalError } from "@/nuvel/core/errors";
import { NotFoundError } from "../core/server-errors";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { cloudResourceConfiguration } from "./cloud";
import { Resources, resources } from "./loader";
import { PageLayoutInfo } from "./model/resource-info";

useShop();
/**
 * The spy passes the calls on, so real requests go out while their arguments are recorded.
 */
const open = vi.spyOn(XMLHttpRequest.prototype, "open");
const dots = "qem:/resources/SMP/backgrounds/pois";
const missing = "qem:/resources/SMP/backgrounds/none";

beforeEach(() => {
  open.mockClear();
});
afterEach(clearFaults);

it("asks once for what several callers want", async () => {
  const loader = new Resources();
  // Nothing is awaited between the two calls, so the second comes while the first is still under
  // way.
  const loads = [loader.loadBackground(dots), loader.loadBackground(dots)];
  expect(loader.isBackgroundLoaded(dots)).toBe(false);
  const [first, second] = await Promise.all(loads);
  expect(second).toBe(first);
  expect(await loader.loadBackground(dots)).toBe(first);
  expect(loader.getBackground(dots).getUri()).toBe(dots);
  expect(open).toHaveBeenCalledExactlyOnceWith(
    "GET",
    `${location.origin}/qem/vrx/resources/SMP/backgrounds/pois`,
  );
});

describe("what can't be loaded", () => {
  it("stays missing until the cache is cleared", async () => {
    const loader = new Resources();
    // The caller that started the load gets the request's own error; the one that joined it gets a
    // FatalError with that error as its cause.
    const [own, waiting] = await Promise.allSettled([
      loader.loadBackground(missing),
      loader.loadBackground(missing),
    ]);
    expect(own).toMatchObject({ reason: expect.any(NotFoundError) });
    const { reason } = waiting as PromiseRejectedResult;
    expect(reason).toBeInstanceOf(FatalError);
    expect(reason.message).toBe(`Unable to load resource ${missing}`);
    expect(reason.getCause()).toBeInstanceOf(NotFoundError);

    // Refused from memory: the count of one request below shows that this load didn't send
    // another.
    await expect(loader.loadBackground(missing)).rejects.toBeInstanceOf(NotFoundError);
    expect(() => loader.getBackground(missing)).toThrow(NotFoundError);
    expect(open).toHaveBeenCalledOnce();
    await loader.clearCache();
    await expect(loader.loadBackground(missing)).rejects.toBeInstanceOf(NotFoundError);
    // One request before the clearing and one after it, no matter whether `clearCache` or the load
    // that follows sends the second.
    expect(open).toHaveBeenCalledTimes(2);
  });

  it.each([
    ["for want of a connection", { drop: "before" }],
    ["because the server failed", { status: 502, body: "Bad gateway" }],
  ] as const)("%s is asked for again after a pause", async (_, fault) => {
    // Only `setTimeout` is faked, so the pause can be skipped while promises work as usual. This
    // has to precede the failing load, as a timer that is already set would stay a real one.
    vi.useFakeTimers({ toFake: ["setTimeout"] });
    const loader = new Resources();
    await addFault({ path: "qem/vrx/resources", ...fault });
    await expect(loader.loadBackground(dots)).rejects.toThrow();
    await expect(loader.loadBackground(dots)).rejects.toThrow();
    // The second attempt fell into the pause and failed without a request.
    expect(open).toHaveBeenCalledOnce();
    vi.advanceTimersByTime(10_000);
    vi.useRealTimers();
    expect((await loader.loadBackground(dots)).getUri()).toBe(dots);
  });
});

it("renews what it has, and takes no late answer of before", async () => {
  const loader = new Resources();
  const old = await loader.loadBackground(dots);
  // The delay keeps the clipart's answer out until the clearing has begun.
  await addFault({ path: "qem/vrx/resources/SMP/cliparts", delay: 200 });
  const late = loader.loadClipart("qem:/resources/SMP/cliparts/coeur");
  await loader.clearCache();
  // No new load is needed, because `clearCache` waits for its reloads; the background is there
  // again as another object.
  expect(loader.getBackground(dots)).not.toBe(old);
  const clipart = await late;
  // The caller got its clipart, but the answer went into the stores that had been replaced.
  expect(loader.isClipartLoaded(clipart.getUri())).toBe(false);
});

it("turns to the platform server for what the content server lacks", async () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const baseUri = `${location.origin}/qem/content`;
  // The branch claims to have backgrounds, so the loader starts at the content server, fails there
  // and goes on to the platform server. The four addresses below show this once for the background
  // and once for the group.
  const branches = [{ name: "may", backgrounds: true }];
  cloudResourceConfiguration.initialize({
    baseUri,
    repositories: [{ name: "SMP", active: "may", branches }],
    decoEffectGroups: true,
  });
  const loader = new Resources();
  expect((await loader.loadBackground(dots)).getUri()).toBe(dots);
  expect((await loader.loadDecoEffectGroup("filet")).getId()).toBe("filet");
  const urls = open.mock.calls.map(([, url]) => String(url).replace(location.origin, ""));
  expect(urls).toEqual([
    "/qem/content/SMP/may/backgrounds/pois.json",
    "/qem/vrx/resources/SMP/backgrounds/pois",
    "/qem/content/decoEffectGroup/filet.json",
    "/qem/vrx/resources/decoEffectGroup/filet",
  ]);
  // An invalid configuration would leave the previous one in place, so a valid one without
  // repositories and without `decoEffectGroups` takes over. Otherwise the next test would ask the
  // content server for its group first.
  cloudResourceConfiguration.initialize({ baseUri, repositories: [] });
  warn.mockRestore();
});

it("reads the shop's packages and effects", async () => {
  const theme = await resources.loadPackage("qem:/resources/SMP/packages/ocean-book");
  expect(theme.getName()).toBe("Océan");
  const layouts = theme.getResources("PAGELAYOUT") as readonly PageLayoutInfo[];
  // A set keeps the order of first appearance, so this also checks that the counts first turn up
  // in ascending order.
  expect([...new Set(layouts.map((info) => info.getPictureAreaCount()))]).toEqual([
    1, 2, 3, 4, 5, 6,
  ]);
  // A kind that the package lacks gives an empty list, not an error.
  expect(theme.getResources("CLIPART")).toEqual([]);

  const group = await resources.loadDecoEffectGroup("filet");
  const effect = group.getActiveEffect(40, 30)!;
  expect(group.indexOf(effect)).toBe(0);
  expect(effect.getHairline()?.getWidth()).toBe(0.5);
  expect(effect.getOverlay()).toBeNull();
});
