import { afterEach, expect, it, vi } from "vitest";
import { config } from "@/nuvel/core/config";
import { setLocale } from "@/nuvel/core/text/messages";
import { portfolio } from "../portfolio/portfolio";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { post } from "./ajax";
import { csrf } from "./csrf";
import { paths } from "./paths";
import { NetworkError } from "./server-errors";
import { Session, session } from "./session";
import { Update, update } from "./update";

useShop();
const open = vi.spyOn(XMLHttpRequest.prototype, "open");
afterEach(clearFaults);

/** The server forgets a customer's session, and so begins another. */
async function loseSession(): Promise<void> {
  await post(paths.user.login, { login: "marie.durand@example.org", password: "photos-de-marie" });
  await fetch("/test/shop", { method: "POST" });
}

it("shares one request between all who ask meanwhile, and answers each", async () => {
  open.mockClear();
  const [first, second] = [vi.fn(), vi.fn()];
  const promise = session.update(first);
  expect(session.update(second)).toBe(promise);
  await promise;
  expect(first).toHaveBeenCalledWith(session);
  expect(second).toHaveBeenCalledWith(session);
  expect(open).toHaveBeenCalledOnce();
});

it("keeps what it knows when the server can't be reached, and asks again", async () => {
  const token = session.getCsrfToken();
  await addFault({ path: "qem/session/state", drop: "before" });
  await expect(session.update()).rejects.toBeInstanceOf(NetworkError);
  expect(session.getCsrfToken()).toBe(token);
  await expect(session.update()).resolves.toBe(session);
});

it("is open after it was opened", async () => {
  const other = new Session();
  await other.update();
  expect(other.isOpen()).toBe(false);
  await other.open();
  expect(other.isOpen()).toBe(true);
});

it("describes the client only when both platform and device are known", async () => {
  const query = async () => {
    await session.update();
    return new URL(String(open.mock.lastCall?.[1])).search.replace(/[?&]__=\d+$/, "");
  };
  setLocale("en-GB-x");
  config.setValue("qem.platform.id", "android");
  expect(await query()).toBe("");
  config.setValue("qem.device.id", "tablet");
  expect(await query()).toBe("?platform=android&device=tablet&locale=en_GB-x");
  config.setValue("qem.app.version", "3.1");
  expect(await query()).toBe("?platform=android&device=tablet&locale=en_GB-x&version=3.1");
});

it("asks whether this client may go on", async () => {
  expect((await update.check()).getStatus()).toBe(Update.ClientCheckResult.OK);
});

it("brings the catalogue's prices up to date when the server has begun a new session", async () => {
  const failure = new NetworkError("The prices did not come");
  const updatePrices = vi.spyOn(portfolio, "update").mockRejectedValue(failure);
  await session.update();
  expect(updatePrices).not.toHaveBeenCalled();
  await loseSession();
  await session.update();
  expect(updatePrices).toHaveBeenCalledOnce();
});

it("renews a token that has run out or never came, even in the middle of a login", async () => {
  const saveLocale = () => post("qem/session/locale?locale=fr_FR");
  const expired = session.getCsrfToken();
  await loseSession();
  await saveLocale();
  expect(session.getCsrfToken()).not.toBe(expired);
  csrf.token = null;
  await saveLocale();
  expect(session.getCsrfToken()).not.toBeNull();
  await loseSession();
  await addFault({ path: "qem/session/locale", status: 403, body: "", times: 1 });
  await saveLocale();
  await loseSession();
  await addFault({ path: "qem/session/state", status: 503, body: "Closed" });
  await expect(saveLocale()).rejects.toThrow("Closed");
  await session.changeCustomer(saveLocale, false);
});

it("is kept alive however long it may last", async () => {
  const start = vi.spyOn(globalThis, "setInterval").mockReturnValue(0 as never);
  await addFault({
    path: "qem/session/state",
    status: 200,
    body: { id: "long", maxInactiveInterval: 100 * 24 * 60 * 60 },
  });
  const other = await new Session().open();
  other.enableKeepAlive();
  expect(start.mock.lastCall?.[1]).toBeLessThan(2 ** 31);
  start.mockRestore();
});
