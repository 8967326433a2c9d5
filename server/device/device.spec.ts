import { describe, expect, it } from "vitest";
import { readPictureInfo } from "../pictures/readPictureInfo";
import { photo } from "../testing/photo";
import { startShop } from "../testing/startShop";

const shop = startShop();
const DEVICE = "device/0123456789abcdef/";

async function ask(method: string, path: string, body?: string | Uint8Array<ArrayBuffer>) {
  const answer = await fetch(shop.url + DEVICE + path, { method, ...(body && { body }) });
  return `${answer.status} ${await answer.text()}`;
}

describe("a device", () => {
  it("speaks the protocol of the project store", async () => {
    const talk = [
      ["GET", "store/", '200 {"files":[]}'],
      ["POST", "store/a.json", "200 a.json", "1"],
      ["POST", "store/a.json", "405 a.json", "2"],
      ["POST", "store/a.json?overwrite=true", "200 a.json", "3"],
      ["POST", "store/a/pictures/x%3F%20y", "200 a/pictures/x? y", "4"],
      ["GET", "store/a.json", "200 3"],
      ["GET", "store/?ext=json", '200 {"files":["a.json"]}'],
      ["GET", "store/a/pictures/", '200 {"files":["a/pictures/x? y"]}'],
      ["GET", "files/a.json", "404 a.json"],
      ["POST", "store/a.json?rename=a", "405 a"],
      ["POST", "store/a.json?rename=b/c.json", "200 b/c.json"],
      ["POST", "store/a.json?rename=d", "404 a.json"],
      ["DELETE", "store/a", "200 "],
      ["HEAD", "store/a/pictures/x%3F%20y", "404 "],
      ["DELETE", "store/", "405 "],
      ["GET", "proxy/projects.localhost/b/c.json", "200 3"],
    ] as const;
    for (const [method, path, expected, body] of talk) {
      expect(await ask(method, path, body), `${method} ${path}`).toBe(expected);
    }
  });

  it.each([
    ["above its area", "GET", "store/..%2F..%2F..%2Fusers", "400"],
    ["by a new name above it", "POST", "store/b?rename=../b", "400"],
    ["to a foreign host", "GET", "proxy/example.org/qem/portfolio", "404"],
  ])("leads nobody %s", async (_, method, path, status) => {
    await ask("POST", "store/b/d", "1");
    expect((await ask(method, path)).slice(0, 3)).toBe(status);
  });

  it("shows a photo as stored, and keeps its orientation for the upload", async () => {
    await ask("POST", "photos/Vacances/plage.jpg", photo);
    const read = async (query: string) => {
      const answer = await fetch(`${shop.url}${DEVICE}gallery/Vacances/plage.jpg?${query}`);
      const info = readPictureInfo(Buffer.from(await answer.arrayBuffer()));
      return [info?.size.width, info?.exif?.orientation];
    };
    expect(await read("size=16")).toEqual([16, undefined]);
    expect(await read("size=16&upload")).toEqual([16, 6]);
  });
});
