import "@angular/compiler";
import { BehaviorSubject } from "rxjs";
import { afterEach, expect, it, vi } from "vitest";
import { ContainerProjectStorage, ResponseDataType } from "./ContainerProjectStorage";
import { ProjectInfo } from "./ProjectInfo";
import { StorageService } from "./StorageService";

afterEach(() => vi.restoreAllMocks());

/** A store that gives every request the same answer. */
function createStore(body: string, status = 200) {
  const requests: string[] = [];
  vi.spyOn(window, "fetch").mockImplementation(async (url, init) => {
    requests.push(`${init?.method} ${url}`);
    return new Response(body, { status });
  });
  const baseUrl = new BehaviorSubject("http://first/");
  const storage = new StorageService(new ContainerProjectStorage(baseUrl));
  baseUrl.next("http://store/root/");
  return { storage, requests };
}

it("encodes paths by segment, and asks at the latest address", async () => {
  const { storage, requests } = createStore('{"files":["a?b"]}');
  expect(await storage.listFiles("my pictures/", "json")).toEqual(["a?b"]);
  expect(await storage.save("why?/é", new Blob(["x"]), true)).toBe('{"files":["a');
  await storage.rename("a b", "c/d&e");
  expect(requests).toEqual([
    "GET http://store/root/my%20pictures/?ext=json",
    "POST http://store/root/why%3F/%C3%A9?overwrite=true",
    "POST http://store/root/a%20b?rename=c/d%26e",
  ]);
});

it.each<[number, (storage: StorageService) => Promise<unknown>, string]>([
  [404, (storage) => storage.load("a", ResponseDataType.Text), "The file body could not be found."],
  [404, (storage) => storage.rename("a", "b"), "The file body could not be found."],
  [404, (storage) => storage.delete("a"), "404  - body"],
  [405, (storage) => storage.delete("a"), "The file body can not be accessed."],
  [405, (storage) => storage.save("a b", new Blob(), true), "a%20b?overwrite=true can not be"],
])("explains the status %i (%#)", async (status, request, message) => {
  const { storage } = createStore("body", status);
  await expect(request(storage)).rejects.toThrow(message);
  expect(await storage.fileExists("a")).toBe(false);
});

it.each(["null", '{"files":"a"}'])("refuses the listing %s", async (body) => {
  await expect(createStore(body).storage.listFiles()).rejects.toThrow("an array of file names");
});

it("stores a description without its empty members, and refuses one without a title", () => {
  const json = { id: "a", title: "Été", productId: 7, lastModified: 5 };
  expect(JSON.stringify(ProjectInfo.fromJSON(json))).toBe(
    '{"id":"a","title":"Été","productId":7,"productOptions":{},"lastModified":5}',
  );
  const full = { ...json, productOptions: { colour: "white" }, productGroupId: 3 };
  expect(ProjectInfo.fromJSON(full).toJSON()).toEqual(full);
  expect(() => ProjectInfo.fromJSON({ ...json, title: "" })).toThrow("id=a, title=, productId=7");
});

it.each([
  ["data:image/png;base64,iVBORw0KGgo=", "data:image/png;base64,iVBORw0KGgo="],
  ["https://example.org/seen.png", null],
])("takes the preview %s as %s", (thumbnailDataUrl, expected) => {
  const info = ProjectInfo.fromJSON({ id: "a", title: "Été", productId: 7, thumbnailDataUrl });
  expect(info.thumbnailDataUrl).toBe(expected);
});
