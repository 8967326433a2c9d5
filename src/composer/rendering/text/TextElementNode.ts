import { TextNode } from "@/duvane/text/TextNode";
import { Direction } from "@/zirca/math/Direction";
import type { TextElement } from "../../composition/TextElement";
import { Validator } from "../../composition/Validator";
import { PageElementNode } from "../page/PageElementNode";
import { TextPlaceholderNode } from "./TextPlaceholderNode";

/** By vertical alignment: where on the left edge the text hangs, and which way it reaches. */
const ANCHORS = {
  top: { y: -0.5, direction: Direction.SOUTH_EAST, mirrored: Direction.SOUTH_WEST },
  middle: { y: 0, direction: Direction.EAST, mirrored: Direction.WEST },
  bottom: { y: 0.5, direction: Direction.NORTH_EAST, mirrored: Direction.NORTH_WEST },
} as const;

/** Draws a text element, or its placeholder while it is empty. */
export class TextElementNode extends PageElementNode<TextElement> {
  private textNode: TextNode | null = null;
  private placeholderNode: TextPlaceholderNode | null = null;
  private resizing = false;

  isResizing(): boolean {
    return this.resizing;
  }

  /** While it is resized, the text is drawn letter by letter: its images would lag behind. */
  setResizing(resizing: boolean): void {
    if (resizing === this.resizing) return;
    this.resizing = resizing;
    if (this.isInScene()) this.handleSettingsChange();
  }

  sync(): void {
    if (this.pageElement.isEmpty()) this.showPlaceholder();
    else this.showText();
    this.setWarning(this.hasFailedChecks());
  }

  override update(): void {
    // A photo that hides an unused text, or bares it, doesn't change the text.
    if (this.pageElement.isEmpty()) this.setWarning(this.hasFailedChecks());
    super.update();
    this.placeholderNode?.setShown(this.isPlaceholderForced() || this.isInteractive());
  }

  override deactivate(): void {
    // The element's layout would keep the text node alive, and with it the whole view.
    this.textNode?.setDocumentLayout(null);
    super.deactivate();
  }

  /** A text may run over the edges of its element. */
  protected override getReach(): null {
    return null;
  }

  private isPlaceholderForced(): boolean {
    return this.getViewNode().getView().isForceTextPlaceholders();
  }

  private showPlaceholder(): void {
    this.textNode?.setDocumentLayout(null);
    this.textNode?.remove();
    this.textNode = null;
    if (this.placeholderNode === null && (this.isPlaceholderForced() || this.isEditable())) {
      this.placeholderNode = new TextPlaceholderNode(this.getConfig());
      this.appendChild(this.placeholderNode);
    }
    this.placeholderNode?.setSize(this.getWidth(), this.getHeight());
  }

  private showText(): void {
    this.placeholderNode?.remove();
    this.placeholderNode = null;
    if (this.textNode === null) {
      this.textNode = new TextNode(null, true);
      this.appendChild(this.textNode);
    }

    const { textNode, pageElement: element } = this;
    const anchor = ANCHORS[element.getVerticalAlignment()] ?? ANCHORS.top;
    const isMirrored = element.isMirrored();
    const scaling = element.getTextScaling();
    textNode.setDocumentLayout(element.getDocumentLayout());
    textNode.setDirectDraw(this.getSceneInteractor() === null || this.resizing);
    textNode.setAlignment(isMirrored ? anchor.mirrored : anchor.direction);
    textNode
      .getTransform()
      .setTranslate(-this.getWidth() / 2, anchor.y * this.getHeight())
      .scale(isMirrored ? -scaling : scaling, scaling);
  }

  private hasFailedChecks(): boolean {
    const isChecked = this.getEditor() !== null && this.getConfig().showOrderWarnings;
    if (!isChecked || !this.isOnMainPageGroupArea()) return false;
    return this.pageElement.validate(new Validator()).hasFailures();
  }
}
