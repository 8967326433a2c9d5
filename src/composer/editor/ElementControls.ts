import { IllegalStateError } from "@/zirca/errors";
import { Rectangle } from "@/zirca/math/Rectangle";
import { type Signal, signal } from "@/zirca/Signal";
import type { PositionReference } from "@/zirca-ui/ElementBox";
import type { PageElement } from "../composition/PageElement";
import type { Editor } from "./Editor";

/** Tells floating controls whether to show, and where the selected element is, in CSS pixels. */
export class ElementControls {
  /** After each change of the selection, and for each frame. */
  @signal readonly onChange!: Signal<ElementControls>;

  constructor(private readonly editor: Editor) {
    editor.onElementSelectionChange.connect(this.change, this);
    editor.getScene().onValidate.connect(this.change, this);
  }

  change(): void {
    this.onChange.emit(this);
  }

  getEditor(): Editor {
    return this.editor;
  }

  isVisible(): boolean {
    return this.editor.isElementControlsVisible();
  }

  getElement(): PageElement {
    const element = this.editor.getSelectedElement();
    if (element === null) throw new IllegalStateError("No selected element present");
    return element;
  }

  getElements(): PageElement[] {
    return this.editor.getSelectedElements();
  }

  /** Within the view padding; empty when that leaves no room. */
  getEditorBounds(reference?: PositionReference | null): Rectangle {
    const bounds = this.editor.getBounds(reference);
    const padding = this.editor.getViewPadding();
    const width = bounds.getWidth() - padding.getHorizontal();
    const height = bounds.getHeight() - padding.getVertical();
    if (width <= 0 || height <= 0) return Rectangle.EMPTY;
    return new Rectangle(
      bounds.getX() + padding.getLeft(),
      bounds.getY() + padding.getTop(),
      width,
      height,
    );
  }

  getElementBounds(reference?: PositionReference | null): Rectangle {
    return this.editor.getElementNodeBounds(this.editor.getSelectedElementNode(), reference);
  }
}
