import { afterEach, describe, expect, it, vi } from "vitest";
import { IOError } from "@/zirca/errors";
import {
  isFullscreen,
  isFullscreenEnabled,
  loadHTML,
  onFullscreenChange,
  selectFile,
  selectFiles,
  toggleFullscreen,
} from "./document";

afterEach(() => void vi.restoreAllMocks());

describe("fullscreen", () => {
  it("is reached under the name that the browser gives it", () => {
    const handler = vi.fn();
    const properties: Record<string, unknown> = {
      fullscreenEnabled: undefined,
      fullscreenElement: undefined,
      webkitFullscreenEnabled: undefined,
      webkitFullscreenElement: undefined,
      mozFullScreenEnabled: true,
      mozFullScreenElement: null,
    };
    for (const name in properties) {
      Object.defineProperty(document, name, { configurable: true, get: () => properties[name] });
    }
    expect([isFullscreenEnabled(), isFullscreen()]).toEqual([true, false]);
    onFullscreenChange.connect(handler);
    document.dispatchEvent(new Event("fullscreenchange"));
    document.dispatchEvent(new Event("mozfullscreenchange"));
    properties.mozFullScreenElement = document.documentElement;
    expect(isFullscreen()).toBe(true);
    onFullscreenChange.disconnect(handler);
    document.dispatchEvent(new Event("mozfullscreenchange"));
    for (const name in properties) Reflect.deleteProperty(document, name);
    expect(handler).toHaveBeenCalledOnce();
  });

  it("is left when the element has it, and else asked for", () => {
    const request = vi.spyOn(Element.prototype, "requestFullscreen").mockRejectedValue("refused");
    const exit = vi.spyOn(document, "exitFullscreen").mockResolvedValue();
    toggleFullscreen();
    expect(request.mock.contexts).toEqual([document.documentElement]);
    vi.spyOn(document, "fullscreenElement", "get").mockReturnValue(document.documentElement);
    toggleFullscreen();
    expect([request.mock.calls.length, exit.mock.calls.length]).toEqual([1, 1]);
  });
});

describe("loading a document", () => {
  it("parses the answer", async () => {
    const loaded = await loadHTML("data:text/html,<p>x</p>");
    expect(loaded.querySelector("p")?.textContent).toBe("x");
  });

  it("says what failed", async () => {
    const client = vi.spyOn(globalThis, "fetch");
    client.mockResolvedValueOnce(new Response("", { status: 404, statusText: "Not Found" }));
    await expect(loadHTML("/a")).rejects.toThrow(
      new IOError("Unable to load document '/a': Not Found (404)"),
    );
    const cause = new TypeError("offline");
    client.mockRejectedValueOnce(cause);
    await expect(loadHTML("/a")).rejects.toThrow(
      new IOError("Unable to load document '/a'", cause),
    );
  });
});

describe("choosing files", () => {
  /** Answers the next chooser with these files. */
  function choose(...names: string[]) {
    return vi.spyOn(HTMLInputElement.prototype, "click").mockImplementationOnce(function (
      this: HTMLInputElement,
    ) {
      const chosen = new DataTransfer();
      for (const name of names) chosen.items.add(new File([], name));
      this.files = chosen.files;
      this.dispatchEvent(new Event(names.length > 0 ? "change" : "cancel"));
    });
  }

  it("gives what was chosen, and nothing when the chooser is closed", () => {
    const names: string[] = [];
    choose();
    selectFile(() => names.push("a file"));
    choose();
    selectFiles((files) => names.push(`${files.length} files`));
    const click = choose("a.jpg", "b.jpg");
    selectFiles((files) => names.push(...files.map((file) => file.name)), "image/*", true);
    const input = click.mock.contexts.at(-1) as unknown as HTMLInputElement;
    expect([input.type, input.accept, input.multiple]).toEqual(["file", "image/*", true]);
    choose("c.jpg", "d.jpg");
    selectFile((file) => names.push(file.name));
    expect(names).toEqual(["0 files", "a.jpg", "b.jpg", "c.jpg"]);
  });

  it("gives each of two choosers that a double tap has opened its own answer", () => {
    const click = vi.spyOn(HTMLInputElement.prototype, "click").mockImplementation(() => {});
    const answers: string[] = [];
    selectFiles(() => answers.push("first"));
    selectFiles(() => answers.push("second"));
    for (const input of click.mock.contexts as unknown as HTMLInputElement[])
      input.dispatchEvent(new Event("cancel"));
    expect(answers).toEqual(["first", "second"]);
  });
});
