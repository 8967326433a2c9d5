import { NavigationEnd } from "@angular/router";
import { Subject } from "rxjs";
import { afterEach, describe, expect, it, vi } from "vitest";
import { stub } from "../testing/stub";
import { vrxApp } from "../vrx/VistrelXApp";
import { FontLoader } from "./FontLoader";
import { MainApp } from "./MainApp";

afterEach(() => vi.restoreAllMocks());

describe("the main frame", () => {
  const create = (app: object) => {
    const events = new Subject<NavigationEnd>();
    const checkForInitialUpdate = vi.fn();
    const frame = new MainApp(
      stub({}),
      stub({
        runtime: "phone",
        platform: "android",
        preferences: { operationMode: "online" },
        addTrailingSlash: (url: string) => `${url}/`,
        ...app,
      }),
      stub({ checkForInitialUpdate }),
      stub({ events, initialNavigation: vi.fn() }),
    );
    frame.$onInit();
    const open = (url: string) => events.next(new NavigationEnd(1, url, "/elsewhere"));
    return { frame, open, checkForInitialUpdate };
  };

  it.each([
    ["/", [""]],
    ["/shop/product/12;optionPresets={a/b}", ["shop", "product", "12"]],
  ])("wears the segments of %s", (url, segments) => {
    const { frame, open } = create({});
    open(url);
    expect(frame.currentState).toEqual(segments);
  });

  it("hides the menu during the first update, and always in the web edition", () => {
    const { frame, open } = create({});
    open("/update/initialUpdate");
    expect(frame.hasSideNavigation()).toBe(false);
    open("/shop");
    expect(frame.hasSideNavigation()).toBe(true);
    expect(create({ platform: "lumora" }).frame.hasSideNavigation()).toBe(false);
  });

  it("asks for the first offline data where the phone works with them", () => {
    expect(create({}).checkForInitialUpdate).not.toHaveBeenCalled();
    const offline = create({ preferences: { operationMode: "offline" } });
    expect(offline.checkForInitialUpdate).toHaveBeenCalledOnce();
  });

  it.each([
    ["10.3.2", "ios-portrait-top-margin"],
    ["9.3", ""],
    ["11.0", ""],
  ])("on iOS %s has the margin %j", (OSVersion, expected) => {
    expect(create({ platform: "ios", OSVersion }).frame.iOSTopMarginClass).toBe(expected);
  });
});

describe("the operator's web fonts", () => {
  it("are registered once their list has come, but for the disabled ones", async () => {
    for (const level of ["debug", "error"] as const) vi.spyOn(console, level).mockReturnValue();
    vi.spyOn(vrxApp, "getBrandingValue").mockReturnValue(["Pacifico"]);
    const registered = new Set<string>();
    vi.spyOn(nuvel.fontRegistry, "filterFonts").mockReturnValue();
    vi.spyOn(nuvel.fontRegistry, "registerWebFont").mockImplementation((name, styleSheet) => {
      registered.add(`${name} from ${styleSheet}`);
    });
    const removed = vi.spyOn(nuvel.fontRegistry, "unregisterWebFont").mockReturnValue();
    const get = vi.spyOn(qem, "get").mockRejectedValueOnce(new Error("offline"));

    const loader = new FontLoader();
    const baseUrl = "https://shop.example/platform/";
    loader.baseUrl = baseUrl;
    await expect(get.mock.results[0]?.value).rejects.toThrow("offline");
    expect([...registered]).toEqual(["Roboto from "]);

    get.mockResolvedValue(["Lobster", "Pacifico"]);
    loader.baseUrl = baseUrl;
    await expect.poll(() => removed.mock.calls).toEqual([["Pacifico"]]);
    expect(registered).toContain(`Lobster from ${baseUrl}qem/webFonts/css`);
    const operatorScript = "https://shop.example/qem-opdata/scripts/fonts.js";
    expect(document.querySelector(`script[src="${operatorScript}"]`)).not.toBeNull();
  });
});
