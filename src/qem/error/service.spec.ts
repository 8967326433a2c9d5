import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { config } from "@/nuvel/core/config";
import { FatalError, RuntimeException } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { ServerErrorData, ServerException } from "../core/server-errors";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { ErrorService } from "./service";
import { TorvaLogServer } from "./torva";
import { UncaughtError } from "./uncaught-error";

useShop();

const server = new TorvaLogServer();
const sendErrors = vi.spyOn(TorvaLogServer.prototype, "sendErrors");
vi.spyOn(console, "error").mockImplementation(() => {});
vi.spyOn(console, "warn").mockImplementation(() => {});
const isOnline = vi.spyOn(navigator, "onLine", "get");

const configure = (settings: Record<string, unknown>) => {
  for (const [key, value] of Object.entries(settings)) config.setValue(`qem.error.${key}`, value);
};

beforeEach(() => {
  localStorage.removeItem(ErrorService.SAVED_UNCOUGHT_ERRORS_KEY);
  sendErrors.mockClear();
  isOnline.mockReturnValue(true);
  configure({
    sendErrorsAllowed: true,
    saveErrorsAllowed: true,
    sendOnError: null,
    context: "VRX",
    torvaBaseUrl: `${location.origin}/`,
  });
});
afterEach(clearFaults);

const report = (cause: unknown = null, message = "It broke") =>
  new UncaughtError(message, "app.js", 3, 7, cause, 0, null, "VRX");

const getSavedMessages = (service: ErrorService) =>
  service.getSavedErrors().map((error) => error.getMessage());

describe("an error that nobody handles", () => {
  /** Lets the page's hook meet the error and waits for what the application hears. */
  const meet = (service: ErrorService, cause?: Error) =>
    new Promise<UncaughtError>((resolve) => {
      service.onError().addOnce(resolve);
      expect(service.handleGlobalErrors("It broke", "app.js", 3, 7, cause)).toBe(true);
    });

  it("reaches the application with all that is known of it", async () => {
    const error = await meet(new ErrorService(server), new TypeError("no such thing"));
    expect(error.toObject()).toMatchObject({
      name: "TypeError",
      message: "It broke",
      url: "app.js",
      line: 3,
      column: 7,
      context: "VRX",
      clientInfo: { qemApiVersion: 0 },
      cause: { name: "TypeError", message: "no such thing" },
    });
    expect(error.getHash()).toMatch(/^[\dA-F]{8}$/);
    expect(sendErrors).not.toHaveBeenCalled();
  });

  it("is kept while offline, and sent once the device is online", async () => {
    isOnline.mockReturnValue(false);
    const service = new ErrorService(server);
    const { runtime } = await readyRuntime();
    await meet(service);
    await meet(service);
    expect(getSavedMessages(service)).toEqual(["It broke", "It broke"]);
    isOnline.mockReturnValue(true);
    runtime.onOnlineStateChange().trigger(true);
    runtime.onOnlineStateChange().trigger(true);
    expect(sendErrors).toHaveBeenCalledOnce();
    await expect(sendErrors.mock.results[0]!.value).resolves.toBeUndefined();
    expect(getSavedMessages(service)).toEqual([]);
  });

  it("is sent at once when that is wanted", async () => {
    configure({ sendOnError: true });
    await meet(new ErrorService(server));
    expect(sendErrors).toHaveBeenCalledOnce();
  });

  it("is only logged after too many others, until the application is ready for more", async () => {
    const service = new ErrorService(server);
    const listener = vi.fn();
    service.onError().add(listener);
    for (let i = 0; i < ErrorService.MAX_HANDLED_ERRORS + 3; i++) service.handleGlobalErrors("x");
    await expect.poll(() => listener).toHaveBeenCalledTimes(ErrorService.MAX_HANDLED_ERRORS);
    service.resetErrorHandler();
    await meet(service);
  });

  it("stays unspoken when an automatic arrangement failed", async () => {
    class InternalArrangementError extends RuntimeException {}
    register(InternalArrangementError, "qem.arvix.InternalArrangementError");
    isOnline.mockReturnValue(false);
    const service = new ErrorService(server);
    const listener = vi.fn();
    service.onError().add(listener);
    service.handleGlobalErrors("No way", "", 0, 0, new InternalArrangementError("No way"));
    await expect.poll(() => getSavedMessages(service)).toEqual(["No way"]);
    expect(listener).not.toHaveBeenCalled();
  });

  it("also reaches the handler that was there before, whose own failure is reported", () => {
    const previous = window.onerror;
    const handler = vi.fn(() => {
      throw new Error("worse");
    });
    window.onerror = handler;
    const service = new ErrorService(server);
    const listener = vi.fn();
    service.onError().add(listener);
    service.startErrorHandler();
    service.startErrorHandler();
    expect(window.onerror("It broke", "app.js", 3, 7)).toBe(true);
    window.onerror = previous;
    expect(handler).toHaveBeenCalledExactlyOnceWith("It broke", "app.js", 3, 7, undefined);
    expect(listener.mock.lastCall![0].getMessage()).toBe(
      "An error occurred in the errorhandler (Original Message: It broke) ",
    );
  });
});

/** Announces a runtime as its start does. */
async function readyRuntime() {
  const { BrowserRuntime } = await import("../runtime");
  const runtime = new BrowserRuntime();
  await runtime.initialize();
  return { runtime };
}

describe("sending", () => {
  it("is refused when not allowed", async () => {
    configure({ sendErrorsAllowed: false });
    const sending = new ErrorService(server).sendError(report());
    await expect(sending).rejects.toThrow("Send errors is not allowed");
    expect(sendErrors).not.toHaveBeenCalled();
  });

  it("keeps a report that fails, and drops it after too many attempts", async () => {
    await addFault({ path: "errors", status: 500, times: ErrorService.MAX_SEND_ATTEMPTS });
    const service = new ErrorService(server);
    let error = report(new ServerException(ServerErrorData.fromObject({ message: "full" })));
    for (let attempt = 1; attempt < ErrorService.MAX_SEND_ATTEMPTS; attempt++) {
      await expect(service.sendError(error)).rejects.toBeTruthy();
      error = service.getSavedErrors().at(-1)!;
      expect(error.getFailedXHRCount()).toBe(attempt);
      expect((error.getCause() as Error).message).toBe("full");
      localStorage.removeItem(ErrorService.SAVED_UNCOUGHT_ERRORS_KEY);
    }
    await expect(service.sendError(error)).rejects.toBeTruthy();
    expect(service.getSavedErrors()).toEqual([]);
  });

  it("keeps the newest reports", () => {
    const service = new ErrorService(server);
    const messages = Array.from({ length: ErrorService.MAX_STORED_ERRORS + 2 }, (_, i) => `${i}`);
    for (const message of messages) service.saveError(report(null, message));
    expect(getSavedMessages(service)).toEqual(messages.slice(2));
  });
});

describe("a report for the log server", () => {
  const loop: Record<string, unknown> = {};
  loop["self"] = loop;

  it.each([
    ["nothing", null, undefined],
    ["a text", "stop", { name: "UNKNOWN", message: "stop" }],
    ["an object", { a: 1 }, { name: "UNKNOWN", message: "[object Object]", data: '{"a":1}' }],
    [
      "an object that leads back to itself",
      loop,
      {
        name: "UNKNOWN",
        message: "[object Object]",
        data: "Can't stringify object: [object Object]",
      },
    ],
    [
      "an own error around one",
      new FatalError("Outer", loop),
      expect.objectContaining({ name: "nuvel.FatalError", cause: "[object Object]" }),
    ],
    [
      "a server's failure",
      ServerErrorData.fromObject({ type: "validation", responseStatus: 400, code: 12 }),
      { name: "VALIDATION SERVER ERROR", status: "400", code: 12, message: "", stack: "" },
    ],
    [
      "one without a type",
      new ServerErrorData(),
      { name: "UKNOWN SERVER ERROR", status: "", code: "", message: "", stack: "" },
    ],
  ])("describes as its cause %s", (_, cause, expected) => {
    expect(server.convert(report(cause)).cause).toEqual(expected);
    expect(() => JSON.stringify(report(cause).toObject())).not.toThrow();
  });

  it("has flat texts about the client", () => {
    const facts = { "a.b.c": 5, locale: null };
    const error = new UncaughtError("It broke", "", 0, 0, null, 1.5e12, facts, "VRX", "", 0, 404);
    expect(server.convert(error)).toMatchObject({
      type: "UNKNOWN",
      code: "404",
      context: "vrx_error",
      errorTime: "2017-07-14T02:40:00.000Z",
      failedXHRCount: "0",
      clientInfo: { a_b_c: "5", locale: "" },
    });
  });
});
