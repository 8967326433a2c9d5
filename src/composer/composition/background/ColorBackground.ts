import { Color, RGBColor } from "@/zirca/Color";
import { expose } from "@/zirca/expose";
import { isEqual } from "@/zirca/protocols";
import { AbstractBackground, background } from "./AbstractBackground";

export const COLOR_BACKGROUND_TYPE = "color";

export interface ColorBackgroundJSON {
  readonly type: typeof COLOR_BACKGROUND_TYPE;
  readonly color: string;
}

export function toColor(color: Color | string): Color {
  return typeof color === "string" ? Color.fromString(color) : color;
}

/** A background of one colour. */
@expose("composer.ColorBackground")
@background(COLOR_BACKGROUND_TYPE)
export class ColorBackground extends AbstractBackground {
  private readonly color: Color;

  constructor(color: Color | string = new RGBColor(0, 0, 0)) {
    super();
    this.color = toColor(color);
  }

  static fromJSON(json: ColorBackgroundJSON): ColorBackground {
    return new ColorBackground(Color.fromJSON(json.color));
  }

  toJSON(): ColorBackgroundJSON {
    return { type: COLOR_BACKGROUND_TYPE, color: this.color.toJSON() };
  }

  equals(other: unknown): boolean {
    return isEqual<ColorBackground>(this, other, ({ color }) => this.color.equals(color));
  }

  getColor(): Color {
    return this.color;
  }
}
