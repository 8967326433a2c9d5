import { Operation } from "../model/permissions";
import { Element } from "./element";

type DecoEffect = qem.resources.DecoEffect | null;

/** Picture pixels. */
const MIN_CROP_LENGTH = 50;

/**
 * The part that a former frame showed, by the cropping that was made from it for a frame of another shape. The next
 * frame starts from that part again, so that a photo comes back as it was after several layouts.
 */
const formerParts = new WeakMap<qem.io.Cropping, nuvel.Rectangle>();

/** An element that shows a part of its content, which may be turned inside it. */
export abstract class CropableElement extends Element {
  protected cropping: qem.io.Cropping | null = null;
  protected contentRotation = 0;

  /** Pixels, as they are stored. */
  abstract getContentSize(): nuvel.Dimension;

  /** Null also while the effect isn't loaded. */
  abstract getActiveDecoEffect(): DecoEffect;

  /** Where the content shows in the element. */
  getPictureArea(decoEffect: DecoEffect = null): nuvel.Rectangle {
    const area = decoEffect?.getPictureArea(this.getSize());
    return area ?? new nuvel.Rectangle(0, 0, this.getWidth(), this.getHeight());
  }

  /** The picture area as the content lies in it, that is before the content's rotation. */
  getContentFrame(decoEffect: DecoEffect): nuvel.Dimension {
    return this.turnToContent(this.getPictureArea(decoEffect).getSize());
  }

  /** The box around an upright area, in the content's own directions. */
  turnToContent(size: nuvel.Dimension): nuvel.Dimension {
    if (this.contentRotation === 0) return size;
    const cos = Math.abs(Math.cos(this.contentRotation));
    const sin = Math.abs(Math.sin(this.contentRotation));
    const [width, height] = [size.getWidth(), size.getHeight()];
    return new nuvel.Dimension(width * cos + height * sin, width * sin + height * cos);
  }

  getCropping(): qem.io.Cropping | null {
    return this.cropping;
  }

  setCropping(cropping: qem.io.Cropping | null): void {
    if (nuvel.equals(cropping, this.cropping)) return;
    this.cropping = cropping;
    this.change();
  }

  /** All that the other element shows of the same content, and around it what this frame has room for. */
  protected adaptCropping(other: CropableElement): qem.io.Cropping | null {
    if (!other.cropping || other.isEmpty()) return other.cropping;
    return this.coverPart(formerParts.get(other.cropping) ?? other.getEffectiveCropping());
  }

  /** All of this part of the content, in its pixels, and around it what the frame has room for. */
  coverPart(part: nuvel.Rectangle): qem.io.Cropping {
    const area = this.getContentFrame(this.getActiveDecoEffect()).cover(part.getSize());
    const [x, y] = [part.getX() + area.getX(), part.getY() + area.getY()];
    const rectangle = new nuvel.Rectangle(x, y, area.getWidth(), area.getHeight());
    const cropping = qem.io.Cropping.fromRectangle(rectangle, this.getContentSize());
    formerParts.set(cropping, part);
    return cropping;
  }

  getContentRotation(): number {
    return this.contentRotation;
  }

  setContentRotation(radians: number): void {
    if (radians === this.contentRotation) return;
    this.contentRotation = radians;
    this.change();
  }

  isCropAllowed(): boolean {
    return !this.isEmpty() && this.isAllowed(Operation.CROP);
  }

  isTurnAllowed(): boolean {
    return !this.isEmpty() && this.isAllowed(Operation.TURN);
  }

  /** Whether there is content beyond the frame to bring into it. */
  isPanAllowed(): boolean {
    return (
      this.isCropAllowed() && !this.getEffectiveCropping().getSize().equals(this.getContentSize())
    );
  }

  /** The pixels that are seen: as much of the cropping as has the frame's shape. */
  getEffectiveCropping(decoEffect = this.getActiveDecoEffect()): nuvel.Rectangle {
    const { clamp } = nuvel.math;
    const content = this.getContentSize();
    const crop = this.cropping?.toRectangle(content);
    const fitted = this.getContentFrame(decoEffect).contain(crop?.getSize() ?? content);
    const width = Math.min(Math.max(1, Math.round(fitted.getWidth())), content.getWidth());
    const height = Math.min(Math.max(1, Math.round(fitted.getHeight())), content.getHeight());
    return new nuvel.Rectangle(
      clamp(Math.round(fitted.getX() + (crop?.getX() ?? 0)), 0, content.getWidth() - width),
      clamp(Math.round(fitted.getY() + (crop?.getY() ?? 0)), 0, content.getHeight() - height),
      width,
      height,
    );
  }

  /** Millimetres for one pixel of the content. */
  getContentZoom(): number {
    const frame = this.getContentFrame(this.getActiveDecoEffect());
    return frame.getWidth() / this.getEffectiveCropping().getWidth();
  }

  getMaxCropSize(): nuvel.Dimension {
    const frame = this.getContentFrame(this.getActiveDecoEffect());
    return frame.contain(this.getContentSize()).getSize();
  }

  getMinCropSize(): nuvel.Dimension {
    const largest = this.getMaxCropSize();
    return largest.scale(Math.min(1, MIN_CROP_LENGTH / largest.getMinimum()));
  }

  /** From 0 for the largest cropping to 100 for the smallest. */
  getCropZoom(): number {
    const [min, max] = [this.getMinCropSize().getWidth(), this.getMaxCropSize().getWidth()];
    if (!(max > min)) return 0;
    const share = (this.getEffectiveCropping().getWidth() - min) / (max - min);
    return nuvel.math.clamp(100 - 100 * share, 0, 100);
  }

  setCropZoom(percent: number): void {
    if (this.isEmpty()) return;
    const old = this.getEffectiveCropping().toObject();
    const [min, max] = [this.getMinCropSize().getWidth(), this.getMaxCropSize().getWidth()];
    const width = min + ((100 - percent) * (max - min)) / 100;
    const height = (width * old.height) / old.width;
    const x = old.x - Math.round((width - old.width) / 2);
    const y = old.y - Math.round((height - old.height) / 2);
    const crop = new nuvel.Rectangle(x, y, width, height);
    this.setCropping(qem.io.Cropping.fromRectangle(crop, this.getContentSize()));
  }
}
