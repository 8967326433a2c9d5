import { beforeEach, describe, expect, it, vi } from "vitest";
import { stub } from "../../testing/stub";
import { WorkflowService } from "./WorkflowService";

const navigateByUrl = vi.fn(async () => true);

function createService(screen: object = {}, device: "phone" | "tablet" | "desktop" = "tablet") {
  const location = { href: "", reload: vi.fn() };
  const page = { screen, location, addEventListener: vi.fn() };
  const service = new WorkflowService(
    stub(page),
    { device, platform: "android", OSVersion: "14" },
    { url: "/checkout/cart", navigateByUrl },
    { rename: vi.fn() },
  );
  service.addUserHandle = async (url) => `${url}?userHandleId=7`;
  return { service, page };
}

beforeEach(() => navigateByUrl.mockClear());

it.each([
  ["checkout.shipping", "checkout.payment", 1],
  ["checkout.summary", "checkout.address", -1],
  ["checkout", "checkout", 0],
  ["cart", "startPage", -1],
  ["productDetails", "composer", 1],
  ["startPage", "productOverview.large", 1],
])("from %s to %s the direction is %i", (current, next, direction) => {
  expect(createService().service.getWorkflowDirection(current, { name: next })).toBe(direction);
});

describe("the screen", () => {
  it("is locked where the platform can, and a refusal harms nothing", async () => {
    const lock = vi.fn(() => Promise.reject(new Error("not in full screen")));
    const { service } = createService({ orientation: { lock } });
    service.setupDefaultScreenLock();
    expect(lock).toHaveBeenCalledExactlyOnceWith("landscape");
    expect(service.currentOrientationLock).toBe("landscape");
  });

  it("is released by the platform's own operation, or else by its lock", () => {
    const [lock, unlock] = [vi.fn(), vi.fn()];
    createService({ orientation: { lock, unlock } }).service.lockScreen("unlocked");
    expect(unlock).toHaveBeenCalledOnce();
    createService({ orientation: { lock } }).service.lockScreen("unlocked");
    expect(lock).toHaveBeenCalledExactlyOnceWith("unlocked");
  });

  it("is turned by the user where the platform can't", () => {
    const { service } = createService({}, "desktop");
    const asked: string[] = [];
    service.deviceRotationOverlayListeners.add((orientation) => asked.push(orientation));
    service.setupDefaultScreenLock();
    expect(asked).toEqual(["unlocked"]);
  });
});

it("leaves for a cart outside the application with the user's handle, and starts anew on the way back", async () => {
  const { service, page } = createService();
  service.setExternalCartUrl("https://shop.example/cart");
  await service.gotoCart();
  expect(page.location.href).toBe("https://shop.example/cart?userHandleId=7");
  expect(navigateByUrl).not.toHaveBeenCalled();

  const [event, handle] = page.addEventListener.mock.lastCall!;
  handle({ persisted: true });
  expect(event).toBe("pageshow");
  expect(page.location.reload).toHaveBeenCalledOnce();
});

it("publishes a navigation bar once for each template", () => {
  const { service } = createService();
  const shown: unknown[] = [];
  service.naviDataListeners.add((data) => shown.push(data));
  const data = { templateUrl: "a.html", scope: {} };
  service.setNaviData(data);
  service.setNaviData({ ...data, scope: { other: true } });
  expect(shown).toEqual([data]);
});
