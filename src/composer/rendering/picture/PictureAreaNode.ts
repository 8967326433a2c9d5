import { Path } from "@/duvane/geometry/Path";
import { ClipNode } from "@/duvane/scene/ClipNode";
import type { SceneTransformStartEvent } from "@/duvane/scene/events";
import { SizedNode } from "@/duvane/scene/SizedNode";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { EditablePicture } from "@/picture/EditablePicture";
import type { Picture } from "@/picture/Picture";
import type { PictureElement } from "../../composition/PictureElement";
import type { ComposerConfig } from "../ComposerConfig";
import { LoadingNode } from "../page/LoadingNode";
import type { SceneInteractor } from "../SceneInteractor";
import { ErrorNode } from "./ErrorNode";
import type { PictureElementNode } from "./PictureElementNode";
import { PictureNode } from "./PictureNode";
import { PicturePlaceholderNode } from "./PicturePlaceholderNode";

/** Where an element shows its picture, or a placeholder: all of it, or the inside of its frame. */
export class PictureAreaNode extends SizedNode {
  private readonly clipNode = new ClipNode();
  private pictureNode: PictureNode | null = null;
  private placeholderNode: PicturePlaceholderNode | null = null;
  private loadingNode: LoadingNode | null = null;
  private errorNode: ErrorNode | null = null;

  constructor(
    width: number,
    height: number,
    private readonly elementNode: PictureElementNode,
  ) {
    super(width, height);
    this.updatePicture(this.getPageElement().getEditablePicture());
    if (this.getSceneInteractor() !== null) {
      this.onTransformStart.connect(this.handleTransformStart, this);
    }
  }

  getElementNode(): PictureElementNode {
    return this.elementNode;
  }

  getConfig(): ComposerConfig {
    return this.elementNode.getConfig();
  }

  getSceneInteractor(): SceneInteractor | null {
    return this.elementNode.getSceneInteractor();
  }

  getPageElement(): PictureElement {
    return this.elementNode.getPageElement();
  }

  getPlaceholderNode(): PicturePlaceholderNode | null {
    return this.placeholderNode;
  }

  override activate(): void {
    super.activate();
    const element = this.getPageElement();
    element.onSetPicture.connect(this.setPicture, this);
    this.setPicture(element.getEditablePicture());
    this.connectPicture();
    GlobalImageCache.getInstance().onRetry.connect(this.retry, this);
  }

  override deactivate(): void {
    GlobalImageCache.getInstance().onRetry.disconnect(this.retry, this);
    this.disconnectPicture();
    this.getPageElement().onSetPicture.disconnect(this.setPicture, this);
    super.deactivate();
  }

  isCropAllowed(): boolean {
    const editor = this.elementNode.getEditor();
    const element = this.getPageElement();
    if (editor === null || element.isEmpty() || !this.elementNode.isInteractive()) return false;
    // In a zoomed view, dragging anything but the selected picture pans.
    return (
      editor.getConfig().cropping ?? (editor.isElementSelected(element) || editor.getZoom() === 1)
    );
  }

  override getCursor(): string | null {
    return this.isCropAllowed() ? "move" : null;
  }

  removePicture(): void {
    this.setPicture(null);
  }

  setPicture(picture: Picture | null): void {
    if (picture === this.getPicture()) return;
    const isEditable = picture === null || picture instanceof EditablePicture;
    this.updatePicture(isEditable ? picture : new EditablePicture(picture));
  }

  hasError(): boolean {
    return this.errorNode !== null;
  }

  /** Asks for the image of a failed picture again, or for that of another source. */
  reload(): void {
    const picture = this.getPicture();
    if (picture === null) return;
    GlobalImageCache.getInstance().removeErrors();
    this.scene?.getImageCache().removeErrors();
    this.updatePicture(picture);
  }

  /** A failed picture is hidden, and so isn't asked for when the scene is drawn anew. */
  private retry(): void {
    if (this.hasError()) this.elementNode.reload();
  }

  sync(): void {
    const width = this.getWidth();
    const height = this.getHeight();
    this.clipNode.setPath(new Path(width, height));
    this.loadingNode?.setSize(width, height);
    this.errorNode?.setSize(width, height);
    this.placeholderNode?.setSize(width, height);

    if (this.pictureNode === null) return;
    const window = this.getPageElement().getEffectiveCroppingInPixels();
    const scale = Math.max(width / window.getWidth(), height / window.getHeight());
    this.pictureNode.getTransform().setScale(scale);
    this.pictureNode.sync();
  }

  override update(): void {
    this.placeholderNode?.setShown(this.elementNode.isInteractive());
  }

  private getPicture(): EditablePicture | null {
    return this.pictureNode?.getPicture() ?? null;
  }

  private updatePicture(picture: EditablePicture | null): void {
    this.setImageError(null);
    this.handleImageLoading(false);
    this.disconnectPicture();
    this.pictureNode?.onLoading.disconnect(this.handleImageLoading, this);
    this.pictureNode?.onError.disconnect(this.setImageError, this);
    this.pictureNode?.remove();
    this.pictureNode = null;
    if (picture === null) this.showPlaceholder();
    else this.showPicture(picture);
  }

  private showPicture(picture: EditablePicture): void {
    this.placeholderNode?.remove();
    this.placeholderNode = null;
    this.pictureNode = new PictureNode(picture, this.getPageElement());
    this.pictureNode.onLoading.connect(this.handleImageLoading, this);
    this.pictureNode.onError.connect(this.setImageError, this);
    this.clipNode.appendChild(this.pictureNode);
    this.appendChild(this.clipNode);
    if (this.isInScene()) this.connectPicture();
  }

  private showPlaceholder(): void {
    this.clipNode.remove();
    if (this.placeholderNode !== null || !this.elementNode.isEditable()) return;
    this.placeholderNode = new PicturePlaceholderNode(this.getConfig(), () => {
      this.getSceneInteractor()?.onSelectPicture.emit(this.getPageElement());
    });
    this.placeholderNode.setSize(this.getWidth(), this.getHeight());
    this.appendChild(this.placeholderNode);
  }

  private connectPicture(): void {
    this.getPicture()?.onSourceChange.connectOnce(this.reload, this);
    this.getPicture()?.onDelete.connectOnce(this.removePicture, this);
    this.getPicture()?.onReplace.connectOnce(this.setPicture, this);
  }

  private disconnectPicture(): void {
    this.getPicture()?.onSourceChange.disconnect(this.reload, this);
    this.getPicture()?.onDelete.disconnect(this.removePicture, this);
    this.getPicture()?.onReplace.disconnect(this.setPicture, this);
  }

  private handleImageLoading(isLoading: boolean): void {
    this.loadingNode = LoadingNode.toggle(this, isLoading);
  }

  private setImageError(error: string | null): void {
    this.pictureNode?.setShown(error === null);
    if (error === null) {
      this.errorNode?.remove();
      this.errorNode = null;
    } else if (this.errorNode !== null) {
      this.errorNode.setError(error);
    } else {
      // A hidden picture is not drawn, and so can't tell that it has stopped loading.
      this.handleImageLoading(false);
      this.errorNode = new ErrorNode(this.getWidth(), this.getHeight(), this.getConfig(), error);
      this.errorNode.onShowError.connect(this.handleShowError, this);
      this.appendChild(this.errorNode);
    }
  }

  private handleShowError(error: string): void {
    this.getSceneInteractor()?.onElementError.emit({ element: this.elementNode, error });
  }

  private handleTransformStart(event: SceneTransformStartEvent): void {
    if (event.getButton() !== 0 || !this.isCropAllowed()) return;
    this.getSceneInteractor()?.onPictureElementTransformStart.emit(event);
  }
}
