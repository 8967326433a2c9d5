import type { CroppingRecord } from "../../io/cropping";
import type { EditablePicture } from "../../picedit/editor/editable-picture";
import { Filters, type FiltersSource } from "../../picedit/filters/filters";
import {
  PictureConnectivityProblem,
  PictureProblemType,
  PictureQualityProblem,
} from "../checks/problems";
import { setProblem } from "../checks/set-problem";
import { Operation } from "../model/permissions";
import { readNumber } from "../model/stored-values";
import { CropableElement } from "./cropable-element";
import {
  Element,
  type ElementProperties,
  type ElementRecord,
  ElementType,
  readProperties,
} from "./element";

type Picture = nuvel.io.Picture;

export interface PictureElementRecord extends ElementRecord {
  readonly picture?: object | null;
  readonly decoEffectGroupId?: string | null;
  readonly background?: boolean;
  readonly variableName?: string | null;
  readonly filters?: FiltersSource;
  readonly cropping?: CroppingRecord | null;
  readonly contentRotation?: number;
  readonly imageEnhancement?: boolean;
}

export interface PictureElementProperties extends ElementProperties {
  readonly picture?: Picture | null;
  readonly decoEffectGroupId?: string | null;
  /** Whether it is the page's background picture. */
  readonly background?: boolean;
  readonly variableName?: string | null;
  readonly cropping?: qem.io.Cropping | null;
  readonly contentRotation?: number;
  readonly filters?: FiltersSource;
  readonly imageEnhancement?: boolean;
}

const CROPPING_VERSION = "qem.composition.PictureElement.croppingOutputVersion";
/** The share of its pixels that a copy may lack, which an upload has made for just this place. */
const ROUNDING = 0.01;
/** What a frame leaves of the picture at least. */
const MIN_PICTURE_LENGTH = 5;

/** The content rotation that shows a picture upright. */
export function getUprightRotation(picture: Picture | null): number {
  return picture ? (nuvel.io.orientationToRotation(picture.getOrientation()) * Math.PI) / 2 : 0;
}

/** A frame for a photo. */
export class PictureElement extends CropableElement implements EditablePicture {
  static {
    Element.kinds.set(ElementType.PICTURE, this);
  }

  private picture: Picture | null = null;
  private decoEffectGroupId: string | null;
  private background: boolean;
  private readonly variableName: string | null;
  private filters: Filters;
  private imageEnhancement: boolean | undefined;

  constructor(properties: PictureElementProperties) {
    super(ElementType.PICTURE, properties);
    this.follow(properties.picture ?? null);
    this.decoEffectGroupId = properties.decoEffectGroupId ?? null;
    this.background = properties.background ?? false;
    this.variableName = properties.variableName ?? null;
    this.cropping = properties.cropping ?? null;
    this.contentRotation = properties.contentRotation ?? 0;
    this.filters = Filters.fromObject(properties.filters);
    this.imageEnhancement = properties.imageEnhancement;
  }

  static override fromObject(record: PictureElementRecord): PictureElement {
    const picture = record.picture ? nuvel.io.Picture.fromObject(record.picture) : null;
    const { cropping } = record;
    return new PictureElement({
      ...readProperties(record),
      picture: picture && qem.io.HybridPicture.wrap(picture),
      decoEffectGroupId: record.decoEffectGroupId,
      background: Boolean(record.background),
      variableName: record.variableName,
      cropping: picture && cropping && qem.io.Cropping.fromObject(cropping, picture.getDimension()),
      contentRotation: readNumber("content rotation", record.contentRotation ?? 0),
      filters: record.filters,
      imageEnhancement: record.imageEnhancement ?? undefined,
    });
  }

  override toObject(): PictureElementRecord {
    const { cropping, imageEnhancement } = this;
    const version = nuvel.config.getInt(CROPPING_VERSION, 1);
    const picture = this.picture?.toObject() ?? null;
    // Version 0 counts the pixels of what is written, which may be a smaller copy on the server.
    const writtenSize =
      picture && version === 0 ? nuvel.io.Picture.fromObject(picture).getDimension() : null;
    return {
      ...super.toObject(),
      picture,
      decoEffectGroupId: this.decoEffectGroupId,
      background: this.background,
      variableName: this.variableName,
      filters: this.filters.toObject(),
      cropping: picture && cropping ? cropping.toObject(version, writtenSize) : null,
      contentRotation: this.contentRotation,
      ...(imageEnhancement !== undefined && { imageEnhancement }),
    };
  }

  override clone(): PictureElement {
    return new PictureElement({
      ...this.getProperties(),
      picture: this.picture,
      decoEffectGroupId: this.decoEffectGroupId,
      background: this.background,
      variableName: this.variableName,
      cropping: this.cropping,
      contentRotation: this.contentRotation,
      filters: this.filters,
      imageEnhancement: this.imageEnhancement,
    });
  }

  override remember(): () => void {
    const restoreElement = super.remember();
    const { picture, decoEffectGroupId, background, cropping, contentRotation } = this;
    const { filters, imageEnhancement } = this;
    return () => {
      if (picture !== this.picture) this.setPicture(picture);
      this.setBackground(background);
      restoreElement();
      Object.assign(this, {
        decoEffectGroupId,
        cropping,
        contentRotation,
        filters,
        imageEnhancement,
      });
      this.change();
    };
  }

  onEditablePictureChanged(): nuvel.ListenerList<PictureElement> {
    return nuvel.listOf(this, "onEditablePictureChanged");
  }

  protected override announce(): void {
    super.announce();
    this.onEditablePictureChanged().trigger(this);
  }

  setEditMode(isInEditMode: boolean): void {
    if (isInEditMode) this.beginUpdate();
    else this.endUpdate();
  }

  getPicture(): Picture | null {
    return this.picture;
  }

  setPicture(picture: Picture | null, keepCropping = false): void {
    if (picture === this.picture) {
      this.getValidator().validate();
      return;
    }
    // Another object may stand for the same photo.
    if (!keepCropping && picture?.getId() !== this.picture?.getId()) {
      this.cropping = null;
      this.contentRotation = getUprightRotation(picture);
      this.setMirrored(false);
    }
    this.follow(picture);
    this.beginUpdate();
    this.setError(null);
    this.change().endUpdate();
    this.getComposition()?.triggerPicturesChanged();
  }

  /** Shows what the other element shows, as it shows it. */
  copyContent(source: PictureElement): void {
    this.beginUpdate();
    this.setPicture(source.picture);
    this.setError(source.getError());
    this.setFilters(source.filters);
    this.setContentRotation(source.contentRotation);
    this.setCropping(this.adaptCropping(source));
    this.setMirrored(source.isMirrored());
    this.imageEnhancement = source.imageEnhancement;
    this.endUpdate();
  }

  private follow(picture: Picture | null): void {
    if (this.picture instanceof nuvel.Object) this.picture.onChanged().remove(this.refresh, this);
    this.picture = picture;
    if (picture instanceof nuvel.Object) picture.onChanged().add(this.refresh, this);
  }

  /** The picture was sent, or its file has been found again. */
  private refresh(): void {
    this.beginUpdate();
    this.setError(null);
    this.change().endUpdate();
  }

  override isEmpty(): boolean {
    return this.picture === null;
  }

  override isOpaque(): boolean {
    return !this.isEmpty() && !this.getActiveDecoEffect()?.getCutmask();
  }

  override getContentSize(): nuvel.Dimension {
    return this.picture?.getDimension() ?? nuvel.Dimension.EMPTY;
  }

  getTargetSize(): nuvel.Dimension {
    return this.getPictureArea(this.getActiveDecoEffect()).getSize();
  }

  getTrimShape(): nuvel.Dimension {
    return this.getTargetSize();
  }

  getQuarterTurns(): number {
    return Math.round(this.contentRotation / (Math.PI / 2)) & 3;
  }

  getFilters(): Filters {
    return this.filters;
  }

  setFilters(filters: FiltersSource): void {
    this.filters = Filters.fromObject(filters);
    this.change();
  }

  getVariableName(): string | null {
    return this.variableName;
  }

  isImageEnhancement(): boolean {
    return this.imageEnhancement ?? false;
  }

  setImageEnhancement(imageEnhancement: boolean): void {
    this.imageEnhancement = imageEnhancement;
    this.change();
  }

  getDecoEffectGroupId(): string | null {
    return this.decoEffectGroupId;
  }

  setDecoEffectGroupId(id: string | null): void {
    if (id === this.decoEffectGroupId) return;
    this.decoEffectGroupId = id;
    this.change();
  }

  setDecoEffectGroup(group: qem.resources.DecoEffectGroup | null): void {
    this.setDecoEffectGroupId(group?.getId() ?? null);
    this.correctSize();
  }

  /** Null without a group, while it loads, and when it couldn't be loaded. */
  getDecoEffectGroup(): qem.resources.DecoEffectGroup | null {
    const id = this.decoEffectGroupId;
    const { resources } = qem.resources;
    if (!id || !resources.isDecoEffectGroupLoaded(id)) return null;
    return nuvel.tryCall(() => resources.getDecoEffectGroup(id), null);
  }

  override getActiveDecoEffect(): qem.resources.DecoEffect | null {
    return this.getDecoEffectGroup()?.getActiveEffect(this.getWidth(), this.getHeight()) ?? null;
  }

  isActiveDecoEffectLoaded(): boolean {
    return this.getActiveDecoEffect() !== null;
  }

  override getMinWidth(): number {
    return MIN_PICTURE_LENGTH + (this.getActiveDecoEffect()?.getPadding(0, 0).getHorizontal() ?? 0);
  }

  override getMinHeight(): number {
    return MIN_PICTURE_LENGTH + (this.getActiveDecoEffect()?.getPadding(0, 0).getVertical() ?? 0);
  }

  override correctSize(): void {
    this.correctAspectRatio();
    super.correctSize();
  }

  /** Shortens one side until the group has an effect for the shape, if that helps. */
  correctAspectRatio(): void {
    const effects = this.getDecoEffectGroup()?.getEffects() ?? [];
    const [width, height] = [this.getWidth(), this.getHeight()];
    for (let percent = 100; effects.length > 0 && percent >= 10; percent--) {
      const share = percent / 100;
      for (const [w, h] of [
        [width * share, height],
        [width, height * share],
      ]) {
        if (!effects.some((effect) => effect.isMadeFor(w, h))) continue;
        this.setSize(w, h);
        return;
      }
    }
  }

  isBackground(): boolean {
    return this.background;
  }

  setBackground(background: boolean): void {
    if (background === this.background) return;
    this.background = background;
    this.change();
    this.onPermissionsChanged().trigger(this);
  }

  useAsPageBackground(): void {
    this.getPage()?.setBackgroundPicture(this);
  }

  useAsViewBackground(view = this.getPage()?.getViewPage()?.getView()): void {
    view?.setBackgroundPicture(this);
  }

  isSetPictureAllowed(): boolean {
    return this.isAllowed(Operation.CHANGE_PICTURE);
  }

  override isMoveAllowed(): boolean {
    return !this.background && super.isMoveAllowed();
  }

  override isResizeAllowed(): boolean {
    return !this.background && super.isResizeAllowed();
  }

  override isRotateAllowed(): boolean {
    return !this.background && super.isRotateAllowed();
  }

  override isSelectable(): boolean {
    return super.isSelectable() || this.isSetPictureAllowed() || this.isCropAllowed();
  }

  /** The pixels that the whole picture needs to print well. */
  getMaxSize(): nuvel.Dimension {
    const item = this.getCartItem();
    if (!this.picture || !item) return nuvel.Dimension.EMPTY;
    const density = (item.getProductResolution() / 1000) * item.getProductCoefficient();
    const [content, crop] = [this.getContentSize(), this.getEffectiveCropping()];
    // In the picture's own directions: the width of a photo that was taken upright lies along the element's height.
    const frame = this.getContentFrame(null);
    return new nuvel.Dimension(
      (frame.getWidth() * density * content.getWidth()) / crop.getWidth(),
      (frame.getHeight() * density * content.getHeight()) / crop.getHeight(),
    );
  }

  override validate(validator: nuvel.validation.Validator): void {
    super.validate(validator);
    const { CONNECTIVITY, QUALITY } = PictureProblemType;
    const isOffline = this.isRemote() && !qem.runtime.Runtime.get().isOnline();
    const create = () => new PictureConnectivityProblem(this);
    if (setProblem(validator, CONNECTIVITY, isOffline, create)) {
      this.announce();
      if (isOffline) return;
    }
    const lack = this.getMaxSize().sub(this.getContentSize().scale(1 + ROUNDING));
    setProblem(validator, QUALITY, lack.getMaximum() > 0, () => new PictureQualityProblem(this));
  }

  private isRemote(): boolean {
    const { Picture } = qem.io;
    return (
      this.picture instanceof Picture && this.picture.getLocation() === Picture.LOCATION_REMOTE
    );
  }
}
