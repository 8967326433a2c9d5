import type { NativeFileSystem } from "./file-system";
import type { FolderUpdatedEvent, NativeFolder } from "./folder";

type NameComparer = (a: string, b: string) => number;

/** The load in progress by folder id, the empty text for the root level. */
const pendingLoads = new Map<string, Promise<void>>();

function create(tag: string, className: string, text = ""): HTMLElement {
  return Object.assign(document.createElement(tag), { className, textContent: text });
}

/**
 * Lists the device's folders. Its event "change" tells the pictures of the chosen one: a chunk of them, the
 * chunk's number from 1, and that number again when the chunk is the last, else -1.
 */
export class NativeFileSelector extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.native.NativeFileSelector");
  }

  static readonly DEFAULT_CHUNKING_SIZE = 100;
  static readonly DEFAULT_CHUNKING_DELAY = 100;

  private currentFolder: NativeFolder | null = null;
  private sortComparer: NameComparer = nuvel.string.naturalSort;
  private chunkCache: NativeFolder[] = [];
  private selectedElement: nuvel.ui.Component | null = null;
  private hadFocus = false;
  private readonly folderList = new nuvel.ui.Component(create("ul", "folder-list"));
  /** Only a hierarchical selector has these two. */
  private readonly backButton: nuvel.ui.Button | null = null;
  private readonly noSubFolderLabel: nuvel.ui.Component | null = null;
  private readonly addFolderButton: nuvel.ui.Button | null = null;

  constructor(private readonly fileSystem: NativeFileSystem) {
    super(create("div", "file-selector"));
    // To screen readers its entries are buttons, which no list may hold.
    this.folderList.getElement().role = "group";
    fileSystem.onRootFoldersUpdated().add(this.handleUpdate, this);
    const isForced = nuvel.config.getBoolean("qem.io.FileSelector.forceHierarchical", false);
    if (fileSystem.isHierarchical() || isForced) {
      this.backButton = this.addButton("back-button", "", () =>
        this.changeCurrentFolder(this.currentFolder?.getParentFolder() ?? null),
      );
      const text = nuvel.message("qem.fileSelector.noSubFolder");
      this.noSubFolderLabel = new nuvel.ui.Component(create("p", "no-subfolder-label", text));
      this.append(this.noSubFolderLabel.hide());
    }
    this.append(this.folderList);
    const hint = create("p", "access-hint", nuvel.message("qem.fileSelector.noAccess"));
    this.append(new nuvel.ui.Component(hint));
    this.addButton("access-retry", nuvel.message("qem.fileSelector.retry"), () =>
      this.changeCurrentFolder(null),
    );
    if (fileSystem.supportsUserSelectedFolders()) {
      const text = nuvel.message("qem.fileSelector.addFolderButton.title");
      this.addFolderButton = this.addButton("add-folder-button", text, () =>
        fileSystem.addUserSelectedFolder(),
      );
    }
    nuvel.defer(() => this.changeCurrentFolder(null));
  }

  private addButton(className: string, text: string, action: () => unknown): nuvel.ui.Button {
    const button = new nuvel.ui.Button().addClass(className).setText(text);
    button.onTrigger().add(action);
    this.append(button);
    return button;
  }

  getCurrentFolder(): NativeFolder | null {
    return this.currentFolder;
  }

  setSortComparer(comparer: NameComparer): void {
    this.sortComparer = comparer;
  }

  /** Null stands for the root level. A failure is logged, and can be tried again where it shows. */
  changeCurrentFolder(folder: NativeFolder | null): Promise<void> {
    this.hadFocus = this.getElement().contains(document.activeElement);
    this.trigger("change", [], 1, 1);
    this.addClass("loading").removeClass("inaccessible");
    this.currentFolder?.onUpdated().remove(this.handleUpdate, this);
    this.currentFolder = folder;
    this.backButton?.setEnabled(folder !== null);
    this.backButton?.getElement().toggleAttribute("disabled", folder === null);
    folder?.onUpdated().add(this.handleUpdate, this);
    this.addFolderButton?.[folder ? "hide" : "show"]();

    const key = folder?.getId() ?? "";
    const load = async (before?: Promise<void>) => {
      await before;
      try {
        await (folder ? folder.fetchChildren() : this.fileSystem.getRootFolders());
      } catch (error) {
        console.error(`Unable to load folder: ${error}`);
        if (folder !== this.currentFolder) return;
        this.removeClass("loading");
        if (!folder) {
          this.startList(null);
          this.addClass("inaccessible");
        }
        // No longer selected, so that another tap tries again.
        this.selectedElement?.removeClass("loading selected").addClass("error");
      }
    };
    const loading: Promise<void> = load(pendingLoads.get(key)).finally(() => {
      if (pendingLoads.get(key) === loading) pendingLoads.delete(key);
    });
    pendingLoads.set(key, loading);
    return loading;
  }

  dispose(): void {
    this.fileSystem.onRootFoldersUpdated().remove(this.handleUpdate, this);
    this.currentFolder?.onUpdated().remove(this.handleUpdate, this);
  }

  private handleUpdate(event: FolderUpdatedEvent): void {
    const { parentFolder, childFoldersAdded, picturesAdded, extraInformation } = event;
    if (parentFolder !== this.currentFolder) {
      console.error("Received an event for folder that is currently not selected!");
      return;
    }
    const { chunk = 1, lastChunk, rootFolders, preventSort } = extraInformation;
    if (this.backButton ? chunk === 1 : rootFolders) this.startList(parentFolder);
    if (chunk === 1) this.chunkCache = [];
    this.chunkCache.push(...childFoldersAdded);
    if (lastChunk) this.finishList(preventSort === false);
    this.trigger("change", picturesAdded, chunk, lastChunk ? chunk : -1);
  }

  private startList(parent: NativeFolder | null): void {
    this.selectedElement = null;
    this.folderList.empty().getElement().scrollTop = 0;
    if (!this.backButton) return;
    this.backButton.setText(parent?.getName() ?? nuvel.message("qem.fileSelector.rootFolder.name"));
    const tooltip = parent ? nuvel.message("qem.fileSelector.backButton.title") : "";
    this.backButton.getElement().title = tooltip;
  }

  private finishList(isSorted: boolean): void {
    const folders = this.chunkCache.splice(0);
    if (isSorted) folders.sort((a, b) => this.sortComparer(a.getName(), b.getName()));
    this.noSubFolderLabel?.[folders.length === 0 ? "show" : "hide"]();
    // A system that the user has refused access may answer with an empty list instead of an error.
    if (!this.currentFolder && folders.length === 0) this.addClass("inaccessible");
    for (const folder of folders) this.folderList.append(this.createEntry(folder));
    this.removeClass("loading");
    this.selectedElement?.removeClass("loading");
    // What was pressed may have left with the old list, or be disabled now.
    if (this.hadFocus && document.activeElement?.matches("body, :disabled")) {
      this.getElement().querySelector<HTMLElement>("button:enabled, [role=button]")?.focus();
    }
  }

  private createEntry(folder: NativeFolder): nuvel.ui.Component {
    const element = create("li", folder.isRemovable() ? "user-folder" : "system-folder");
    element.style.backgroundImage = `url(${JSON.stringify(folder.getIcon())})`;
    const count = create("span", "child-count");
    const showCount = () => {
      count.textContent = folder.getPictureCount() < 0 ? "" : String(folder.getPictureCount());
    };
    showCount();
    folder.on("pictureCountChanged", showCount);
    element.append(create("span", "folder-name", folder.getName()), count);

    const entry = new nuvel.ui.Button(element);
    entry.onTrigger().add(() => this.select(entry, folder));
    if (folder.isRemovable()) {
      const remove = element.appendChild(create("button", "remove"));
      remove.ariaLabel = nuvel.message("qem.fileSelector.removeFolderButton.title");
      remove.addEventListener("click", (event) => {
        event.stopPropagation();
        element.remove();
        this.fileSystem.removeUserSelectedFolder(folder);
      });
    }
    return entry;
  }

  private select(entry: nuvel.ui.Component, folder: NativeFolder): void {
    if (entry.hasClass("selected")) return;
    this.selectedElement?.removeClass("selected loading");
    this.selectedElement = entry.addClass("selected loading").removeClass("error");
    void this.changeCurrentFolder(folder);
  }
}
