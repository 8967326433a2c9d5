import { toRadians } from "@/zirca/math";
import { Rectangle } from "@/zirca/math/Rectangle";
import { RotatedRectangle, type RotatedRectangleJSON } from "@/zirca/math/RotatedRectangle";

/** Far below a pixel, far above what calculating with fractions loses. */
const ROUNDING_ERROR = 1e-9;

/** The part of a picture that is shown, in fractions of its displayed size. */
export class Cropping extends RotatedRectangle {
  /** By default the whole picture; x and y are the centre. */
  constructor(x = 0.5, y = 0.5, width = 1, height = 1, rotation = 0) {
    super(x, y, width, height, rotation);
  }

  static override fromJSON(json: Partial<RotatedRectangleJSON>): Cropping {
    const { x, y, width, height, rotation = 0 } = json;
    return new Cropping(x, y, width, height, toRadians(rotation));
  }

  /** From the centre and size in pixels. */
  static fromPixels(
    imageWidth: number,
    imageHeight: number,
    cropX: number,
    cropY: number,
    cropWidth: number,
    cropHeight: number,
    rotation = 0,
  ): Cropping {
    return new Cropping(
      cropX / imageWidth,
      cropY / imageHeight,
      cropWidth / imageWidth,
      cropHeight / imageHeight,
      rotation,
    );
  }

  toPixels(imageWidth: number, imageHeight: number): RotatedRectangle {
    return new RotatedRectangle(
      this.getX() * imageWidth,
      this.getY() * imageHeight,
      this.getWidth() * imageWidth,
      this.getHeight() * imageHeight,
      this.getRotation(),
    );
  }

  /** Moved and shrunk until it lies within a picture of that size in pixels. */
  fitIntoSize(width: number, height: number): Cropping {
    const pixels = this.toPixels(width, height);
    const fitted = pixels.fitInto(new Rectangle(0, 0, width, height));
    if (fitted === pixels) return this;
    const cropping = Cropping.fromPixels(
      width,
      height,
      fitted.getX(),
      fitted.getY(),
      fitted.getWidth(),
      fitted.getHeight(),
      fitted.getRotation(),
    );
    // A crop along the edge can lie outside by a rounding error, and must not change at each copy.
    return this.isNear(cropping) ? this : cropping;
  }

  hasEffect(): boolean {
    return !this.equals(WHOLE);
  }

  rotateTo(rotation: number): Cropping {
    if (rotation === this.getRotation()) return this;
    return new Cropping(this.getX(), this.getY(), this.getWidth(), this.getHeight(), rotation);
  }

  resizeTo(width: number, height: number): Cropping {
    if (width === this.getWidth() && height === this.getHeight()) return this;
    return new Cropping(this.getX(), this.getY(), width, height, this.getRotation());
  }

  private isNear(other: Cropping): boolean {
    return (
      Math.abs(this.getX() - other.getX()) < ROUNDING_ERROR &&
      Math.abs(this.getY() - other.getY()) < ROUNDING_ERROR &&
      Math.abs(this.getWidth() - other.getWidth()) < ROUNDING_ERROR &&
      Math.abs(this.getHeight() - other.getHeight()) < ROUNDING_ERROR
    );
  }
}

const WHOLE = new Cropping();
