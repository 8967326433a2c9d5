/*
 * Checks the folder browser, the print image of a text and some macOS classes, with one macOS
 * container installed for all of them. Small subclasses open up protected members and let a test
 * decide what the device delivers and when. The folder tests share one file system and one
 * selector, so each moves the selector to the folder it needs before it looks at the list.
 */
import "@/qem/testing/late";
import { afterEach, describe, expect, it, vi } from "vitest";
import { productRecord } from "@/qem/testing/catalogue";
import { createText } from "@/qem/testing/designs";
import { NativeFileSystem } from "@/qem-native/common/file-system";
import { type FolderUpdateDetails, NativeFolder } from "@/qem-native/common/folder";
import { NativePicture } from "@/qem-native/common/picture";
import { AbstractNativeTextImage } from "@/qem-native/common/text-image";
import { OSX_PICTURE, OSXPicture, osxFileSystem } from "@/qem-native/osx/file-system";
import { menu } from "@/qem-native/osx/menu";
import { OSXProjectExtension } from "@/qem-native/osx/project-extension";
import { OSXToaster } from "@/qem-native/osx/toaster";
import { installContainer } from "./installContainer";

// What the whole-application tests of the containers don't get at.

const device = installContainer("osx");

// Takes back the spies on shared objects such as `console`, `menu` and `device`, so that a
// silenced error or a faked login doesn't reach the next test.
afterEach(() => vi.restoreAllMocks());

describe("the folder browser", () => {
  // Fetches nothing, so that its children come just when a test calls `tell`, in the chunks which
  // that test chooses.
  class Folder extends NativeFolder {
    fetchChildren = async () => {};
    tell(names: readonly string[], details: FolderUpdateDetails): void {
      this.announce(names.map(createFolder), [], details);
    }
  }
  class Folders extends NativeFileSystem {
    override isHierarchical = () => true;
    /**
     * A mock, so that a test can make the next listing fail or come back empty.
     */
    readonly list = vi.fn(async (): Promise<NativeFolder[]> => [createFolder("root")]);
    protected findRootFolders = () => this.list();
  }
  const folders = new Folders();
  const createFolder = (name: string) => new Folder(folders, null, name, name);
  const selector = folders.getFileSelector();
  const listed = () =>
    [...selector.getElement().querySelectorAll(".folder-name")].map((name) => name.textContent);

  // The chunks bring b10 and then b2. With `false` the list is expected by number, 2 before 10,
  // where plain text order would put b10 first; without the option the order of arrival stays.
  it.each([
    [false, ["b2", "b10"]],
    [undefined, ["b10", "b2"]],
  ])("with preventSort %s lists two chunks as %j", async (preventSort, expected) => {
    await selector.changeCurrentFolder(null);
    const folder = createFolder("a");
    await selector.changeCurrentFolder(folder);
    folder.tell(["b10"], { chunk: 1 });
    folder.tell(["b2"], { chunk: 2, lastChunk: true, preventSort });
    expect(listed()).toEqual(expected);
  });

  it("takes no notice of the root folders that come after a folder was chosen", async () => {
    vi.spyOn(console, "error").mockReturnValue();
    const folder = createFolder("a");
    await selector.changeCurrentFolder(folder);
    folder.tell(["b"], { lastChunk: true });
    const change = vi.fn();
    folders.on("change", change);
    // The roots are fetched while `a` is open. The list must still show b, and no `change` may be
    // fired.
    await folders.getRootFolders();
    expect([listed(), change.mock.calls]).toEqual([["b"], []]);
  });

  it("keeps the focus when a folder is opened or left", async () => {
    // An element can take the focus only while it's in the document.
    document.body.append(selector.getElement());
    const control = (query: string) => selector.getElement().querySelector<HTMLElement>(query)!;
    await selector.changeCurrentFolder(null);
    const folder = createFolder("a");
    control("li").focus();
    // Not awaited yet: the children arrive while the folder is still being opened. The focused
    // list item then gives way to the back button.
    const opened = selector.changeCurrentFolder(folder);
    folder.tell(["b"], { lastChunk: true });
    await opened;
    expect(document.activeElement).toBe(control(".back-button"));
    await selector.changeCurrentFolder(null);
    expect(document.activeElement).toBe(control("li"));
    selector.getElement().remove();
  });

  it.each([
    ["an error", () => folders.list.mockRejectedValueOnce(new Error("Access denied"))],
    ["an empty list", () => folders.list.mockResolvedValueOnce([])],
  ])("can try again after %s for want of access", async (_, refuse) => {
    vi.spyOn(console, "error").mockReturnValue();
    // Spoils a single call, so that the retry below gets the usual root folder again.
    refuse();
    await selector.changeCurrentFolder(null);
    expect([listed(), selector.hasClass("inaccessible")]).toEqual([[], true]);
    selector.getElement().querySelector<HTMLElement>(".access-retry")!.click();
    await expect.poll(listed).toEqual(["root"]);
    expect(selector.hasClass("inaccessible")).toBe(false);
  });
});

describe("the image of a text", () => {
  const render = vi.fn(async () => "id");
  class TextImage extends AbstractNativeTextImage {
    getClassName = () => "";
    upload = vi.fn();
    protected renderPreview = vi.fn();
    protected override getPrintResolution = () => 300;
    prepareUpload = () => this.renderPrintImage(render).then(() => this);
  }

  it("is drawn for print once, and again after a failure or a change", async () => {
    render.mockRejectedValueOnce(new Error("No memory"));
    vi.spyOn(console, "error").mockReturnValue();
    const element = createText([50, 50, 40, 20], "Été");
    const image = new TextImage(element);
    await expect(image.prepareUpload()).rejects.toThrow("No memory");
    await image.prepareUpload();
    await image.prepareUpload();
    // Three attempts, two drawings: the first failed and wasn't kept, the second succeeded, and
    // the third was served from it.
    expect(render).toHaveBeenCalledTimes(2);
    element.setText("Automne");
    await image.prepareUpload();
    expect(render).toHaveBeenLastCalledWith([expect.stringContaining("Automne"), 40, 20]);
  });

  it("takes a text as the editor writes it, and no other markup", () => {
    const element = createText([50, 50, 40, 20], "");
    // Leading and double spaces, an empty line, `<` and `&` all need care in markup; the image
    // must have them just as the editor does.
    element.setText("  Été à  deux\n\n<3 & plus");
    expect(new TextImage(element).getElementHtml()).toBe(element.getHtml());

    // Foreign markup comes in two ways here: in the text, and in a line height that would carry a
    // second CSS declaration along.
    const foreign = qem.composition.TextElement.fromObject({
      ...element.toObject(),
      text: '<link rel="stylesheet" href="//x.example"><p>Été<img src="//x.example"></p>',
      lineHeight: "5mm;background:url(//x.example)",
    });
    expect(foreign.getText()).toBe("Été");
    expect(new TextImage(foreign).createHtml()).not.toContain("x.example");
  });
});

describe("on macOS", () => {
  it("a toast lasts as long as its words need", async () => {
    const toast = vi.spyOn(device, "toast").mockReturnValue();
    await new OSXToaster().showSimpleToast("a b c d e f g h i");
    expect(toast).toHaveBeenCalledWith("a b c d e f g h i", 3);
  });

  it("the menu follows the login, and knows only its own items", () => {
    vi.spyOn(nuvel, "message").mockImplementation((key) => key);
    const login = "app.sideNavigation.login.text";
    expect(menu.itemProperties(login)).toContain(login);
    vi.spyOn(menu, "isAuthenticated").mockReturnValue(true);
    expect(menu.itemProperties(login)).toContain("logout");
    // Plain objects inherit `toString`, so a bare lookup by name would find something; an unknown
    // item has to give an empty object.
    expect(menu.itemProperties("toString")).toBe("{}");
  });

  it("a project of the photo library keeps prints whose format isn't offered at present", async () => {
    vi.spyOn(console, "warn").mockReturnValue();
    NativePicture.addKind(OSXPicture, OSX_PICTURE, osxFileSystem);
    const { portfolio, Product } = qem.portfolio;
    const GONE = 3;
    vi.spyOn(portfolio, "getProductWithFallbackToGroupIdAndOptions").mockImplementation((id) => {
      if (id === GONE) throw new nuvel.IllegalArgumentError("No such product");
      return Product.fromObject(productRecord({ id }));
    });
    const details = { name: "", mimeType: "", filesize: 1, dimensionX: 3, dimensionY: 2 };
    const pictures = ["sea", "hill"].map((id) => {
      return { ...details, id, exifDate: null, orientation: 1, lastModified: 0 };
    });
    const photo = OSXPicture.fromRecord(pictures[0]).toObject();
    // The predicate below accepts product 1, product 2 is known but not accepted, and product 3
    // makes the lookup throw.
    const stored = [1, 2, GONE].map((productId) => ({ id: 0, productId, quantity: 1, photo }));
    // Its photo is in none of the project's lists, so it's neither loaded nor written back.
    const lost = { ...stored[0], photo: { ...photo, id: "removed from the project" } };
    const saveProjectData = vi.fn((_json: string, done: () => void) => done());
    Reflect.get(window, "_osx").projectExtension = {
      getPictures: (done: (lists: unknown) => void) => done([pictures]),
      loadProjectData: (done: (json: string) => void) =>
        done(JSON.stringify({ photoCartItems: [...stored, lost] })),
      saveProjectData,
    };

    const project = new OSXProjectExtension();
    const prints = await project.loadPrintsProject((print) => print.getProduct().getId() === 1);
    expect(prints.map((print) => print.getProduct().getId())).toEqual([1]);
    await project.saveProjectData({ photoCartItems: [] });
    const [json] = saveProjectData.mock.lastCall!;
    // The cart is saved empty, yet products 2 and 3 are written again, because loading had set
    // them aside. Product 1 was handed out and is gone.
    expect(JSON.parse(json).photoCartItems).toEqual(stored.slice(1));
  });
});
