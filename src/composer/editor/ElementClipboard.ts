import { Point } from "@/zirca/math/Point";
import { commit } from "@/zirca/undo/TransactionManager";
import type { Page } from "../composition/Page";
import type { PageElement } from "../composition/PageElement";
import { PictureElement } from "../composition/PictureElement";
import type { Editor } from "./Editor";

/** Copies of elements. They belong to one editor, and outlast its views and projects. */
export class ElementClipboard {
  private copies: readonly PageElement[] = [];
  /** Copies from several pages have positions in their spread, not in their page. */
  private isFromPageGroup = false;

  constructor(private readonly editor: Editor) {}

  /** From back to front, in which order they are pasted. */
  getCopyable(): PageElement[] {
    const { editor } = this;
    return editor
      .getViewPageGroups()
      .flatMap((group) => group.getStack())
      .filter((element) => editor.isElementSelected(element) && editor.isAllowed(element, "move"));
  }

  getCuttable(): PageElement[] {
    return this.getCopyable().filter((element) => element.isAllowed("remove"));
  }

  canPaste(): boolean {
    const page = this.editor.getTargetPage();
    return page !== null && this.copies.some((copy) => page.isAddElementAllowed(copy));
  }

  copy(): boolean {
    const elements = this.getCopyable();
    if (elements.length === 0) return false;
    this.isFromPageGroup = elements.some((element) => element.getPage() !== elements[0].getPage());
    this.copies = elements.map((element) => {
      const copy = element.clone();
      return this.isFromPageGroup ? copy.setPosition(element.getAbsolutePosition()) : copy;
    });
    this.editor.onClipboardChange.emit(this.copies);
    return true;
  }

  cut(): boolean {
    const elements = this.getCuttable();
    if (elements.length === 0 || !this.copy()) return false;
    for (const element of elements) if (element.isOnPage()) element.remove();
    commit(this.editor);
    return true;
  }

  paste(): boolean {
    const { editor } = this;
    const target = editor.getTargetPage();
    if (target === null || !this.canPaste()) return false;
    const group = target.isInPageGroup() ? target.getPageGroup() : null;
    editor.clearSelectedElements();
    const sharedLayout = target.isMultipageLayouted() ? group : null;

    let hasPasted = false;
    for (const copy of this.copies) {
      const page =
        (this.isFromPageGroup ? group?.getPageAt(copy.getX(), copy.getY()) : null) ?? target;
      if (!page.isAddElementAllowed(copy)) continue;
      const element = this.add(copy, page);
      hasPasted = true;
      if (element instanceof PictureElement && !element.isEmpty()) {
        (page.getEmptyPictureElements()[0] ?? sharedLayout?.getEmptyPictureElements()[0])?.remove();
      }
      if (!element.isInPageGroup()) continue;
      element.bringToFront();
      if (editor.getConfig().selection) editor.selectElement(element);
    }
    if (hasPasted) commit(editor);
    return hasPasted;
  }

  private add(copy: PageElement, page: Page): PageElement {
    const element = copy.clone(true, true);
    const { x, y } = element
      .getPosition()
      .sub(this.isFromPageGroup ? page.getPosition() : Point.ORIGIN);
    element.setPosition(page.getFreePosition(x, y, element.getWidth(), element.getHeight()));
    page.addOnTop(element);
    if (element.isInPageGroup()) element.correctPage();
    return element;
  }
}
