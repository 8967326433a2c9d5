import { type Color, RGBColor } from "@/zirca/Color";
import { expose } from "@/zirca/expose";
import { Direction } from "@/zirca/math/Direction";
import { isEqual } from "@/zirca/protocols";
import { AbstractBackground, background } from "./AbstractBackground";
import { toColor } from "./ColorBackground";

export const GRADIENT_BACKGROUND_TYPE = "gradient";

export interface GradientBackgroundArgs {
  readonly startColor?: Color | string;
  readonly endColor?: Color | string;
  /** Where the end colour lies; `CENTER` makes a radial gradient. Stored as its number. */
  readonly direction?: Direction;
}

export interface GradientBackgroundJSON extends GradientBackgroundArgs {
  readonly type: typeof GRADIENT_BACKGROUND_TYPE;
  readonly startColor?: string;
  readonly endColor?: string;
}

/** A background that runs from one colour to another; by default from black down to white. */
@expose("composer.GradientBackground")
@background(GRADIENT_BACKGROUND_TYPE)
export class GradientBackground extends AbstractBackground {
  private readonly startColor: Color;
  private readonly endColor: Color;
  private readonly direction: Direction;

  constructor({ startColor, endColor, direction }: GradientBackgroundArgs = {}) {
    super();
    this.startColor = toColor(startColor ?? new RGBColor(0, 0, 0));
    this.endColor = toColor(endColor ?? new RGBColor(1, 1, 1));
    this.direction = direction ?? Direction.SOUTH;
  }

  static fromJSON(json: GradientBackgroundJSON): GradientBackground {
    return new GradientBackground(json);
  }

  toJSON(): GradientBackgroundJSON {
    return {
      type: GRADIENT_BACKGROUND_TYPE,
      startColor: this.startColor.toJSON(),
      endColor: this.endColor.toJSON(),
      direction: this.direction,
    };
  }

  equals(other: unknown): boolean {
    return isEqual<GradientBackground>(
      this,
      other,
      ({ startColor, endColor, direction }) =>
        this.direction === direction &&
        this.startColor.equals(startColor) &&
        this.endColor.equals(endColor),
    );
  }

  getStartColor(): Color {
    return this.startColor;
  }

  getEndColor(): Color {
    return this.endColor;
  }

  getDirection(): Direction {
    return this.direction;
  }
}
