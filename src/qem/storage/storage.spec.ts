import "../testing/late";
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import type {
  FunctionRecord,
  ModifiedItemRecord,
  NodeRecord,
  ParameterRecord,
} from "../records/storage";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { FunctionDialog, Node, QEMFunction, StorageList, StorageService } from ".";
import { StorageTabs } from "./browsing/storage-tabs";
import { sanitize } from "./functions/sanitize";

useShop();
beforeAll(() => qem.runtime.Runtime.get().initialize());

const node = (itemId: string, type: string, more: Partial<NodeRecord> = {}): NodeRecord => ({
  itemId,
  type,
  title: itemId,
  serviceId: "cloud",
  ...more,
});
const withChildren = (all: number, foldable: number) => ({
  childItemsCount: all,
  foldableChildItemsCount: foldable,
});
const picture = (id: string) =>
  node(id, "ALBUM_ITEM", {
    picture: {
      id,
      location: 2,
      title: id,
      fileSize: 1,
      lastModified: 1,
      logicalSize: { width: 3, height: 2 },
      mimeType: "image/jpeg",
      url: "https://cloud.example/a.jpg",
    },
  });
const functionRecord = (parameters: ParameterRecord[] = []): FunctionRecord => ({
  type: "QEM_FUNCTION",
  functionClass: "LOGIN",
  title: "Log in",
  registryKey: "login",
  parameters,
});
const cloud = (count: number) =>
  node("cloud", "ALBUM_SERVICE", { ...withChildren(count, count), functions: [functionRecord()] });

/** The server gives this answer once. */
const answer = (path: string, body: unknown, more: object = {}) =>
  addFault({ path: `qem/storageservice/${path}`, status: 200, body, times: 1, ...more });
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.textContent);

let service: StorageService;
let widget: nuvel.ui.Component | undefined;

beforeEach(() => {
  service = new StorageService();
});

afterEach(async () => {
  widget?.destroy();
  widget = undefined;
  vi.restoreAllMocks();
  await clearFaults();
});

describe("the storage service", () => {
  it("keeps children, but asks again for an album that had none", async () => {
    await answer("a/nodes", []);
    expect(await service.loadNodes("a")).toEqual([]);
    await answer("a/nodes", [picture("p")]);
    const children = await service.loadNodes("a");
    expect(children).toHaveLength(1);
    expect(await service.loadNodes("a")).toBe(children);
  });

  it("loads the services anew when one of them has changed its data", async () => {
    await answer("nodes", [cloud(0)]);
    await service.loadRootServices();
    await answer("nodes", [cloud(1)]);
    await service.updateNode("cloud", Node.MODALITY_DATA);
    expect(service.getRootService("cloud")?.getChildItemsCount()).toBe(1);
    expect(() => service.updateNode("other", Node.MODALITY_DATA)).toThrow("Invalid node");
  });

  const item = (itemId: string, itemType: string, modality: ModifiedItemRecord["modality"]) => ({
    itemId,
    itemType,
    modality,
  });
  it.each([
    [
      "data before content",
      [item("cloud", "ALBUM_SERVICE", "CONTENT"), item("cloud", "ALBUM_SERVICE", "DATA")],
      [["serviceDataModified", ["cloud"]]],
    ],
    [
      "each album to its service",
      [item("a", "ALBUM", "DATA"), item("b", "ALBUM", "CONTENT")],
      [
        ["serviceContentModified", "cloud"],
        ["serviceContentModified", "cloud"],
      ],
    ],
  ])("announces %s", async (_, items, expected) => {
    await answer("nodes", [cloud(2)]);
    await answer("cloud/nodes", [node("a", "ALBUM"), node("b", "ALBUM")]);
    const [root] = await service.loadRootServices();
    await service.loadNodes("cloud");
    const heard: unknown[] = [];
    for (const type of ["serviceDataModified", "serviceContentModified"]) {
      root.on(type, (_, ids) => heard.push([type, ids]));
    }
    root.getOfferedFunctions()[0].updateModifiedItems(items);
    expect(heard).toEqual(expected);
  });
});

describe("a function's dialog", () => {
  const page = { title: "Go", predefinedValues: [{ name: "url", text: "https://cloud.example/" }] };
  const text: ParameterRecord = { type: "TEXT", name: "code", title: "Code", required: true };

  function open(...parameters: ParameterRecord[]) {
    const ok = vi.fn();
    const dialog = new FunctionDialog();
    widget = dialog.setStorageFunction(new QEMFunction(functionRecord(parameters))).open(ok);
    const find = <E extends HTMLElement>(selector: string) =>
      dialog.element.querySelector(selector) as E;
    return { ok, find, isReady: () => nuvel.ui.get(find(".btnOK"))?.isEnabled() };
  }

  function fakeWindow() {
    const opened = { closed: false, focus: vi.fn(), opener: window, location: { href: "" } };
    return { opened, open: vi.spyOn(window, "open").mockReturnValue(opened as unknown as Window) };
  }

  it("waits for what is required, and is sent off by its last field only", async () => {
    const { opened } = fakeWindow();
    const { ok, find, isReady } = open(
      { ...page, type: "BUTTON", name: "p", required: true },
      text,
    );
    const field = find<HTMLInputElement>("input");
    const pressEnter = () => field.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter" }));
    field.value = "1234";
    pressEnter();
    expect(isReady()).toBe(false);
    find(".parameter button").click();
    expect(isReady()).toBe(true);
    const popup = qem.runtime.Runtime.get().getPopupWindow();
    opened.closed = true;
    await new Promise((resolve) => popup.onPopupClosedByUser().add(resolve));
    expect(ok).not.toHaveBeenCalled();
    pressEnter();
    expect(ok).toHaveBeenCalledOnce();
  });

  it("opens one window for a link, and goes on when that closes", async () => {
    const { opened, open: openWindow } = fakeWindow();
    const { ok, find } = open({ ...page, type: "BROWSER_LINK", name: "p" });
    find("a").click();
    find("a").click();
    expect(openWindow).toHaveBeenCalledOnce();
    expect(opened.opener).toBeNull();
    opened.closed = true;
    await expect.poll(() => ok).toHaveBeenCalledOnce();
  });

  it("leads to no script", () => {
    const predefinedValues = [{ name: "url", text: " javascript:alert(1)" }];
    const { find } = open({ ...page, predefinedValues, type: "BROWSER_LINK", name: "p" });
    expect(find<HTMLAnchorElement>("a").href).toBe("about:blank");
  });
});

it.each([
  ['<p onclick="x()">A <b>b</b><script>x()</script></p>', "<p>A <b>b</b></p>"],
  ['<img src=x onerror="x()"><svg><a href="javascript:x()">A</a></svg>', "<a>A</a>"],
  [
    '<a href="https://a.example/">A</a>',
    '<a href="https://a.example/" target="_blank" rel="noopener noreferrer">A</a>',
  ],
])("a result's message %s is shown as %s", (markup, expected) => {
  const holder = document.createElement("div");
  holder.append(...sanitize(markup));
  expect(holder.innerHTML).toBe(expected);
});

describe("the storage list", () => {
  async function openList(root: NodeRecord) {
    await answer("nodes", [root]);
    const list = new StorageList(service);
    widget = list;
    document.body.append(list.element);
    await list.loadRootServices();
    const shown: unknown[] = [];
    const pictures: string[] = [];
    list.on("nodeShown", (_, ...level) => shown.push(level));
    list.getFileSystem().on("change", (_, now) => {
      pictures.splice(0, Infinity, ...(now as nuvel.io.Picture[]).map((each) => each.getId()));
    });
    return { list, shown, pictures, root: service.getNode("cloud") as Node };
  }
  const album = (id: string) => new Node(node(id, "ALBUM", withChildren(3, 1)));

  it("shows sub-albums, hands out pictures, and ignores the answer for an album that was left", async () => {
    const { list, shown, pictures } = await openList(cloud(1));
    await answer("slow/nodes", [picture("late")], { delay: 50 });
    await answer("a/nodes", [node("<b>sub</b>", "ALBUM"), picture("p"), picture("q")]);
    await Promise.all([list.selectNode(album("slow")), list.selectNode(album("a"))]);
    expect(shown).toEqual([["ALBUM", 3, 2]]);
    expect(pictures).toEqual(["p", "q"]);
    expect(texts(".storageListItem")).toEqual(["<b>sub</b>"]);
  });

  it("stays with the service that a function has changed", async () => {
    const { list, root } = await openList(cloud(0));
    await list.selectNode(root);
    expect(texts(".emptyServiceContent")).toHaveLength(1);
    await answer("nodes", [cloud(1)]);
    await answer("cloud/nodes", [node("account", "ACCOUNT")]);
    root.trigger("serviceDataModified", ["cloud"]);
    await expect.poll(() => texts(".storageListItem")).toEqual(["account"]);
    await list.loadPreviousView();
    expect(texts(".storageListItem")).toEqual(["cloud"]);
  });

  it("keeps a visitor's album through their login, and forgets it when they log out", async () => {
    const { list, pictures } = await openList(cloud(1));
    await answer("a/nodes", [picture("p")]);
    await list.selectNode(album("a"));
    const { userService } = qem.user;
    await new Promise((resolve) =>
      userService.login("marie.durand@example.org", "photos-de-marie", resolve),
    );
    expect(pictures).toEqual(["p"]);
    await answer("nodes", [cloud(0)]);
    await new Promise<void>((resolve) => userService.logout(resolve));
    await expect.poll(() => texts(".storageListItem")).toEqual(["cloud"]);
    expect(pictures).toEqual([]);
    expect(service.getRootService("cloud")?.getChildItemsCount()).toBe(0);
  });

  it("counts and shows the active content first", async () => {
    await answer("activeContent", node("current", "ALBUM"));
    const { list, root, shown } = await openList(cloud(0));
    await list.selectNode(root);
    expect(list.hasActiveContent()).toBe(true);
    expect(shown).toEqual([["ALBUM_SERVICE", 1, 0]]);
    expect(texts(".storageListItem")).toEqual(["current"]);
  });
});

describe("the storage tabs", () => {
  async function openTabs(root: NodeRecord, activeContent = false) {
    await answer("nodes", [root]);
    const element = document.body.appendChild(document.createElement("div"));
    element.dataset["activeContent"] = String(activeContent);
    const tabs = new StorageTabs(element, service);
    widget = tabs;
    await new Promise((resolve) => tabs.on("rootServicesLoaded", resolve));
    return tabs;
  }
  const titles = () => texts(".nuvel-ui-treenode > .title");

  it("get a tree when the service gets albums, whose levels can be tried again", async () => {
    const tabs = await openTabs(cloud(0));
    expect(texts(".hasEmptyTree")).toHaveLength(1);
    await answer("nodes", [cloud(1)]);
    await answer("cloud/nodes", [node("a", "ALBUM", withChildren(2, 1)), picture("p")]);
    service.getNode("cloud")?.trigger("serviceContentModified", "cloud");
    await expect.poll(titles).toEqual(["a"]);
    expect(texts(".hasEmptyTree")).toHaveLength(0);

    const element = document.querySelector(".expandableIfEmpty.hasAlbumItems");
    const level = nuvel.ui.get(element) as nuvel.ui.TreeNode;
    await answer("a/nodes", {}, { status: 500 });
    await expect(tabs.loadTreeNodes(level)).rejects.toThrow("Can't load nodes");
    await answer("a/nodes", [node("b", "ALBUM")]);
    await Promise.all([tabs.loadTreeNodes(level), tabs.loadTreeNodes(level)]);
    expect(titles()).toEqual(["a", "b"]);
  });

  it("select the active content", async () => {
    await answer("activeContent", node("current", "ALBUM"));
    await openTabs(cloud(0), true);
    await expect.poll(() => texts(".nuvel-ui-treenode.selected > .title")).toEqual(["current"]);
  });
});
