import type { Cropping } from "@/picture/Cropping";
import { EditablePicture, type EditablePictureJSON } from "@/picture/EditablePicture";
import { HybridPicture } from "@/picture/HybridPicture";
import { findPictureById, isUploadablePicture, type Picture } from "@/picture/Picture";
import { QemPicture } from "@/picture/QemPicture";
import { RemotePicture } from "@/picture/RemotePicture";
import { IllegalArgumentError, IllegalStateError } from "@/zirca/errors";
import { Dimension } from "@/zirca/math/Dimension";
import { Point } from "@/zirca/math/Point";
import type { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import { type Signal, signal } from "@/zirca/Signal";
import type { URI } from "@/zirca/URI";
import { isReplaying } from "@/zirca/undo/operation";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import { CompositionChangeVisibility } from "./changes";
import { Frame, type FrameJSON } from "./frame/Frame";
import { PICTURE_ELEMENT_TYPE } from "./layout/PageElementLayout";
import { PictureElementLayout } from "./layout/PictureElementLayout";
import { PageElement, type PageElementJSON, ResizeRestriction } from "./PageElement";
import { PrintQuality } from "./PrintQuality";
import {
  getBleedTarget,
  getRectangleOutOfBleed,
  getRectangleOverBleed,
  LENGTH_ROUNDING,
} from "./pictureBleed";
import * as crop from "./pictureCrop";
import { ValidationCheck, type Validator } from "./Validator";

export const PictureElementOperation = {
  CHANGE_PICTURE: "change-picture",
  CHANGE_FRAME: "change-frame",
  CROP: "crop",
} as const;
export type PictureElementOperation =
  (typeof PictureElementOperation)[keyof typeof PictureElementOperation];

export interface PictureElementJSON extends PageElementJSON {
  readonly type: typeof PICTURE_ELEMENT_TYPE;
  /** Off when missing, although a new element has it on. */
  readonly enhance?: boolean | null;
  readonly picture?: EditablePictureJSON | null;
  readonly frame?: FrameJSON | null;
  readonly frameScale?: number | null;
}

export function isPictureElementJSON(json: PageElementJSON): json is PictureElementJSON {
  return json.type === PICTURE_ELEMENT_TYPE;
}

/** In millimetres: a picture that lies farther from a slot was not put there by it. */
const SLOT_DISTANCE = 1;

/**
 * A picture on a page, or a placeholder for one. The stored cropping may have any shape; what shows
 * is the effective cropping, which has the shape of the area inside the frame.
 */
export class PictureElement extends PageElement {
  @signal readonly onSetPicture!: Signal<EditablePicture | null>;

  protected readonly additionalSupportedRestrictions = Object.values(PictureElementOperation);

  private editablePicture: EditablePicture | null = null;
  private enhance = true;
  private frame: Frame | null = null;
  private frameScale = 1;

  static fromJSON(json: PictureElementJSON, baseURI?: URI | string | null): PictureElement {
    return PageElement.fromBaseJSON(new PictureElement(json), json)
      .setEnhance(json.enhance === true)
      .setEditablePicture(json.picture ? EditablePicture.fromJSON(json.picture, baseURI) : null)
      .setFrame(json.frame ? Frame.fromJSON(json.frame, baseURI) : null)
      .setFrameScale(json.frameScale ?? 1);
  }

  override toJSON(): PictureElementJSON {
    const { editablePicture, frame, frameScale } = this;
    return {
      ...super.toJSON(),
      type: PICTURE_ELEMENT_TYPE,
      ...(this.enhance && { enhance: true }),
      ...(editablePicture && { picture: editablePicture.toJSON() }),
      ...(frame && { frame: frame.toJSON() }),
      ...(frameScale !== 1 && { frameScale }),
    };
  }

  /** Cropping and filters are always the copy's own; `deep` copies the underlying picture too. */
  clone(deep = false, refreshId = false): PictureElement {
    const picture = this.editablePicture;
    return this.createClone(new PictureElement(this.getArgs(refreshId)))
      .setEditablePicture(picture && (deep ? picture.clone(true) : copyEdits(picture)))
      .setRestrictions(this.getRestrictions())
      .setFrame(this.frame)
      .setFrameScale(this.frameScale)
      .setEnhance(this.enhance);
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    this.editablePicture?.setTransactionManager(manager);
  }

  // The picture

  /** The underlying picture, without cropping and filters. */
  getPicture(): Picture | null {
    return this.editablePicture?.getOriginal() ?? null;
  }

  getEditablePicture(): EditablePicture | null {
    return this.editablePicture;
  }

  getPictureById(id: string): Picture | null {
    const picture = this.getPicture();
    return picture && findPictureById(picture, id);
  }

  /** An editable picture is copied with its cropping and filters; any other starts without them, and unmirrored. */
  setPicture(picture: Picture | null): this {
    if (picture === this.editablePicture || picture === this.getPicture()) return this;
    if (picture instanceof EditablePicture) return this.setEditablePicture(picture.clone(true));
    return this.setMirrored(false).setEditablePicture(
      picture ? new EditablePicture(picture) : null,
    );
  }

  setEditablePicture(editablePicture: EditablePicture | null): this {
    // The history names this very object as the one that was cropped and filtered.
    const picture = isReplaying(this) ? editablePicture : this.normalize(editablePicture);
    const previous = this.editablePicture;
    if (picture === previous) return this;

    previous?.setTransactionManager(null);
    previous?.onReplace.disconnect(this.setPicture, this);
    previous?.onDelete.disconnect(this.clear, this);
    previous?.onChange.disconnect(this.pictureChange, this);
    previous?.onSourceChange.disconnect(this.pictureChange, this);
    this.editablePicture = picture;
    picture?.setTransactionManager(this.getTransactionManager());
    picture?.onReplace.connect(this.setPicture, this);
    picture?.onDelete.connect(this.clear, this);
    picture?.onChange.connect(this.pictureChange, this);
    picture?.onSourceChange.connect(this.pictureChange, this);

    this.record(this.setEditablePicture, previous, picture);
    this.change();
    this.onSetPicture.emit(picture);
    return this;
  }

  /** The same edits over the object that the composition already uses for this local picture. */
  normalize(picture: EditablePicture | null): EditablePicture | null {
    if (picture === null || !this.isInComposition()) return picture;
    const shared = this.findSharedPicture(picture.getOriginal());
    if (shared === null || shared === picture.getOriginal()) return picture;
    return new EditablePicture(shared, picture.getCropping(), picture.getFilters());
  }

  private findSharedPicture(own: Picture): Picture | null {
    const localId = own.getLocalId();
    for (const group of this.getComposition().getPageGroups()) {
      for (const element of group.getStack()) {
        if (element === this || !(element instanceof PictureElement)) continue;
        const other = element.getPicture();
        if (other?.getLocalId() !== localId) continue;
        if (!(other instanceof QemPicture && own instanceof RemotePicture)) return other;
      }
    }
    return null;
  }

  normalizePictureReference(): void {
    this.setEditablePicture(this.editablePicture);
  }

  private pictureChange(): void {
    this.change();
  }

  override isEmpty(): boolean {
    return this.editablePicture === null;
  }

  clear(): this {
    return this.setPicture(null);
  }

  private demandPicture(): EditablePicture {
    if (this.editablePicture === null) throw new IllegalStateError("No picture set");
    return this.editablePicture;
  }

  /** In pixels, with the picture's orientation applied. An upload sends as many of them as the print needs. */
  getPictureSize(): Dimension {
    const source = this.demandPicture().getSource();
    return new Dimension(source.getWidth(), source.getHeight());
  }

  /** What the frame leaves to the picture, in millimetres. */
  getPictureArea(): Dimension {
    const size = this.getSize();
    return this.frame ? size.subInsets(this.frame.getEffectivePadding(this)) : size;
  }

  /** Whether the printer is asked to enhance the picture. */
  isEnhance(): boolean {
    return this.enhance;
  }

  setEnhance(enhance: boolean): this {
    if (!this.record(this.setEnhance, this.enhance, enhance)) return this;
    this.enhance = enhance;
    this.change(CompositionChangeVisibility.NONE);
    return this;
  }

  /** A filtered picture is printed as the customer made it. */
  isEnhanceEffective(): boolean {
    return this.enhance && (this.editablePicture?.getFilters().isEmpty() ?? false);
  }

  // Cropping

  isCropAllowed(): boolean {
    return !this.isEmpty();
  }

  getCropping(): Cropping {
    return this.demandPicture().getCropping();
  }

  setCropping(cropping: Cropping): this {
    this.demandPicture().setCropping(crop.raiseToMinimum(this, cropping));
    return this;
  }

  resetCropping(): this {
    this.demandPicture().resetCropping();
    return this;
  }

  getEffectiveCropping(): Cropping {
    return crop.getCoveringCropping(this, this.getCroppingInPixels().getSize());
  }

  getCroppingInPixels(): RotatedRectangle {
    return crop.toPixels(this, this.getCropping());
  }

  getEffectiveCroppingInPixels(): RotatedRectangle {
    return crop.toPixels(this, this.getEffectiveCropping());
  }

  /** In pixels, at the present crop rotation. */
  getMaxCropSize(): Dimension {
    return crop.toPixels(this, crop.getCoveringCropping(this, this.getPictureSize())).getSize();
  }

  getMinCropSize(): Dimension {
    return crop.toPixels(this, crop.getCoveringCropping(this, crop.SMALLEST_CROP)).getSize();
  }

  /** A whole number from 0 for the largest crop to 100 for the smallest. */
  getCropZoom(): number {
    return this.isEmpty() ? 0 : crop.getZoom(this);
  }

  /** A gesture passes the cropping that it started with, so that its steps don't add up errors. */
  setCropZoom(zoom: number, startCropping: Cropping | null = null): this {
    crop.setZoom(this, zoom, startCropping);
    return this;
  }

  getCropRotation(): number {
    return this.editablePicture?.getCropping().getRotation() ?? 0;
  }

  setCropRotation(rotation: number, startCropping: Cropping | null = null): this {
    crop.setRotation(this, rotation, startCropping);
    return this;
  }

  // The frame

  getFrame(): Frame | null {
    return this.frame;
  }

  setFrame(frame: Frame | null): this {
    if (!this.record(this.setFrame, this.frame, frame)) return this;
    this.frame = frame;
    if (!isReplaying(this)) this.correctSize();
    this.change();
    return this;
  }

  /** A larger scale draws a thinner border. */
  getFrameScale(): number {
    return this.frameScale;
  }

  setFrameScale(scale: number): this {
    if (!this.record(this.setFrameScale, this.frameScale, scale)) return this;
    this.frameScale = scale;
    this.change();
    return this;
  }

  /** Back into its slot on an automatically laid out page, else to a size that the frame allows. */
  override correctSize(): void {
    const page = this.isOnPage() ? this.getPage() : null;
    const slot = (
      page?.isAutoLayouting() ? page.getLayout() : null
    )?.getClosestElementLayoutToElement(
      this,
      (candidate) => candidate instanceof PictureElementLayout,
      SLOT_DISTANCE,
    );
    if (slot) slot.apply(this, page?.isMultipageLayouted());
    else if (this.frame) this.setSize(this.frame.getValidSize(this));
  }

  override getMinWidth(height?: number): number {
    const limit = super.getMinWidth(height);
    return stricter(Math.max, limit, this.frame?.getMinWidth(this, height, limit));
  }

  override getMinHeight(width?: number): number {
    const limit = super.getMinHeight(width);
    return stricter(Math.max, limit, this.frame?.getMinHeight(this, width, limit));
  }

  override getMaxWidth(height?: number): number {
    const limit = super.getMaxWidth(height);
    return stricter(Math.min, limit, this.frame?.getMaxWidth(this, height, limit));
  }

  override getMaxHeight(width?: number): number {
    const limit = super.getMaxHeight(width);
    return stricter(Math.min, limit, this.frame?.getMaxHeight(this, width, limit));
  }

  override getValidWidth(width: number, height: number): number {
    const valid = super.getValidWidth(width, height);
    return this.frame?.getValidWidth(this, valid, height) ?? valid;
  }

  override getValidHeight(width: number, height: number): number {
    const valid = super.getValidHeight(width, height);
    return this.frame?.getValidHeight(this, width, valid) ?? valid;
  }

  override getResizeRestriction(): ResizeRestriction {
    const { frame } = this;
    const width = this.getWidth();
    const height = this.getHeight();
    const hasOneShape =
      frame !== null &&
      frame.getMinWidth(this, height) === frame.getMaxWidth(this, height) &&
      frame.getMinHeight(this, width) === frame.getMaxHeight(this, width);
    return hasOneShape ? ResizeRestriction.KEEP_ASPECT_RATIO : ResizeRestriction.NONE;
  }

  override isMaximizable(): boolean {
    if (this.frame === null) return true;
    const width = this.getPage().getWidth();
    const height = this.getPage().getHeight();
    const missingWidth = this.frame.getValidWidth(this, width, height) - width;
    const missingHeight = this.frame.getValidHeight(this, width, height) - height;
    return Math.abs(missingWidth) < LENGTH_ROUNDING && Math.abs(missingHeight) < LENGTH_ROUNDING;
  }

  /** Keeps a shape that the frame allows: copies for the print and the next opening would enforce it. */
  override getConversionScale(scaleX: number, scaleY: number): Point {
    const scale = super.getConversionScale(scaleX, scaleY);
    const scaled = this.getSize().scale(scale.x, scale.y);
    const valid = this.frame?.getValidSize(scaled) ?? scaled;
    if (valid.equals(scaled)) return scale;
    return new Point(valid.getWidth() / this.getWidth(), valid.getHeight() / this.getHeight());
  }

  // The bleed

  /** Stretches edges that end at the trim line over the bleed; returns whether there were any. */
  correctForBleed(): boolean {
    return this.isOnPage() && this.moveEdges(getRectangleOverBleed(this, getBleedTarget(this)));
  }

  /** Takes edges that lie in the bleed back to the trim line; returns whether there were any. */
  pullOutFromBleed(): boolean {
    return this.isOnPage() && this.moveEdges(getRectangleOutOfBleed(this, getBleedTarget(this)));
  }

  private moveEdges(rectangle: RotatedRectangle | null): boolean {
    if (rectangle !== null) this.setRectangle(rectangle);
    return rectangle !== null;
  }

  // Layouts

  override isAutoLayouted(): boolean {
    return true;
  }

  override manuallyEdited(): this {
    this.getPage().setAutoLayouting(false);
    return this;
  }

  createLayout(forPageGroup = false): PictureElementLayout {
    const frameId = this.frame?.getId() ?? null;
    return new PictureElementLayout({ ...this.createLayoutArgs(forPageGroup), frameId });
  }

  // Checks

  /** The pixels that the whole picture needs for its shown part to reach the resolution. */
  getBestPictureSize(printResolution: number): Dimension {
    return this.isEmpty() ? Dimension.EMPTY : crop.getBestPictureSize(this, printResolution);
  }

  override calculatePrintQuality(printResolution: number): PrintQuality {
    if (this.isEmpty()) return PrintQuality.GOOD;
    const size = this.getPictureSize();
    // An order uploads the picture at this size, in whole pixels: that must do when the design is opened again.
    const best = this.getBestPictureSize(printResolution).floor();
    const isTooSmall = size.getWidth() < best.getWidth() || size.getHeight() < best.getHeight();
    return isTooSmall ? PrintQuality.BAD : PrintQuality.GOOD;
  }

  override isUsingExternalResources(): boolean {
    if (this.frame !== null) return true;
    const picture = this.getPicture();
    return picture !== null && !(picture instanceof HybridPicture || isUploadablePicture(picture));
  }

  override getValidationChecks(): readonly ValidationCheck[] {
    return [ValidationCheck.EmptyPicture, ValidationCheck.BadPictureQuality];
  }

  override validate(validator: Validator): Validator {
    for (const check of validator.resolveValidationChecks(this)) {
      if (check === ValidationCheck.EmptyPicture) {
        if (this.isEmpty()) validator.addFailure(check, this);
      } else if (check === ValidationCheck.BadPictureQuality) {
        const { printResolution } = validator.getConfig();
        if (printResolution == null) throw new IllegalArgumentError("No print resolution set");
        if (this.getPrintQuality(printResolution) === PrintQuality.BAD) {
          validator.addFailure(check, this);
        }
      }
    }
    return validator;
  }
}

/** Shared filters would lose their transaction manager to the copy, and with it their undo. */
function copyEdits(picture: EditablePicture): EditablePicture {
  const filters = picture.getFilters().clone();
  return new EditablePicture(picture.getOriginal(), picture.getCropping(), filters);
}

/** A frame answers with an infinite limit when none of its shapes fits; that is no size to set. */
function stricter(choose: typeof Math.min, own: number, ofFrame: number | undefined): number {
  return ofFrame !== undefined && Number.isFinite(ofFrame) ? choose(own, ofFrame) : own;
}
