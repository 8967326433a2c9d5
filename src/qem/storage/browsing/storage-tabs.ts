/*
 * Shows the storage services as tabs, each with a tree of albums that is filled on demand.
 * showServices fetches the services, matches them with the existing tabs and then updates the
 * active tab; a tab's tree is built when the tab is first visited, and deeper levels when their
 * nodes are selected or expanded. Progress is kept on the components themselves: the "loading"
 * class blocks a second load, while the data "initialized" and "loaded" tell which trees and nodes
 * are done. A change reported by a service runs the same path again.
 */
import { Modality } from "../../records/storage";
import { createComponent } from "../../ui/elements";
import { FunctionOption } from "../functions/function-options";
import { AlbumItemNode, type Node } from "../node";
import { storageService } from "../storage-service";
import { appendEmptyServiceInfo, createLoadError, createThumbnail, ServiceWatch } from "./parts";

type Level = nuvel.ui.Tree | nuvel.ui.TreeNode;

const THUMBNAIL_SIZE = 32;

/** The tab of one service: its albums, or a hint while there are none, below the menu of its functions. */
class ServiceTab extends nuvel.ui.Tab {
  readonly tree = new nuvel.ui.Tree().hide();
  readonly placeholder = appendEmptyServiceInfo(createComponent("div", "emptyTreePlaceholder"));
  /** Holds the two, and is what gets marked while the tree loads. */
  readonly holder = createComponent("div", "treeContainer");
  readonly menuButton = new nuvel.ui.MenuButton().addClass("optionsMenuBtn");

  /**
   * The service can be replaced: after a reload the tab stays, but points to the new node for the
   * same item id.
   */
  constructor(public service: Node) {
    super();
    const { menuButton } = this;
    const title = this.getTitle().append(createThumbnail(service, THUMBNAIL_SIZE)).element;
    // The tab's title holds just a picture, so the name is given as tooltip and label.
    title.title = service.getTitle();
    title.ariaLabel = service.getTitle();
    for (let line = 0; line < 3; line++) menuButton.append(createComponent("span", "line"));
    menuButton.element.ariaLabel = nuvel.message("qem.storage.functionOptionsDialog.title");
    menuButton.setMenuDirection(nuvel.Direction.SOUTH_WEST);
    menuButton.getMenu().addClass("nuvel-ui-storagetabs-popupmenu");
    // loadTreeNodes reads this id from a tree just as from a tree node, so the top level loads
    // like any other.
    this.tree.setData("nodeItemId", service.getItemId());
    const bar = createComponent("div", "commandBar")
      .append(createComponent("span", "serviceTitle", service.getTitle()))
      .append(menuButton);
    // Tree and placeholder are both hidden until updateTab knows which of them to show.
    this.holder.append(this.tree).append(this.placeholder.hide());
    this.getContent().append(bar).append(this.holder);
  }
}

/**
 * The online storage with a tab for each service. It announces "rootServicesLoaded", "loadTreeNodesStarted",
 * "treeNodesLoaded" and "fillOptionsPopupMenu". With the data attribute "activeContent" it opens the album
 * that the server names.
 */
export class StorageTabs extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.ui.StorageTabs");
  }

  private readonly tabs = new nuvel.ui.Tabs();
  private readonly watch = new ServiceWatch((modality, id) => this.reload(modality, id).done());
  private serviceTabs: ServiceTab[] = [];
  private activeContent: Node | null = null;

  constructor(
    element?: HTMLElement | string | null,
    private readonly service = storageService,
  ) {
    super(element);
    this.addClass("loading").append(this.tabs);
    this.showServices(service.loadRootServices()).done();
  }

  private reload(modality: Modality, itemId: string): Promise<void> {
    const tab = this.findTab(itemId);
    // A change of content hides the affected tree at once. For a change of data the tabs stay
    // visible until the answer is there, and the item id plays no part.
    if (tab && modality === Modality.CONTENT) {
      tab.tree.hide().setData("initialized", null);
      tab.placeholder.hide();
      tab.holder.addClass("loading");
    }
    this.addClass("loading");
    // The update is requested here, and showServices awaits it, so a failure is handled in the
    // same place as for the first load.
    return this.showServices(this.service.updateRootServices(modality));
  }

  private async showServices(loading: Promise<readonly Node[]>): Promise<void> {
    try {
      const services = await loading;
      const expectsContent = !this.isDestroyed() && this.getData("activeContent") === "true";
      const activeContent = expectsContent ? await this.service.loadActiveContent() : null;
      // The component may have been destroyed during either wait. The return still passes through
      // the finally block, but skips the event and the update after it.
      if (this.isDestroyed()) return;
      this.activeContent = activeContent;
      this.watch.follow(services);
      this.replaceTabs(services);
    } catch (error) {
      throw createLoadError(error);
    } finally {
      // Both marks have to go before updateTab runs below: it returns at once while this component
      // is "loading", and loadTreeNodes does so while the holder is.
      if (!this.isDestroyed()) this.removeClass("loading");
      for (const tab of this.serviceTabs) tab.holder.removeClass("loading");
    }
    this.trigger("rootServicesLoaded");
    this.updateTab();
  }

  /** The tabs of services that are still there stay, with their trees to be loaded anew. */
  private replaceTabs(services: readonly Node[]): void {
    const tabs = services.map((service) => {
      // Looks among the old tabs, which therefore must stay in serviceTabs until the loop is done.
      // Tabs that no service claims are destroyed afterwards.
      const tab = this.findTab(service.getItemId()) ?? this.addTab(service);
      tab.service = service;
      tab.tree.setData("initialized", null);
      return tab;
    });
    for (const tab of this.serviceTabs) if (!tabs.includes(tab)) tab.destroy();
    const isFirst = this.serviceTabs.length === 0;
    this.serviceTabs = tabs;
    // Only the first fill opens the tab with the active content; later ones leave the user's
    // choice of tab alone. updateTab ignores this activation because "loading" is still set, and
    // showServices calls it afterwards.
    if (isFirst) tabs.find((tab) => this.getActiveContentOf(tab))?.activate();
  }

  private addTab(service: Node): ServiceTab {
    const tab = new ServiceTab(service);
    const { tree } = tab;
    const load = (_: unknown, node: nuvel.ui.TreeNode) => {
      // Selecting and expanding can both ask for the same node, and the mark keeps its albums from
      // being appended twice. Data is compared as text, hence "true".
      if (node.getData("loaded") !== "true") this.loadTreeNodes(node).done();
    };
    tab.on("tabActivated", () => this.updateTab(tab));
    tree.on("nodeSelected", load).on("expandedEmptyNode", load);
    for (const type of ["nodeSelected", "nodeDeselected"]) tree.on(type, () => this.fillMenu(tab));
    this.tabs.append(tab);
    return tab;
  }

  private findTab(itemId: string): ServiceTab | undefined {
    return this.serviceTabs.find((tab) => tab.service.getItemId() === itemId);
  }

  private getActiveContentOf({ service }: ServiceTab): Node | null {
    return this.activeContent?.getServiceId() === service.getServiceId()
      ? this.activeContent
      : null;
  }

  /**
   * Decides what a tab shows, by default the active one. It does nothing while the services load
   * or when no tab is active.
   */
  updateTab(tab = this.serviceTabs.find((each) => each.isActive())): void {
    if (!tab || this.hasClass("loading")) return;
    // The active content alone is enough for a tree, even if the service reports no children.
    const hasTree = tab.service.getChildItemsCount() > 0 || !!this.getActiveContentOf(tab);
    tab.toggleClass("hasEmptyTree", !hasTree);
    tab.tree.setShown(hasTree);
    tab.placeholder.setShown(!hasTree);
    if (!hasTree) tab.tree.empty();
    else if (!tab.tree.hasData("initialized")) this.initTree(tab).done();
    this.fillMenu(tab);
  }

  private async initTree(tab: ServiceTab): Promise<void> {
    // Marked before the wait, so another visit during the load doesn't start a second one.
    const tree = tab.tree.empty().setData("initialized", true);
    const activeContent = this.getActiveContentOf(tab);
    if (activeContent) {
      // This root has no item id, and loadTreeNodes would throw for it. Marking it as loaded keeps
      // the selection handler from trying.
      const root = new nuvel.ui.TreeNode().setData("isActiveContentRoot", true);
      const child = createTreeNode(activeContent).setData("loaded", true);
      root.setTitle(nuvel.message("qem.storage.activeContent.rootNode.title"));
      tree.append(root.setData("loaded", true).append(child));
      root.expand();
      // Selecting fires the tree's handler, so the "loaded" mark has to be on the child already.
      child.select();
    }
    try {
      if (tab.service.getChildItemsCount() > 0) await this.loadTreeNodes(tree);
    } catch (error) {
      // The next visit of the tab tries again.
      tree.setData("initialized", null);
      throw error;
    }
  }

  private fillMenu(tab: ServiceTab): void {
    // The root above the active content has no id; with it selected, the menu holds the functions
    // of the service alone.
    const selectedId = tab.tree.getSelectedNode()?.getData("nodeItemId");
    this.fillOptionsPopupMenu(tab, selectedId ? this.service.getNode(selectedId) : null);
  }

  fillOptionsPopupMenu(owner: nuvel.ui.Tab | Node, selectedNode?: Node | null): void {
    // Accepts the tab or its current service. A service node from before a reload no longer
    // matches, and the call throws.
    const tab = this.serviceTabs.find((each) => each === owner || each.service === owner);
    if (!tab) throw new nuvel.IllegalArgumentError("No popupmenu for available ");
    const menu = tab.menuButton.getMenu().empty();
    for (const each of tab.service.getOfferedFunctions()) {
      menu.append(new FunctionOption(each).addClass("serviceFunction"));
    }
    selectedNode?.getOfferedFunctions().forEach((each, index) => {
      const item = new FunctionOption(each).addClass("selectedNodeFunction");
      // The first function of the selected node is marked, which sets it apart from the service's
      // functions above it.
      menu.append(item.toggleClass("firstSelectedNodeFunction", index === 0));
    });
    // Fired after the menu is filled, so listeners get it complete.
    this.trigger("fillOptionsPopupMenu", tab.service, menu);
  }

  /**
   * Loads the children of a tree or tree node and appends the albums among them. While the same
   * level is loading, a further call returns without an error and without running its callback.
   * Failures are thrown on, wrapped, and leave the level without "loaded", so it can be tried
   * again.
   */
  async loadTreeNodes(level: Level, callback?: (itemId: string) => void): Promise<void> {
    const itemId = level.getData("nodeItemId");
    if (!itemId) {
      throw new nuvel.IllegalArgumentError("Invalid tree node: Can't find node-item-id data");
    }
    // A tree is marked on its parent, the holder; a tree node carries the mark itself.
    const marked = (level instanceof nuvel.ui.Tree && level.getParent()) || level;
    if (marked.hasClass("loading")) return;
    marked.addClass("loading");
    this.trigger("loadTreeNodesStarted");
    try {
      const nodes = await this.service.loadNodes(itemId);
      // A reload may have removed the level during the request. Nothing is appended then, and
      // neither the mark "loaded" nor the callback follows.
      if (level.isDestroyed()) return;
      // Pictures and nodes without a title get no tree node, but the event below carries them all.
      // Of a picture, an untitled album and a titled one, one is appended and three are announced.
      const albums = nodes.filter((node) => !(node instanceof AlbumItemNode) && node.getTitle());
      for (const album of albums) level.append(createTreeNode(album));
      if (level instanceof nuvel.ui.TreeNode && albums.length > 0) {
        level.removeClass("expandableIfEmpty").expand();
      }
      this.trigger("treeNodesLoaded", level, nodes);
    } catch (error) {
      throw createLoadError(error);
    } finally {
      // After a failure too, or the level could never be tried again.
      if (!marked.isDestroyed()) marked.removeClass("loading");
    }
    level.setData("loaded", true);
    callback?.(itemId);
  }

  createBaseFunctions(node: Node): nuvel.ui.Component {
    const block = createComponent("div", "baseFunctions");
    for (const each of node.getOfferedFunctions()) {
      const button = new nuvel.ui.Button().setText(each.getTitle());
      button.onTrigger().add(() => each.exec());
      block.append(
        createComponent("div", `baseFunction baseFunction-${each.getFunctionClass()}`)
          .append(createComponent("p", "", each.getDescription()))
          .append(button),
      );
    }
    return block;
  }

  override destroy(): void {
    // Ends the listening first, so a later change of a service can't start a reload here.
    this.watch.follow([]);
    this.serviceTabs = [];
    super.destroy();
  }
}

/**
 * With 5 children, 2 of them foldable, the node can be expanded and also has "hasAlbumItems",
 * since 5 > 2. With 2 of 2 the second class is missing.
 */
function createTreeNode(node: Node): nuvel.ui.TreeNode {
  const foldableCount = node.getFoldableChildItemsCount();
  return new nuvel.ui.TreeNode()
    .setTitle(node.getTitle())
    .setData("nodeItemId", node.getItemId())
    .toggleClass("expandableIfEmpty", foldableCount > 0)
    .toggleClass("hasAlbumItems", node.getChildItemsCount() > foldableCount);
}
