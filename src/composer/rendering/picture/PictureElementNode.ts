import { UnsupportedOperationError } from "@/zirca/errors";
import type { Frame } from "../../composition/frame/Frame";
import { SlicedFrame } from "../../composition/frame/SlicedFrame";
import { UniformFrame } from "../../composition/frame/UniformFrame";
import type { PictureElement } from "../../composition/PictureElement";
import { ValidationCheck, Validator } from "../../composition/Validator";
import type { FrameNode } from "../frame/FrameNode";
import { SlicedFrameNode } from "../frame/SlicedFrameNode";
import { UniformFrameNode } from "../frame/UniformFrameNode";
import { PageElementNode } from "../page/PageElementNode";
import type { PageGroupNode } from "../page/PageGroupNode";
import { PictureAreaNode } from "./PictureAreaNode";

/** Draws a picture element: its picture area, inside its frame when it has one. */
export class PictureElementNode extends PageElementNode<PictureElement> {
  private readonly pictureAreaNode: PictureAreaNode;
  private frameNode: FrameNode | null = null;

  constructor(pageGroupNode: PageGroupNode, element: PictureElement) {
    super(pageGroupNode, element);
    this.pictureAreaNode = new PictureAreaNode(this.getWidth(), this.getHeight(), this);
    this.appendChild(this.pictureAreaNode);
  }

  getPictureAreaNode(): PictureAreaNode {
    return this.pictureAreaNode;
  }

  override activate(): void {
    super.activate();
    this.getEditor()?.onPrintResolutionChange.connect(this.handleSettingsChange, this);
  }

  override deactivate(): void {
    this.getEditor()?.onPrintResolutionChange.disconnect(this.handleSettingsChange, this);
    super.deactivate();
  }

  sync(): void {
    const frame = this.pageElement.getFrame();
    if (frame !== (this.frameNode?.getFrame() ?? null)) this.showFrame(frame);
    const content = this.frameNode ?? this.pictureAreaNode;
    content.setSize(this.getWidth(), this.getHeight());
    content.sync();
    this.setWarning(this.hasFailedChecks());
  }

  /** Whether the picture could not be loaded. */
  hasError(): boolean {
    return this.pictureAreaNode.hasError();
  }

  reload(): void {
    this.pictureAreaNode.reload();
    this.sync();
  }

  private showFrame(frame: Frame | null): void {
    const frameNode = frame && this.createFrameNode(frame);
    this.frameNode?.remove();
    this.frameNode = frameNode;
    this.pictureAreaNode.getTransform().setIdentity();
    this.appendChild(frameNode ?? this.pictureAreaNode);
  }

  private createFrameNode(frame: Frame): FrameNode {
    const { pictureAreaNode: area, pageElement } = this;
    const width = this.getWidth();
    const height = this.getHeight();
    if (frame instanceof UniformFrame) return new UniformFrameNode(width, height, frame, area);
    if (frame instanceof SlicedFrame) {
      return new SlicedFrameNode(width, height, frame, area, pageElement);
    }
    throw new UnsupportedOperationError("Unknown frame type");
  }

  private hasFailedChecks(): boolean {
    const editor = this.getEditor();
    if (editor === null || !this.isOnMainPageGroupArea()) return false;
    const validator = new Validator({
      printResolution: editor.getPrintResolution(),
      filterChecks: this.getConfig().showOrderWarnings ? null : [ValidationCheck.BadPictureQuality],
    });
    return this.pageElement.validate(validator).hasFailures();
  }
}
