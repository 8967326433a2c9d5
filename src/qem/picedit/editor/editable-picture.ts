import { Filters, type FiltersSource } from "../filters/filters";

/** A picture with its filters, cropping and rotation: a picture element, a print, or a working copy of one. */
export interface EditablePicture {
  getPicture(): nuvel.io.Picture | null;
  getFilters(): FiltersSource;
  setFilters(filters: Filters): void;
  /** Of the picture as it is stored, before any rotation. */
  getCropping(): qem.io.Cropping | null;
  setCropping(cropping: qem.io.Cropping | null): void;
  getContentRotation(): number;
  setContentRotation(radians: number): void;
  isMirrored(): boolean;
  /** The shape to which the picture is cut. */
  getTargetSize(): nuvel.Dimension;
  /** The shape, as the picture is seen, to which even a cropping is trimmed. Null when all of it is shown. */
  getTrimShape?(): nuvel.Dimension | null;
  /** Of a design's picture, which may have been turned in its frame. Others are seen upright. */
  getQuarterTurns?(): number;
  /** The changes in edit mode are announced once, at its end. */
  setEditMode(isInEditMode: boolean): void;
  onEditablePictureChanged(): nuvel.ListenerList<EditablePicture>;
}

export interface EditablePictureProvider {
  getEditablePicture(): EditablePicture | null;
  onEditablePictureSelected(): nuvel.ListenerList<EditablePicture | null>;
}

/** Of the one large picture at which the user is looking: it loads before the thumbnails of any list. */
export const FOREGROUND_PRIORITY = 2000;

/** Gives the target the filters, cropping and rotation of the source, as one change. */
export function copyEdits(source: EditablePicture, target: EditablePicture): void {
  target.setEditMode(true);
  target.setFilters(Filters.fromObject(source.getFilters()));
  target.setCropping(source.getCropping());
  target.setContentRotation(source.getContentRotation());
  target.setEditMode(false);
}

/** From the picture as it is stored to the picture as it is seen. */
export function getQuarterTurns(editable: EditablePicture): number {
  return (
    editable.getQuarterTurns?.() ??
    nuvel.io.orientationToRotation(editable.getPicture()?.getOrientation() ?? 0)
  );
}

/** Moves a widget's listener from one provider to the next. */
export function switchProvider(
  from: EditablePictureProvider | null,
  to: EditablePictureProvider | null,
  listener: (picture: EditablePicture | null) => void,
  widget: object,
): void {
  if (from && !nuvel.isDestroyed(from)) from.onEditablePictureSelected().remove(listener, widget);
  to?.onEditablePictureSelected().add(listener, widget);
  listener.call(widget, to?.getEditablePicture() ?? null);
}

/** A working copy, whose changes leave the wrapped picture alone. */
export class EditablePictureWrapper implements EditablePicture {
  private filters: Filters;
  private cropping: qem.io.Cropping | null;
  private contentRotation: number;
  private isInEditMode = false;
  private hasPendingChange = false;

  constructor(private readonly wrapped: EditablePicture) {
    this.filters = Filters.fromObject(wrapped.getFilters());
    this.cropping = wrapped.getCropping();
    this.contentRotation = wrapped.getContentRotation();
  }

  onEditablePictureChanged(): nuvel.ListenerList<EditablePicture> {
    return nuvel.listOf(this, "onEditablePictureChanged");
  }

  setEditMode(isInEditMode: boolean): void {
    this.isInEditMode = isInEditMode;
    if (this.hasPendingChange) this.announce();
  }

  private announce(): void {
    this.hasPendingChange = this.isInEditMode;
    if (!this.isInEditMode) this.onEditablePictureChanged().trigger(this);
  }

  getPicture(): nuvel.io.Picture | null {
    return this.wrapped.getPicture();
  }

  isMirrored(): boolean {
    return this.wrapped.isMirrored();
  }

  getTargetSize(): nuvel.Dimension {
    return this.wrapped.getTargetSize();
  }

  getTrimShape(): nuvel.Dimension | null {
    return this.wrapped.getTrimShape?.() ?? null;
  }

  getQuarterTurns(): number {
    return getQuarterTurns(this.wrapped);
  }

  getFilters(): Filters {
    return this.filters;
  }

  setFilters(filters: Filters): void {
    this.filters = filters;
    this.announce();
  }

  getCropping(): qem.io.Cropping | null {
    return this.cropping;
  }

  setCropping(cropping: qem.io.Cropping | null): void {
    this.cropping = cropping;
    this.announce();
  }

  getContentRotation(): number {
    return this.contentRotation;
  }

  setContentRotation(radians: number): void {
    this.contentRotation = radians;
    this.announce();
  }
}
