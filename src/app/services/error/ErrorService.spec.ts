import { beforeEach, describe, expect, it, vi } from "vitest";
import { NestedError } from "../../utils/NestedError";
import type { ErrorDialogResult } from "./ErrorDialogController";
import { ErrorService } from "./ErrorService";

const error = new qem.error.UncaughtError("Broken", "app.js", 1, 2, new Error("Broken"), 0);

describe("an error that nobody has handled", () => {
  const calls: string[] = [];
  const log = (name: string) => () => {
    calls.push(name);
  };
  const openWithPromise = vi.fn();
  const sendError = vi.fn(async () => log("sent")());
  const service = new ErrorService(
    { alert: log("alert") },
    { open: vi.fn(), openWithPromise },
    { canQuitApp: () => true, quitApp: log("quit") },
    { startUri: "/", goToStartPage: async () => log("start page")() },
    { hideLoader: log("loader hidden") },
    { device: "phone" },
    {
      startErrorHandler: log("started"),
      resetErrorHandler: log("reset"),
      onError: () => new nuvel.ListenerList(),
      canSendErrors: () => true,
      sendError,
    },
  );
  const answer = async (result: Partial<ErrorDialogResult> | null) => {
    if (result) openWithPromise.mockResolvedValueOnce({ quitApp: false, ...result });
    else openWithPromise.mockRejectedValueOnce({ value: undefined });
    await service.handleError(error);
    return calls;
  };

  beforeEach(() => {
    calls.length = 0;
    nuvel.config.setValue("qem.error.sendOnError", false);
  });

  it.each<[string, Partial<ErrorDialogResult> | null, string[]]>([
    ["goes on", { allowSend: false }, []],
    ["gives no answer", null, []],
    ["sends the report", { allowSend: true }, ["sent"]],
    ["sends it and quits", { allowSend: true, quitApp: true }, ["sent", "quit"]],
    ["starts again", { allowSend: false, goToStart: true }, ["start page"]],
  ])("the user %s", async (_, result, expected) => {
    expect(await answer(result)).toEqual(["loader hidden", ...expected, "reset"]);
  });

  it("keeps nobody waiting whose report does not get through", async () => {
    vi.useFakeTimers();
    sendError.mockReturnValueOnce(new Promise(() => {}));
    const finished = answer({ allowSend: true, quitApp: true });
    await vi.runAllTimersAsync();
    expect(await finished).toEqual(["loader hidden", "quit", "reset"]);
    vi.useRealTimers();
  });

  it("is only told where the platform sends reports itself", async () => {
    nuvel.config.setValue("qem.error.sendOnError", true);
    await service.handleError(error);
    expect(calls).toEqual(["alert", "reset"]);
  });
});

it("tells a failure with all that is behind it", () => {
  class FileError extends NestedError {}
  const error = new NestedError("A", new FileError("B", new TypeError("C")));
  expect(String(error)).toBe("A\nB\nC");
  expect(error.innerError).toBeInstanceOf(FileError);
  expect(new FileError("D").getMessages()).toEqual(["D"]);
});
