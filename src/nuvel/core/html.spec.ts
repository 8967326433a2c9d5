import { afterEach, describe, expect, it, vi } from "vitest";
import { cookies } from "./cookies";
import { ImageLoadError } from "./errors";
import { Insets } from "./geometry";
import {
  dataURLtoBlob,
  forEachChild,
  getElementsByClassName,
  getSandbox,
  getSizes,
  loadImage,
  setData,
} from "./html";
import { isSameOrigin } from "./url";

function element(markup: string): HTMLElement {
  getSandbox().innerHTML = markup;
  return getSandbox().firstElementChild as HTMLElement;
}

afterEach(() => void getSandbox().replaceChildren());

it.each([
  ["1px 2px 3px", new Insets(1, 2, 3, 2)],
  ["5px", new Insets(5, 5, 5, 5)],
  ["1px 2px 3px 4.6px", new Insets(1, 4, 3, 2)],
])("reads the margin %s", (margin, expected) => {
  expect(getSizes(element(`<p style="margin: ${margin}"></p>`), "margin")).toEqual(expected);
});

it("corrects a data key in dash case and says so", () => {
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const target = element("<p></p>");
  setData(target, "upload-url", "a");
  expect(target.outerHTML).toBe('<p data-upload-url="a"></p>');
  expect(warn).toHaveBeenCalledWith(
    "Auto-corrected invalid dataset key 'upload-url' to 'uploadUrl'",
  );
  warn.mockRestore();
  setData(target, "uploadUrl", null);
  expect(target.outerHTML).toBe("<p></p>");
});

it("finds elements by all their class names, below or among the children", () => {
  const root = element('<div><i class="a b"><b class="b a c"></b></i><i class="a"></i></div>');
  expect(getElementsByClassName(root, " a  b ").map((found) => found.tagName)).toEqual(["I", "B"]);
  expect(getElementsByClassName(root, "a b", true).map((found) => found.tagName)).toEqual(["I"]);
});

it("walks in document order and skips what the callback refuses", () => {
  const visited: string[] = [];
  forEachChild(element("<div><ul><li></li></ul><ol><dl></dl></ol><p></p></div>"), (child) => {
    visited.push(child.tagName);
    return child.tagName !== "OL";
  });
  expect(visited).toEqual(["UL", "LI", "OL", "P"]);
});

it("loads an image or says which one it could not", async () => {
  const canvas = document.createElement("canvas");
  canvas.width = 7;
  const image = new Image();
  expect(await loadImage(image, canvas.toDataURL())).toBe(image);
  expect(image.width).toBe(7);
  const failure = await loadImage(image, "data:image/png,broken").catch((error) => error);
  expect(failure).toBeInstanceOf(ImageLoadError);
  expect(failure.getImage()).toBe(image);
});

it.each([
  ["data:text/plain;charset=utf-8;base64,w6k=", "text/plain;charset=utf-8", "é"],
  ["data:text/plain,%C3%A9", "text/plain", "é"],
])("turns %s into a blob", async (url, type, text) => {
  const blob = dataURLtoBlob(url);
  expect([blob.type, await blob.text()]).toEqual([type, text]);
});

describe("cookies", () => {
  it("are kept with odd characters and deleted by null", () => {
    cookies.set("last client", "a=b; ü", { expires: 60 });
    expect(cookies.get("last client")).toBe("a=b; ü");
    cookies.set("last client", null);
    expect(cookies.get("last client")).toBeNull();
  });

  it("expire after the minutes given", () => {
    vi.useFakeTimers({ now: Date.UTC(2026, 0, 1) });
    const write = vi.spyOn(document, "cookie", "set");
    cookies.set("a", "1", { expires: 60, path: "/", secure: true });
    expect(write).toHaveBeenCalledWith(
      "a=1; expires=Thu, 01 Jan 2026 01:00:00 GMT; path=/; secure",
    );
    write.mockRestore();
    vi.useRealTimers();
  });
});

it("compares scheme, host and port with the page's", () => {
  expect(isSameOrigin("images/a.png")).toBe(true);
  expect(isSameOrigin(`${location.protocol}//${location.hostname}:1/a.png`)).toBe(false);
  expect(isSameOrigin("https://")).toBe(false);
});
