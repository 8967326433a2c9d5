import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { browser } from "@/nuvel/core/browser";
import { config } from "@/nuvel/core/config";
import { cookies } from "@/nuvel/core/cookies";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { type Client, type ClientCallback, registerClient } from "./client";
import { ClientCheck } from "./client-check";
import { HTMLClient } from "./html-client";

useShop();

const { CURRENT_CLIENT_COOKIE, LAST_CLIENT_COOKIE } = ClientCheck;
const MARKUP_PATH = "qem/clientcheck.html";
const buttons = ["cancel", "retry", "standard", "comfort", "html", "plugin"]
  .map((name) => `<button id="qem-clientcheck-${name}-button">${name}</button>`)
  .join("");

/** A comfort client, there or not. */
class PluginClient extends HTMLClient {
  installed = false;
  override getType = () => "PLUGIN";
  override isComfort = () => true;
  override isAvailable = () => this.installed;
  override getProblem = () => (this.installed ? null : "java-not-available");
  override check = (callback: ClientCallback) =>
    super.check((_, client) => callback(this.installed, client));
}
const plugin = new PluginClient();
registerClient(plugin);

beforeEach(async () => {
  config.setValue("qem.clientCheck.dialogUrl", null);
  config.setValue("qem.clientCheck.htmlAvailableUrl", null);
  for (const name of [CURRENT_CLIENT_COOKIE, LAST_CLIENT_COOKIE])
    cookies.remove(name, { path: "/" });
  plugin.installed = false;
});
afterEach(clearFaults);

/** Resolves with the kind of the client that is taken. */
const check = (clients: readonly string[], force = false, enforcedClient?: string) =>
  new Promise<string>((resolve) => {
    const callback = (client: Client) => resolve(client.getType());
    new ClientCheck(callback, { clients, enforcedClient }).check(force);
  });

describe("the client in the page", () => {
  const run = (needCanvas2D: boolean) =>
    new Promise((resolve) => {
      new HTMLClient().check((available, client) => {
        resolve([available, client.getProblem()]);
      }, needCanvas2D);
    });

  it("needs what the browser may lack", async () => {
    const supportsCanvas2D = vi.spyOn(browser, "supportsCanvas2D").mockReturnValue(false);
    expect(await run(true)).toEqual([false, "canvas-not-available"]);
    expect(await run(false)).toEqual([true, null]);
    supportsCanvas2D.mockRestore();
  });

  it.each([
    ["not wanted", { status: 200, body: false }, false],
    ["wanted", { status: 200, body: true }, true],
    ["of unknown fate", { status: 500 }, true],
  ])("may be %s", async (_, fault, expected) => {
    config.setValue("qem.clientCheck.htmlAvailableUrl", "qem/html");
    await addFault({ path: "qem/html", ...fault });
    expect(await run(true)).toEqual([expected, null]);
  });
});

describe("without a question", () => {
  it("takes the enforced client, else the first that can run", async () => {
    expect(await check(["HTML"], false, "PLUGIN")).toBe("PLUGIN");
    expect(await check(["PLUGIN", "HTML"])).toBe("HTML");
    plugin.installed = true;
    expect(await check(["HTML", "PLUGIN"], true)).toBe("HTML");
    expect(await check(["PLUGIN"], true)).toBe("PLUGIN");
  });

  it("takes the client of last time while that is enabled", async () => {
    cookies.set(LAST_CLIENT_COOKIE, "PLUGIN", { path: "/" });
    expect(await check(["HTML"])).toBe("HTML");
    cookies.set(CURRENT_CLIENT_COOKIE, "PLUGIN", { path: "/" });
    expect(await check(["HTML", "PLUGIN"])).toBe("PLUGIN");
    expect(await check(["HTML", "PLUGIN"], true)).toBe("HTML");
    expect(cookies.get(LAST_CLIENT_COOKIE)).toBe("HTML");
  });

  it("fails when no client is enabled", () => {
    const none = new ClientCheck(() => {}, { clients: [], enforcedClient: "NONE" });
    expect(() => none.check()).toThrow("No clients enabled in configuration");
  });
});

describe("the question", () => {
  const find = (name: string) =>
    document.getElementById(`qem-clientcheck-${name}-button`) as HTMLButtonElement;

  beforeEach(async () => {
    config.setValue("qem.clientCheck.dialogUrl", MARKUP_PATH);
    await addFault({ path: MARKUP_PATH, status: 200, body: buttons });
  });

  it("is the user's when both kinds can run", async () => {
    plugin.installed = true;
    const choice = check(["HTML", "PLUGIN"]);
    await expect.poll(() => find("comfort")?.closest(".checked")).toBeTruthy();
    find("comfort").click();
    expect(await choice).toBe("PLUGIN");
    expect(find("comfort")).toBeNull();
  });

  it("answers itself when only standard clients can run", async () => {
    expect(await check(["PLUGIN", "HTML"])).toBe("HTML");
    expect(find("standard")).toBeNull();
  });

  it("says why nothing can run, and can be asked again", async () => {
    const choice = check(["PLUGIN"]);
    await expect.poll(() => find("plugin")?.closest(".java-not-available")).toBeTruthy();
    find("plugin").click();
    plugin.installed = true;
    find("retry").click();
    expect(await choice).toBe("PLUGIN");
  });
});
