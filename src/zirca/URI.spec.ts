/*
 * Checks how addresses are parsed, written, compared, resolved and turned into file paths and
 * back. Most groups are tables that pair an input with the exact text or parts expected. Together
 * they pin down that escapes survive writing and resolving, while the getters decode them. The
 * origin test without a second address needs an environment that has a document.
 */
import { describe, expect, it } from "vitest";
import { IllegalArgumentError, IllegalStateError } from "./errors";
import { isSameOrigin, resolveURI, URI } from "./URI";

/**
 * The order of this list is the order of the expected arrays below.
 */
const parts = (text: string) => {
  const uri = URI.fromString(text);
  return [
    uri.getScheme(),
    uri.getAuthority(),
    uri.getUserInfo(),
    uri.getUser(),
    uri.getPassword(),
    uri.getHost(),
    uri.getPort(),
    uri.getPath(),
    uri.getQuery(),
    uri.getFragment(),
  ];
};

describe("parsing", () => {
  // The fragment starts at the first "#", so it may hold another. An "@" after the first slash
  // belongs to the path, and an empty authority reads as null. The getters leave %2F escaped,
  // since decoding it would add a path separator.
  it.each([
    [
      "web://me:x@h:8080/a/b?q=1#f#g",
      ["web", "me:x@h:8080", "me:x", "me", "x", "h", 8080, "/a/b", "q=1", "f#g"],
    ],
    [
      "web://h:8080/users/a@b",
      ["web", "h:8080", null, null, null, "h", 8080, "/users/a@b", null, null],
    ],
    ["mailto:someone", ["mailto", null, null, null, null, null, null, null, null, null]],
    ["file:///C:/x", ["file", null, null, null, null, null, null, "/C:/x", null, null]],
    ["a%20b%2Fc?%C3%A9", [null, null, null, null, null, null, null, "a b%2Fc", "é", null]],
  ])("%s", (text, expected) => {
    expect(parts(text)).toEqual(expected);
    expect(URI.fromString(text).toString()).toBe(text);
  });

  it("refuses line breaks and malformed escapes", () => {
    expect(() => URI.fromString("a\nb")).toThrow(new IllegalArgumentError("Invalid URI: a\nb"));
    // The "%" has no two hex digits after it, so `decodeURI` throws while parsing.
    expect(() => URI.fromString("web://h/100%")).toThrow(URIError);
  });
});

describe("the text of an address", () => {
  // A "%" stays when two hex digits follow; in `1%'` none do, so it becomes %25.
  it.each([
    ["/a b/é", "/a%20b/%C3%A9"],
    ["/a%2Fb?s=%25%7E", "/a%2Fb?s=%25%7E"],
    ["data:image/svg+xml,%3Csvg width='1%'>", "data:image/svg+xml,%3Csvg%20width='1%25'%3E"],
  ])("escapes only what it must in %s", (text, expected) => {
    const uri = URI.fromString(text);
    expect(JSON.stringify(uri)).toBe(`"${expected}"`);
    expect(URI.fromJSON(expected).equals(uri)).toBe(true);
  });

  it("decides equality", () => {
    expect(URI.fromString("/a").equals(URI.fromString("/b"))).toBe(false);
    expect(URI.fromString("/a").equals("/a")).toBe(false);
  });
});

describe("resolving", () => {
  // At the root of an absolute path a surplus ".." is dropped, while a relative base keeps it:
  // "a/b" gives "../c". A reference path that starts with "/" is taken as it stands, dots
  // included.
  it.each([
    ["x", "web://h/a/b", "web://h/a/x"],
    ["./x/", "web://h/a/b", "web://h/a/x/"],
    ["../../x", "web://h/a/b", "web://h/x"],
    ["/y/../z", "web://u@h:1/a/b?q", "web://u@h:1/y/../z"],
    ["?q", "web://h/a/b?p#f", "web://h/a?q"],
    ["//c/x", "web://h/a/b", "web://c/x"],
    ["other:/x?s=a%2Fb", "web://h/a/b", "other:/x?s=a%2Fb"],
    ["b%2Fc d", "web://h/a%23/b", "web://h/a%23/b%2Fc%20d"],
    ["../../c", "a/b", "../c"],
    ["x", "file:/d/e", "file:///d/x"],
    ["x", "data:,a", "x"],
    ["x", null, "x"],
  ])("%s against %s", (reference, base, expected) => {
    expect(resolveURI(reference, base)).toBe(expected);
  });
});

describe("the origin", () => {
  // References without scheme and authority pass before any comparison. An unwritten port is null,
  // which differs from 443.
  it.each([
    ["a/b", "web://h", true],
    ["/fonts/a", "web://h", true],
    ["web://h/x", "web://h/y", true],
    ["web://h/x", "web://h:443/x", false],
    ["web://H/x", "web://h/x", false],
  ])("of %s beside %s", (uri, current, expected) => {
    expect(isSameOrigin(uri, current)).toBe(expected);
  });

  it("is that of the document when nothing else is given", () => {
    expect(isSameOrigin(`${location.origin}/x`)).toBe(true);
    expect(isSameOrigin("https://elsewhere.test/x")).toBe(false);
  });
});

describe("file paths", () => {
  // The drive letter brings the backslashes back on any host; the other two rows expect slashes,
  // so they need a host that is not Windows.
  it.each([
    ["C:\\x\\50% #1?.jpg", "file:/C:/x/50%25%20%231%3F.jpg"],
    ["/home/50% #1?.jpg", "file:/home/50%25%20%231%3F.jpg"],
    ["a/b%20c", "a/b%2520c"],
  ])("%s there and back", (path, text) => {
    const uri = URI.fromFile(path);
    expect(uri.toString()).toBe(text);
    expect(uri.toFile()).toBe(path);
  });

  it("reads the server of a network path", () => {
    const uri = URI.fromFile("\\\\server\\share");
    expect([uri.getHost(), uri.getPath()]).toEqual(["server", "/share"]);
  });

  it("exist only for files", () => {
    // The drive letter is read as the scheme "C", which is not "file".
    expect(() => URI.fromString("C:/x").toFile()).toThrow(
      new IllegalStateError('URI "C:/x" cannot be converted into a file path'),
    );
  });
});
