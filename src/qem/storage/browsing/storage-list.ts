/*
 * Shows the storage as a list that the user enters and leaves step by step. Selecting a node
 * pushes it onto the history and loads its children; showNode then draws the entries and hands the
 * pictures to the file system. Each change of view goes through clearView, which raises a counter
 * that load compares before it shows an answer. When a watched service changes, the services are
 * fetched again and the service that was open is selected anew.
 */
import { type Modality, NodeType } from "../../records/storage";
import { createComponent, setBackgroundImage } from "../../ui/elements";
import { FunctionOption, FunctionOptionsDialogMenu } from "../functions/function-options";
import { AlbumItemNode, type Node, ServiceNode } from "../node";
import { storageService } from "../storage-service";
import {
  appendEmptyServiceInfo,
  createHeading,
  createLoadError,
  createThumbnail,
  ServiceWatch,
} from "./parts";
import { StorageFileSystem } from "./storage-file-system";

const THUMBNAIL_SIZE = 64;

/**
 * Walks through the online storage one level at a time. It announces "nodeSelected", "loadNodesStarted",
 * "nodesLoaded" and "nodeShown" (the node's type, the number of entries, the number of pictures).
 */
export class StorageList extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.storage.StorageList");
  }

  private readonly backButton = createButton("backBtn", () => this.loadPreviousView());
  private readonly logo = createButton("itemLogo", () => this.loadPreviousView());
  private readonly title = createComponent("h2", "title");
  /**
   * The menu field is initialized after this one, which works because the arrow function reads it
   * only when the button is pressed.
   */
  private readonly optionsButton = createButton("optionsPopupBtn", () => this.optionsMenu.open());
  private readonly optionsMenu = new FunctionOptionsDialogMenu();
  private readonly content = createComponent("div", "storageListContent");
  private readonly fileSystem = new StorageFileSystem(this);
  private readonly watch = new ServiceWatch((modality) => this.reload(modality).done());

  private services: readonly Node[] = [];
  /**
   * Set on entering a service and kept while its albums are open, so that a reload can find the
   * service again. The overview resets it to null.
   */
  private activeServiceId: string | null = null;
  private activeContent: Node | null = null;
  /** The way to what is shown; null is the overview of the services. */
  private history: (Node | null)[] = [null];
  /** Counts the views, so that the late answer for an earlier one changes nothing. */
  private view = 0;

  constructor(private readonly service = storageService) {
    super();
    this.backButton.element.ariaLabel = nuvel.message("qem.storage.back");
    // Pressing the logo goes back, as the button beside it does.
    Object.assign(this.logo.element, { tabIndex: -1, ariaHidden: "true" });
    this.optionsButton.setText(nuvel.message("qem.storage.functionOptionsDialog.title"));
    this.content.element.tabIndex = -1;
    const bar = createComponent("div", "commandBar");
    for (const part of [this.backButton, this.logo, this.title, this.optionsButton]) {
      // The parts start hidden; updateCommandBar shows those that suit the node.
      bar.append(part.hide());
    }
    this.append(bar).append(this.content);
  }

  getFileSystem(): StorageFileSystem {
    return this.fileSystem;
  }

  hasActiveContent(): boolean {
    return this.activeContent !== null;
  }

  async loadRootServices(): Promise<void> {
    const { service } = this;
    // Both requests start before either is awaited. If one fails, the caller gets the error and no
    // retry view appears, because this path doesn't use load for them.
    const loads = [service.loadRootServices(), service.loadActiveContent()] as const;
    await this.showServices(...(await Promise.all(loads)));
  }

  private reload(modality: Modality): Promise<void> {
    const { service } = this;
    // Must come before load, which remembers the view number that this call sets.
    this.clearView();
    // They may be somebody else's by now.
    this.fileSystem.setPictures([]);
    return this.load(
      () => Promise.all([service.updateRootServices(modality), service.loadActiveContent()]),
      (loaded) => this.showServices(...loaded),
    );
  }

  private async showServices(services: readonly Node[], activeContent: Node | null): Promise<void> {
    this.services = services;
    this.activeContent = activeContent;
    // The path starts over, so a reload inside an album leads back to its service, not to the
    // album. Nodes from the old path may no longer match the new services.
    this.history = [null];
    this.watch.follow(services);
    const active = services.find((service) => service.getItemId() === this.activeServiceId);
    // selectNode pushes the service onto the fresh history. If the service is gone, or none was
    // open, the overview is shown.
    if (active) await this.selectNode(active);
    else this.showOverview();
  }

  private showOverview(): void {
    this.activeServiceId = null;
    this.clearView();
    this.showNode(null, this.services);
  }

  async selectNode(node: Node): Promise<void> {
    this.trigger("nodeSelected", node);
    this.clearView();
    // The node is on the path before its children arrive, so the failure view and the option menu
    // can already refer to it.
    this.history.push(node);
    if (node instanceof ServiceNode) {
      this.activeServiceId = node.getItemId();
      // A service without children needs no request, but showNode may still offer the active
      // content there.
      if (node.getChildItemsCount() === 0) return this.showNode(node, []);
    }
    await this.load(
      () => {
        this.trigger("loadNodesStarted");
        return this.service.loadNodes(node.getItemId());
      },
      (children) => this.showNode(node, children),
    );
  }

  async loadPreviousView(): Promise<void> {
    // The first entry is the overview, and there is nothing before it.
    if (this.history.length < 2) return;
    this.history.pop();
    const previous = this.history.at(-1);
    if (!previous) return this.showOverview();
    // The previous node is removed as well, because selectNode pushes it again. From [null,
    // service, album] the two pops leave [null], and selecting the service gives [null, service].
    this.history.pop();
    await this.selectNode(previous);
  }

  private clearView(): void {
    // Makes the answers to all loads begun so far outdated. A new load has to start after this
    // call, or its own answer would be dropped.
    this.view++;
    // What was pressed is about to go, and the keyboard must stay in the list.
    if (this.element.contains(document.activeElement)) this.content.element.focus();
    this.content.empty();
    this.title.hide();
    this.optionsButton.hide();
  }

  /**
   * Runs a request and shows its result if the view is still the same. An outdated result or error
   * is dropped silently, and the "loading" class is left for the newer view to remove. A current
   * error shows the retry view and is then thrown on, wrapped.
   */
  private async load<T>(request: () => Promise<T>, show: (loaded: T) => unknown): Promise<void> {
    const { view } = this;
    this.addClass("loading");
    let loaded: T;
    try {
      loaded = await request();
    } catch (error) {
      if (view !== this.view) return;
      this.showFailure(() => this.load(request, show));
      throw createLoadError(error);
    }
    // Outside the try, so an error while showing isn't taken for a failed request.
    if (view === this.view) await show(loaded);
  }

  private showFailure(retry: () => Promise<void>): void {
    const node = this.history.at(-1) ?? null;
    const button = createButton("retryBtn", () => {
      // Clears the failure message and raises the view number; the load that follows then counts
      // as the current one.
      this.clearView();
      return retry();
    });
    this.updateCommandBar(node);
    this.content.append(
      createComponent("div", "emptyContent failedContent")
        .append(createHeading("qem.storage.loadFailed"))
        .append(button.setText(nuvel.message("qem.storage.retry"))),
    );
    this.removeClass("loading");
    // The pictures of the level before would otherwise stay in the picture lists beside the
    // failure message.
    this.fileSystem.setPictures([]);
    this.trigger("nodeShown", node?.getType() ?? null, 0, 0);
  }

  private showNode(node: Node | null, children: readonly Node[]): void {
    const { activeContent, content } = this;
    // The active content is offered within the service it belongs to, not in the overview or in
    // albums.
    const hasActive =
      node instanceof ServiceNode && activeContent?.getServiceId() === node.getServiceId();
    this.updateCommandBar(node);
    if (hasActive && activeContent) {
      content.append(createHeading("qem.storage.activeContent.rootNode.title"));
      content.append(this.createEntries([activeContent]).addClass("activeContent"));
    }
    // A node can have children and still count as empty here: with 12 pictures and a foldable
    // count of 0 the hint replaces the entries, while the pictures go to the file system below.
    const isEmpty =
      children.length === 0 || (node?.getFoldableChildItemsCount() === 0 && !hasActive);
    content.append(isEmpty ? createEmptyContent(node) : this.createEntries(children));
    this.removeClass("loading").trigger("nodesLoaded", node, children);

    const pictures = children.flatMap(
      (child) => (child instanceof AlbumItemNode && child.getPicture()) || [],
    );
    // Comes before "nodeShown", so the picture lists receive "change" ahead of "hierarchyChanged".
    this.fileSystem.setPictures(pictures);
    // Pictures count as entries too. With 3 albums, 5 pictures and the active content this gives 9
    // entries and 5 pictures.
    const entryCount = children.length + (hasActive ? 1 : 0);
    this.trigger("nodeShown", node?.getType() ?? null, entryCount, pictures.length);
  }

  /** Pictures get no entry: the picture list shows them. */
  private createEntries(nodes: readonly Node[]): nuvel.ui.Component {
    const entries = createComponent("ul");
    for (const node of nodes.filter((each) => !(each instanceof AlbumItemNode))) {
      const button = createButton("entry", () => this.isEnabled() && this.selectNode(node))
        .append(createThumbnail(node, THUMBNAIL_SIZE))
        .append(createComponent("span", "", node.getTitle()));
      const entry = createComponent("li", "storageListItem").append(button);
      entry.setData("listItemType", "serviceListItem").setData("nodeItemId", node.getItemId());
      entries.append(entry);
    }
    return entries;
  }

  private updateCommandBar(node: Node | null): void {
    const { logo, title } = this;
    const thumbnail = node?.getThumbnail(THUMBNAIL_SIZE, THUMBNAIL_SIZE);
    title.setText(node?.getTitle() ?? nuvel.message("qem.storage.servicesOverview.title"));
    title.toggleClass("overviewTitle", !node).toggleClass("nodeTitle", !!node).show();
    // Without a thumbnail the old background stays, but the logo is hidden in the next step.
    if (thumbnail) setBackgroundImage(logo, thumbnail.getUrl());
    logo.setShown(!!thumbnail);
    this.backButton.setShown(!!node);

    // Collects the functions of the whole path, not just of the shown node: a service with 2
    // functions and an open album with 1 give 3 options.
    const options = this.history.flatMap((each) => (each ? createOptions(each) : []));
    this.optionsMenu.empty();
    for (const option of options) this.optionsMenu.append(option);
    this.optionsButton.setShown(options.length > 0);
  }

  override destroy(): void {
    // Answers that arrive after this no longer match the view number and are dropped.
    this.view++;
    this.watch.follow([]);
    // The menu sits in a dialog of its own, not among the children of this list, so it is
    // destroyed separately.
    this.optionsMenu.destroy();
    super.destroy();
  }
}

function createButton(className: string, press: () => unknown): nuvel.ui.Button {
  const button = new nuvel.ui.Button().addClass(className);
  // Promise.resolve lets press return a promise, false or nothing at all.
  button.onTrigger().add(() => Promise.resolve(press()).done());
  return button;
}

function createOptions(node: Node): FunctionOption[] {
  return node.getOfferedFunctions().map((each, index, all) =>
    new FunctionOption(each)
      .addClass(`${node.getType().toLowerCase()}_function`)
      .addClass(`${(each.getFunctionClass() || "empty").toLowerCase()}_function`)
      .toggleClass("last_function", index === all.length - 1),
  );
}

/**
 * A service gets the hint on how to connect it, an account or album just a heading, and the
 * overview (null) an empty text block. For an account the key is
 * "qem.storage.emptyAccountInfo.title" and the class "emptyAccountContent".
 */
function createEmptyContent(node: Node | null): nuvel.ui.Component {
  const text = createComponent("div", "text");
  const block = createComponent("div", "emptyContent").append(text);
  if (node instanceof ServiceNode) {
    appendEmptyServiceInfo(text);
    block.addClass("emptyServiceContent");
  } else if (node) {
    const kind = node.getType() === NodeType.ACCOUNT ? "Account" : "Album";
    text.append(createHeading(`qem.storage.empty${kind}Info.title`));
    block.addClass(`empty${kind}Content`);
  }
  return block;
}
