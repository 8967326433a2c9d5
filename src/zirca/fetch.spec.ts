/*
 * Drives `fetch` against a mocked platform client, so no request leaves the process. Each test
 * queues a body with `answer`, calls `fetch`, then checks the converted result and the Accept
 * header of the request the mock received. The last test loads a second copy of the module to see
 * it pick another client.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { FetchError, fetch, Response } from "./fetch";

const client = vi.fn<typeof globalThis.fetch>();
/**
 * Builds a new response for each call, because a body can be read only once and the first test
 * fetches the same answer several times.
 */
const answer = (body: string, init?: ResponseInit) =>
  client.mockImplementation(async () => new Response(body, init));
const sentAccept = () => (client.mock.lastCall![0] as Request).headers.get("Accept");

// Stubbing after the module has loaded still works: it holds `globalThis` as its client and looks
// up `fetch` there on each call.
beforeEach(() => void vi.stubGlobal("fetch", client));
afterEach(() => void vi.unstubAllGlobals());

class Size {
  constructor(readonly width: number) {}
  static fromJSON(json: { width: number }): Size {
    return new Size(json.width);
  }
}

describe("fetch", () => {
  it("asks for the wanted form and gives it", async () => {
    answer('{"width":3}');
    expect(await fetch("/a", "json")).toEqual({ width: 3 });
    expect(sentAccept()).toBe("application/json, */*; q=0.01");
    // A class is a function, not an object, so it counts as the accept type and not as options;
    // its `fromJSON` gets the parsed body.
    expect(await fetch("/a", Size)).toEqual(new Size(3));
    expect(await fetch("/a", { method: "POST", acceptType: "text" })).toBe('{"width":3}');
    expect(sentAccept()).toBe("text/plain, */*; q=0.01");
    expect((await fetch("/a", "buffer")).byteLength).toBe(11);
    answer("<p>x");
    expect((await fetch("/a", "html")).querySelector("p")?.textContent).toBe("x");
  });

  it("gives the response when no form is asked for", async () => {
    answer("x");
    expect(await fetch("/a", { method: "HEAD" })).toBeInstanceOf(Response);
    expect(sentAccept()).toBeNull();
  });

  it("leaves the caller's Accept header alone", async () => {
    answer("{}");
    await fetch("/a", { acceptType: "json", headers: { Accept: "text/x" } });
    expect(sentAccept()).toBe("text/x");
  });

  it("fails for an error status", async () => {
    answer("no", { status: 404, statusText: "Not Found" });
    // The second handler turns the rejection into a value to inspect; a success would fail the
    // test in the first.
    const failure: FetchError = await fetch("/a", "text").then(
      () => expect.unreachable(),
      (error) => error,
    );
    expect(failure).toBeInstanceOf(FetchError);
    expect(String(failure)).toBe(
      `FetchError: GET ${location.origin}/a failed with status code 404: Not Found`,
    );
    // The error is thrown before any conversion, so the body is still unread.
    expect(await failure.getResponse().text()).toBe("no");
  });

  it("reads the body of an error when asked to", async () => {
    answer("no", { status: 500 });
    expect(await fetch("/a", { acceptType: "text", resolveErrors: true })).toBe("no");
  });
});

it("goes through the client that a desktop shell offers", async () => {
  class ShellRequest extends Request {}
  const shellFetch = vi.fn(async (_request: Request) => new Response("from the shell"));
  const { Headers, Response: ShellResponse } = globalThis;
  const shell = { fetch: shellFetch, Request: ShellRequest, Response: ShellResponse, Headers };
  vi.stubGlobal("desktopHTTPClient", shell);
  // Calls from the earlier tests would otherwise break the last expectation.
  client.mockClear();
  // The client is chosen when the module loads, so this needs a copy of its own.
  const path = "./fetch?in-shell";
  const copy: typeof import("./fetch") = await import(/* @vite-ignore */ path);

  expect(await copy.fetch("/a", "text")).toBe("from the shell");
  expect(shellFetch.mock.lastCall![0]).toBeInstanceOf(ShellRequest);
  expect(client).not.toHaveBeenCalled();
});
