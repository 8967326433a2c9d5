/*
 * Builds the nodes of a page group and keeps them in line with it: a node for each page, and above
 * those a holder with the nodes of all elements. While active, it follows the signals of the group
 * and its pages. Changes outside that time go unheard, so catchUp compares nodes and model as a
 * whole, in the constructor and again on activation. The list of page nodes and the map of element
 * nodes are the shared record that all handlers read and update.
 */
import { HoldingNode } from "@/duvane/scene/HoldingNode";
import type { SceneNode } from "@/duvane/scene/SceneNode";
import { UnsupportedOperationError } from "@/zirca/errors";
import { StickerElement } from "../../composition/design/StickerElement";
import type { AddElementEvent, Page, RemoveElementEvent } from "../../composition/Page";
import type { PageElement } from "../../composition/PageElement";
import type { AddPageEvent, PageGroup, RemovePageEvent } from "../../composition/PageGroup";
import { PictureElement } from "../../composition/PictureElement";
import { TextElement } from "../../composition/TextElement";
import type { ComposerConfig } from "../ComposerConfig";
import { PictureElementNode } from "../picture/PictureElementNode";
import { StickerElementNode } from "../sticker/StickerElementNode";
import { TextElementNode } from "../text/TextElementNode";
import type { PageGroupAreaNode } from "../view/PageGroupAreaNode";
import type { ViewNode } from "../view/ViewNode";
import { NodeWithBackground } from "./NodeWithBackground";
import type { PageElementNode } from "./PageElementNode";
import { PageNode } from "./PageNode";

/** Draws a spread: its background, its pages, and above them all elements in one stacking order. */
export class PageGroupNode extends NodeWithBackground {
  /**
   * In the order of the group's pages. addPage relies on that to find the sibling before which a
   * new node goes.
   */
  private readonly pageNodes: PageNode[] = [];
  private readonly pageElementsNode = new HoldingNode();
  /**
   * One node for each element. An element without an entry is passed over when the order is taken.
   */
  private readonly elementNodes = new Map<PageElement, PageElementNode>();

  constructor(
    private readonly pageGroupAreaNode: PageGroupAreaNode,
    private readonly pageGroup: PageGroup,
  ) {
    super(pageGroup);
    // The holder has to be a child before catchUp runs, because page nodes are inserted before it.
    this.appendChild(this.pageElementsNode);
    this.catchUp();
  }

  getPageGroupAreaNode(): PageGroupAreaNode {
    return this.pageGroupAreaNode;
  }

  getPageGroup(): PageGroup {
    return this.pageGroup;
  }

  getPageNodes(): readonly PageNode[] {
    return this.pageNodes;
  }

  /** The parent of all element nodes. */
  getPageElementsNode(): HoldingNode {
    return this.pageElementsNode;
  }

  getViewNode(): ViewNode {
    return this.pageGroupAreaNode.getViewNode();
  }

  getConfig(): ComposerConfig {
    return this.getViewNode().getConfig();
  }

  isInteractive(): boolean {
    return this.pageGroupAreaNode.isInteractive();
  }

  isPreview(): boolean {
    return this.pageGroupAreaNode.isPreview();
  }

  getElementNode(element: PageElement): PageElementNode | null {
    return this.elementNodes.get(element) ?? null;
  }

  getPageNode(page: Page): PageNode | null {
    return this.pageNodes.find((node) => node.getPage() === page) ?? null;
  }

  override activate(): void {
    super.activate();
    const { pageGroup } = this;
    pageGroup.onChange.connect(this.handleChange, this);
    pageGroup.onElementsOrderChange.connect(this.handleOrderChange, this);
    pageGroup.onAddPage.connect(this.handleAddPage, this);
    pageGroup.onRemovePage.connect(this.handleRemovePage, this);
    this.catchUp();
    // catchUp may have connected a page that it has just added; connectOnce keeps its handlers
    // from being attached twice.
    for (const node of this.pageNodes) this.connectPage(node.getPage());
  }

  override deactivate(): void {
    const { pageGroup } = this;
    for (const node of this.pageNodes) this.disconnectPage(node.getPage());
    pageGroup.onChange.disconnect(this.handleChange, this);
    pageGroup.onElementsOrderChange.disconnect(this.handleOrderChange, this);
    pageGroup.onAddPage.disconnect(this.handleAddPage, this);
    pageGroup.onRemovePage.disconnect(this.handleRemovePage, this);
    super.deactivate();
  }

  /** Outside a scene, the node hears nothing of its page group. */
  private catchUp(): void {
    const pages = this.pageGroup.getPages();
    // Backwards, so that a removal does not shift the indexes still to come. A node that is not at
    // its page's index is dropped and made anew below: with nodes A, B, C and pages A, C, both C
    // and B go, and C is added again at index 1.
    for (let index = this.pageNodes.length - 1; index >= 0; index--) {
      if (this.pageNodes[index].getPage() !== pages[index]) this.removePage(index);
    }
    // Forwards, since a node that was kept reaches its proper index only when the gaps before it
    // are filled.
    for (const [index, page] of pages.entries()) {
      if (this.pageNodes[index]?.getPage() !== page) this.addPage(page, index);
    }
    const elements = new Set(this.pageGroup.getStack());
    // Deleting the current key during the iteration is allowed for a map and makes it skip no
    // other.
    for (const element of this.elementNodes.keys()) {
      if (!elements.has(element)) this.removeElement(element);
    }
    for (const element of elements) this.addElement(element);
    // The new nodes were all put on top; this moves them to their places in the stack.
    this.handleChange();
  }

  private addPage(page: Page, index: number): void {
    const node = new PageNode(this, page, this.pageElementsNode);
    // The list does not hold the new node yet, so the entry at its index is the one to follow it.
    // Past the end the holder takes that part, which keeps all pages below the elements.
    this.insertBefore(node, this.pageNodes[index] ?? this.pageElementsNode);
    this.pageNodes.splice(index, 0, node);
    // Outside a scene the page stays unconnected until activate gets to it.
    if (this.isInScene()) this.connectPage(page);
  }

  private removePage(index: number): void {
    const [node] = this.pageNodes.splice(index, 1);
    this.disconnectPage(node.getPage());
    node.remove();
  }

  private connectPage(page: Page): void {
    page.onAddElement.connectOnce(this.handleAddElement, this);
    page.onRemoveElement.connectOnce(this.handleRemoveElement, this);
  }

  private disconnectPage(page: Page): void {
    page.onAddElement.disconnect(this.handleAddElement, this);
    page.onRemoveElement.disconnect(this.handleRemoveElement, this);
  }

  /** On top of the others, or directly below the element given. */
  private addElement(element: PageElement, next: PageElement | null = null): void {
    // Lets callers pass elements without checking: catchUp hands in the whole stack, known
    // elements included.
    if (this.elementNodes.has(element)) return;
    const node = this.createElementNode(element);
    this.elementNodes.set(element, node);
    // A neighbour that has no node counts as none, and the new node then goes on top.
    this.stack(node, next && this.getElementNode(next));
  }

  private removeElement(element: PageElement): void {
    this.elementNodes.get(element)?.remove();
    this.elementNodes.delete(element);
  }

  /**
   * A new class of element needs a branch here, or adding one to a page throws.
   */
  private createElementNode(element: PageElement): PageElementNode {
    if (element instanceof PictureElement) return new PictureElementNode(this, element);
    if (element instanceof TextElement) return new TextElementNode(this, element);
    if (element instanceof StickerElement) return new StickerElementNode(this, element);
    throw new UnsupportedOperationError("Unknown element type");
  }

  private stack(node: SceneNode, next: SceneNode | null): void {
    if (next === null) this.pageElementsNode.appendChild(node);
    else this.pageElementsNode.insertBefore(node, next);
  }

  private handleChange(): void {
    this.setExtent(this.pageGroup.getBounds());
    this.handleOrderChange();
    // Whether elements are clipped depends on their page, whose changes they don't announce.
    this.invalidate();
  }

  /**
   * Takes the page group's own order, which is also the one that is printed. Nodes that are in
   * place stay untouched, since a move takes all below them out of the scene for a moment.
   */
  private handleOrderChange(): void {
    // Holds the node that should come next. With nodes A, B, C, D and the order A, C, D, B, A
    // fits, C is accepted as the sibling after B, and D follows it. Then nothing is expected any
    // more, and B is appended, the one node that moves. A node that has to come forward is put
    // before the expected one, which stays expected.
    let expected = this.pageElementsNode.getFirstChild();
    for (const element of this.pageGroup.getStack()) {
      const node = this.elementNodes.get(element);
      if (node === undefined) continue;
      // A single node that stands too far back is moved when its turn comes.
      const isInPlace = node === expected || node === expected?.getNextSibling();
      if (isInPlace) expected = node.getNextSibling();
      else this.stack(node, expected);
    }
  }

  private handleAddPage({ page, index }: AddPageEvent): void {
    this.addPage(page, index);
    // They pile up on top at first; handleChange then sorts them in among those of the other
    // pages.
    for (const element of page.getPageElements()) this.addElement(element);
    this.handleChange();
  }

  private handleRemovePage({ page, index }: RemovePageEvent): void {
    this.removePage(index);
    for (const element of page.getElements()) this.removeElement(element);
  }

  private handleAddElement({ element }: AddElementEvent): void {
    // A single element goes straight below its upper neighbour, which spares a walk through the
    // whole stack.
    this.addElement(element, element.getNextElement());
  }

  private handleRemoveElement({ element }: RemoveElementEvent): void {
    this.removeElement(element);
  }
}
