import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { stub } from "../testing/stub";
import { ClosablePanelService } from "./ClosablePanelService";
import { FirebaseAnalyticsService } from "./FirebaseAnalyticsService";
import { KeyInterceptorService } from "./keyboard/KeyInterceptorService";
import { LoaderService } from "./LoaderService";
import { ToasterService } from "./ToasterService";

describe("the stack of panels", () => {
  let panels: ClosablePanelService;
  let open: boolean[];

  class Panel {
    isOpened = true;
    close = vi.fn(() => {
      this.isOpened = false;
      panels.removePanel(this);
    });
    end(): "ended" {
      this.close();
      return "ended";
    }
  }
  const closeLast = () => panels.closeLastPanel() !== null;

  beforeEach(() => {
    panels = new ClosablePanelService(new KeyInterceptorService());
    open = [];
    panels.onPanelOpen$.subscribe((isOpen) => open.push(isOpen));
  });

  it("closes one after the other", () => {
    const [lower, closed, upper] = [new Panel(), new Panel(), new Panel()];
    for (const panel of [lower, closed, upper]) panels.pushPanel(panel);
    closed.isOpened = false;

    expect([closeLast(), upper.isOpened, lower.isOpened]).toEqual([true, false, true]);
    expect(upper.close).toHaveBeenCalledExactlyOnceWith(false);
    expect([closeLast(), lower.isOpened, closed.close.mock.calls.length]).toEqual([true, false, 0]);
    expect(open.at(-1)).toBe(false);
    expect(closeLast()).toBe(false);
  });

  it("closes nothing while it is blocked", () => {
    const panel = new Panel();
    panels.pushPanel(panel);
    panels.blocked = true;
    panels.closeAllPanels();
    expect([closeLast(), panels.hasOpenPanel]).toEqual([false, true]);
    panels.blocked = false;
    panels.closeAllPanels();
    expect([panel.isOpened, panels.hasOpenPanels()]).toEqual([false, false]);
  });
});

it("shows one loader over the newer editors, until everything is hidden", () => {
  const service = new LoaderService();
  const states: unknown[] = [];
  service.loaderListener.add((state) => states.push(state));
  const loader = () => document.querySelectorAll("#loading-screen");

  service.showC3Loader("Opening");
  service.showC3Loader("Saving");
  for (let i = 0; i < 2; i++) service.updateC3LoaderImage(new Image());
  expect([loader().length, loader()[0].textContent]).toEqual([1, "Saving"]);
  expect(loader()[0].querySelectorAll("img")).toHaveLength(1);
  service.showLoader();
  service.hideLoader();
  expect([loader().length, service.isVisible()]).toEqual([0, false]);
  expect(states).toEqual([{ show: true, message: "" }, { show: false }]);
});

it("adds to a notice while that is there, and else gives another", async () => {
  const toaster = new ToasterService(
    stub({ getToaster: () => new qem.notification.NuvelUiToaster() }),
  );
  const notices = () =>
    [...document.querySelectorAll("[role=alert]")].map((each) => each.textContent);
  const notice = await toaster.showSimpleToast("Saved.");
  await toaster.addToToast("The cart stays.");
  expect(notices()).toEqual(["Saved. The cart stays."]);
  (notice as nuvel.ui.Toast).hide();
  await expect.poll(notices).toEqual([]);
  await toaster.addToToast("So it is.");
  expect(notices()).toEqual(["So it is."]);
});

describe("the analytics", () => {
  const key = "vrx.firebaseAnalytics.active";
  const collect = vi.fn();
  const start = async (available: boolean) => {
    const runtime = {
      isFirebaseAvailable: async () => available,
      setAnalyticsCollectionEnabled: collect,
    };
    const service = new FirebaseAnalyticsService(stub(runtime));
    await new Promise((resolve) => service.onFirebaseInit$.subscribe(resolve));
    await Promise.resolve();
    return service;
  };
  afterEach(() => {
    localStorage.removeItem(key);
    collect.mockReset();
  });

  it("run until the user objects, and remember it", async () => {
    const service = await start(true);
    service.setActiveStatus(false);
    await start(true);
    expect(collect.mock.calls).toEqual([[true], [false], [false]]);
  });

  it("stay out of it where the container has none", async () => {
    const service = await start(false);
    service.setActiveStatus(false);
    expect([collect.mock.calls.length, localStorage.getItem(key)]).toEqual([0, null]);
  });
});
