import { Component } from "@angular/core";
import { afterEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll } from "@/vrx-ui/testing/driver";
import { findAccessibilityFaults } from "@/zirca-ui/testing/accessibility";
import { DeviceStatusService } from "../services/device/DeviceStatusService";
import { stub } from "../testing/stub";
import { SharedModule } from "./SharedModule";
import { renderWidgets } from "./testing/widgets";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

@Component({
  imports: [SharedModule],
  template: `
    <p id="hint" tapHint="Touchez une photo">Aide</p>
    <p id="text" [textKey]="key" [textArgs]="args"></p>
    <svg-icon style="width: 20px" normalColor="red" highlightColor="blue" [path]="icon" [highlight]="highlight" />
    <push-button [primary]="true" [disabled]="disabled" (click)="presses = presses + 1">Commander</push-button>
    <offline-box />
    <p id="cover" hideOnOnline>Hors ligne</p>
    <price-expiration-notice [cartItem]="item">24,95 €</price-expiration-notice>
  `,
})
class Screen {
  key = "app.usageCountIdenticator.text";
  args: unknown[] = [5, 12];
  icon = "images/close";
  highlight = false;
  disabled = false;
  presses = 0;
  item: qem.cart.CartItem | null = null;
}

function show() {
  const connection = new nuvel.ListenerList<boolean>();
  const device = stub<DeviceStatusService>({
    getDeviceOnline: () => true,
    addOnlineListener: (listener) => void connection.add(listener),
    removeOnlineListener: (listener) => void connection.remove(listener),
  });
  const branding = { featureToggles: { showProductPriceExpiration: true } };
  const providers = [{ provide: DeviceStatusService, useValue: device }];
  return { connection, ...renderWidgets(Screen, { branding, providers }) };
}

describe("the shared widgets", () => {
  it("leave invalid arguments out of a text, and keep it when the key goes", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const { set } = show();
    set({ args: [5, null] });
    set({ key: "" });
    expect(find("#text").textContent).toBe("5 sur ");
    expect(warn).toHaveBeenCalledTimes(2);
  });

  it("show the icon that was asked for last, in the colour of its highlight", async () => {
    const { set } = show();
    set({ icon: "images/accept.svg", highlight: true });
    await expect.poll(() => findAll("svg-icon path").length).toBe(1);
    expect(getComputedStyle(find("svg-icon path")).stroke).toBe("rgb(0, 0, 255)");
  });

  it("let a push button be pressed by key, unless it is disabled", async () => {
    const { screen, set } = show();
    find("push-button").focus();
    await userEvent.keyboard("{Enter} ");
    set({ disabled: true });
    await userEvent.keyboard("{Enter}");
    expect(screen.presses).toBe(2);
  });

  it("open a hint at a tap, and take it along when they go", async () => {
    const { fixture } = show();
    await click(find("#hint"));
    await expect
      .poll(() => findAll("tutorial-bubble-content")[0]?.textContent)
      .toContain("Touchez");
    fixture.destroy();
    await expect.poll(() => findAll("tutorial-bubble-content")).toEqual([]);
  });

  it("follow the connection for as long as they live", async () => {
    const { connection, fixture } = show();
    expect([findAll(".offlineBox-overlay"), find("#cover").hidden]).toEqual([[], true]);
    connection.trigger(false);
    await expect.poll(() => find("offline-box").textContent).toContain("Pas de connexion");
    expect(find("#cover").hidden).toBe(false);
    expect(await findAccessibilityFaults(find("offline-box"))).toEqual([]);
    fixture.destroy();
    expect(connection.isEmpty()).toBe(true);
  });

  it("tell of an expiring price after a second, for 15 seconds, and again at a change", () => {
    const { set } = show();
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    const changes = new nuvel.ListenerList();
    const getPriceExpirationDate = () => new Date(2031, 0, 31, 23, 59);
    const notice = () => findAll(".PopOver-content:not(.leaving)")[0]?.textContent;
    set({ item: stub<qem.cart.CartItem>({ onChanged: () => changes, getPriceExpirationDate }) });
    vi.advanceTimersByTime(999);
    expect(notice()).toBeUndefined();
    vi.advanceTimersByTime(10);
    expect(notice()).toContain("31/01/2031 23:59");
    vi.advanceTimersByTime(15_000);
    expect(notice()).toBeUndefined();
    changes.trigger(null);
    expect(notice()).toBeDefined();
  });
});
