import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import type { View2D } from "../model/View2D";
import { Connections } from "./Connections";
import type { Editor } from "./Editor";
import { ElementSelectionNode } from "./handles/ElementSelectionNode";
import { PageSelectionNode } from "./handles/PageSelectionNode";

/** The selected elements and pages of an editor, each in the order of selecting, and their marks. */
export class Selection {
  readonly elements: PageElement[] = [];
  readonly pages: Page[] = [];
  /** Stays set when the page is deselected. */
  lastPage: Page | null = null;

  private readonly connections = new Map<PageElement, Connections>();
  private readonly frames = new Map<PageElement, ElementSelectionNode>();
  private readonly markers = new Map<Page, PageSelectionNode>();
  private readonly timers = new Set<number>();
  private rememberedElementIds: string[] = [];
  private rememberedPageIds: string[] = [];
  private isKeeping = false;

  constructor(private readonly editor: Editor) {}

  /** Elements that stay selected keep their place in the order. */
  setElements(wanted: readonly PageElement[]): void {
    const leaving = this.elements.filter((element) => !wanted.includes(element));
    for (const element of leaving.reverse()) this.unregisterElement(element);

    const placed = wanted.filter((element) => element.isInPage());
    if (placed.length < wanted.length) {
      console.error(
        `${wanted.length - placed.length} elements not in a page were falsely selected`,
      );
    }
    const joining = [...new Set(placed)].filter((element) => !this.elements.includes(element));
    for (const element of joining) this.registerElement(element);
    if (leaving.length + joining.length > 0) this.announceElements();
  }

  setPages(wanted: readonly Page[]): void {
    const leaving = this.pages.filter((page) => !wanted.includes(page));
    for (const page of leaving.reverse()) this.unregisterPage(page);
    const joining = [...new Set(wanted)].filter((page) => !this.pages.includes(page));
    for (const page of joining) this.registerPage(page);
    if (leaving.length + joining.length > 0) this.announcePages();
  }

  syncPages(): void {
    if (!this.editor.getConfig().pageSelection) return;
    const placed = this.elements.filter((element) => element.isOnPage());
    this.setPages(placed.map((element) => element.getPage()));
  }

  announcePages(): void {
    const { editor } = this;
    editor.onPageSelectionChange.emit(editor);
    const page = editor.getTargetPage();
    if (page !== null) editor.onPageChange.emit(page);
  }

  /** Runs an operation that hands selected elements to other pages; they stay selected, in order. */
  keepDuring(operation: () => void): void {
    const pagesBefore = new Map(this.elements.map((element) => [element, element.getPage()]));
    this.isKeeping = true;
    try {
      operation();
    } finally {
      this.isKeeping = false;
      this.setElements(this.elements.filter((element) => element.isOnPage()));
      for (const element of this.elements) this.attachFrame(element);
    }
    if (this.elements.some((element) => element.getPage() !== pagesBefore.get(element))) {
      this.announceElements();
    }
  }

  /** By id, since the next view may show another composition. */
  remember(): void {
    this.rememberedElementIds = this.elements.map((element) => element.getId());
    this.rememberedPageIds = this.pages.map((page) => page.getId());
  }

  restore(view: View2D): void {
    this.setElements(
      this.rememberedElementIds.splice(0).flatMap((id) => view.getElementById(id) ?? []),
    );
    this.setPages(this.rememberedPageIds.splice(0).flatMap((id) => view.getPageById(id) ?? []));
  }

  /** Puts frames and markers on the nodes that the view has now. */
  attachMarks(): void {
    for (const element of this.elements) this.attachFrame(element);
    for (const page of this.pages) this.attachMarker(page);
  }

  /** Lets go of the design without announcing it. */
  dispose(): void {
    for (const timer of this.timers) clearTimeout(timer);
    for (const connections of this.connections.values()) connections.clear();
    for (const page of this.pages) page.onChange.disconnect(this.emitPages, this);
    for (const collection of [this.timers, this.connections, this.frames, this.markers])
      collection.clear();
    this.elements.length = 0;
    this.pages.length = 0;
    this.lastPage = null;
  }

  private announceElements(): void {
    this.syncPages();
    this.editor.onElementSelectionChange.emit(this.editor);
  }

  private emitElements(): void {
    // Listeners may ask any selected element for its page.
    if (this.elements.every((element) => element.isOnPage())) {
      this.editor.onSelectedElementsChange.emit(this.elements);
    }
  }

  private emitPages(): void {
    this.editor.onSelectedPagesChange.emit(this.pages);
  }

  private registerElement(element: PageElement): void {
    this.elements.push(element);
    const connections = new Connections()
      .add(element.onPageRemove, () => this.editor.deselectElement(element))
      .add(element.onRemove, () => this.handleRemove(element))
      .add(element.onChange, () => this.emitElements())
      .add(element.onMove, () => this.attachFrame(element));
    this.connections.set(element, connections);
    this.attachFrame(element);
    this.emitElements();
  }

  private unregisterElement(element: PageElement): void {
    this.editor.gestures.endAll();
    const index = this.elements.indexOf(element);
    // A listener may have deselected it meanwhile.
    if (index < 0) return;
    this.elements.splice(index, 1);
    this.connections.get(element)?.clear();
    this.connections.delete(element);
    this.detachFrame(element);
    this.emitElements();
  }

  /** An element that is removed and added in one go, as by an undo, is selected again afterwards. */
  private handleRemove(element: PageElement): void {
    if (this.isKeeping) return;
    const { editor } = this;
    editor.deselectElement(element);
    const timer = window.setTimeout(() => {
      this.timers.delete(timer);
      if (element.isOnPage() && editor.getTargetPages().includes(element.getPage())) {
        editor.selectElement(element);
      }
    });
    this.timers.add(timer);
  }

  private attachFrame(element: PageElement): void {
    const { editor } = this;
    // Between two pages, the frame waits for the element's next node.
    if (!element.isOnPage()) return;
    const node = editor.isPreview() ? null : editor.getElementNode(element);
    const frame = this.frames.get(element);
    if (node === null) {
      this.detachFrame(element);
    } else if (frame === undefined) {
      const created = new ElementSelectionNode(node, editor);
      this.frames.set(element, created);
      node.appendChild(created);
    } else if (frame.getElementNode() !== node) {
      node.appendChild(frame);
      frame.setElementNode(node);
    }
  }

  private detachFrame(element: PageElement): void {
    this.frames.get(element)?.remove();
    this.frames.delete(element);
  }

  private registerPage(page: Page): void {
    this.lastPage = page;
    this.pages.push(page);
    page.onChange.connect(this.emitPages, this);
    this.attachMarker(page);
    this.emitPages();
  }

  private unregisterPage(page: Page): void {
    const index = this.pages.indexOf(page);
    if (index < 0) return;
    this.pages.splice(index, 1);
    page.onChange.disconnect(this.emitPages, this);
    this.detachMarker(page);
    this.emitPages();
  }

  private attachMarker(page: Page): void {
    this.detachMarker(page);
    const node = this.editor.isPreview() ? null : this.editor.getPageNode(page);
    if (node === null || page.getPageGroup().getNumPages() < 2) return;
    const marker = new PageSelectionNode(node);
    this.markers.set(page, marker);
    node.appendChild(marker);
  }

  private detachMarker(page: Page): void {
    this.markers.get(page)?.remove();
    this.markers.delete(page);
  }
}
