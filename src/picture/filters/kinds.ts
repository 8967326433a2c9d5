/*
 * Turns the options of the simpler filters into the values that their shader formulas read. The id
 * given to super() selects the formula, and getShaderOptions() adds derived numbers and splines to
 * the plain option positions. Work that depends only on the options is thus done once per drawing
 * instead of once per pixel. Two of the filters go further and rebuild their splines only when
 * their option changes.
 */
import { rgbToHSL } from "@/zirca/color/conversion";
import { createLevelSpline } from "./AdjustmentFilter";
import { filter } from "./Filter";
import type { FilterOption } from "./FilterOption";
import { FilterSpline, FilterSplinePoint } from "./FilterSpline";
import { ShaderFilter } from "./ShaderFilter";

@filter("grayscale")
export class GrayscaleFilter extends ShaderFilter {
  /**
   * The id is the one in the decorator and, with "Filter" added, the key in `shaders`.
   */
  constructor() {
    super("grayscale");
  }
}

@filter("sepia")
export class SepiaFilter extends ShaderFilter {
  constructor() {
    super("sepia");
  }
}

@filter("negative")
export class NegativeFilter extends ShaderFilter {
  constructor() {
    super("negative");
  }
}

/** Turns every hue; at 100 it has gone once round. */
@filter("hueshift")
export class HueShiftFilter extends ShaderFilter {
  private readonly shift = this.addOption("shift");

  constructor() {
    super("hueshift");
  }

  /**
   * Both ends leave the picture as it is: a whole turn brings a hue of 0.3 to 1.3, which the
   * shader takes back to 0.3.
   */
  override hasEffect(): boolean {
    return this.shift.getValue() !== 0 && this.shift.getValue() !== 100;
  }
}

@filter("nighttime")
export class NighttimeFilter extends ShaderFilter {
  private readonly intensity = this.addOption("intensity");

  constructor() {
    super("nighttime");
  }

  /**
   * At intensity 0 all three factors are 1 and change nothing. At 0.8 they are 0.44, 1.8 and 1.4;
   * the last two are exponents, so they darken: a lightness of 0.5 becomes about 0.29.
   */
  override getShaderOptions(): Record<string, number | FilterSpline> {
    const intensity = this.intensity.getFloat();
    return {
      ...super.getShaderOptions(),
      saturationFactor: 1 - 0.7 * intensity,
      luminanceFactor: 1 + intensity,
      redGreenFactor: 1 + 0.5 * intensity,
    };
  }
}

@filter("cinematic")
export class CinematicFilter extends ShaderFilter {
  private readonly intensity = this.addOption("intensity");
  /** Red, green and blue. */
  private readonly splines = [
    new FilterSpline([
      new FilterSplinePoint(0, 0, 0.4, 0.05),
      new FilterSplinePoint(1, 1, 0.6, 0.6),
    ]),
    new FilterSpline([
      new FilterSplinePoint(0, 0, 0.4, 0.25),
      new FilterSplinePoint(1, 1, 0.6, 0.6),
    ]),
    new FilterSpline([
      new FilterSplinePoint(0, 0, 0.3, 0.5),
      new FilterSplinePoint(1, 0.98, 0.5, 0.8),
    ]),
  ];

  constructor() {
    super("cinematic");
  }

  getSplines(): FilterSpline[] {
    // The list is a copy, but the splines in it are the filter's own.
    return [...this.splines];
  }

  override getShaderOptions(): Record<string, number | FilterSpline> {
    const [redSpline, greenSpline, blueSpline] = this.splines;
    const intensity = this.intensity.getFloat();
    return {
      ...super.getShaderOptions(),
      restIntensity: 1 - intensity,
      redSpline,
      greenSpline,
      blueSpline,
    };
  }
}

/** Mixes the picture with itself in the hue of one colour. */
@filter("colorize")
export class ColorizeFilter extends ShaderFilter {
  /**
   * With a range up to 255, the position of each option is the component from 0 to 1 that
   * rgbToHSL() is given below.
   */
  private readonly red = this.addOption("red", 0, 0, 255);
  private readonly green = this.addOption("green", 0, 0, 255);
  private readonly blue = this.addOption("blue", 0, 0, 255);
  private readonly tint = this.addOption("tint");

  constructor() {
    super("colorize");
  }

  /**
   * Without tint the formula returns the pixel itself, whatever colour is chosen.
   */
  override hasEffect(): boolean {
    return this.tint.getValue() !== 0;
  }

  override getShaderOptions(): Record<string, number | FilterSpline> {
    // Only the hue of the chosen colour counts; its saturation and lightness are dropped. Red 255,
    // green 0 and blue 240 give a hue of about 0.84.
    const [hue] = rgbToHSL([this.red.getFloat(), this.green.getFloat(), this.blue.getFloat()]);
    return {
      ...super.getShaderOptions(),
      hue,
      restTint: 1 - this.tint.getFloat(),
    };
  }
}

/** Lets weak colours fade to grey and keeps the strong ones. */
@filter("isolatecolor")
export class IsolateColorFilter extends ShaderFilter {
  private readonly intensity: FilterOption;
  private saturationSpline!: FilterSpline;

  constructor() {
    super("isolatecolor");
    this.intensity = this.addOption("intensity");
    this.intensity.onChange.connect(this.updateSpline, this);
    // Needed once by hand, since the signal reports only later changes and the spline would be
    // undefined until then.
    this.updateSpline();
  }

  override getShaderOptions(): Record<string, number | FilterSpline> {
    return { ...super.getShaderOptions(), saturationSpline: this.saturationSpline };
  }

  private updateSpline(): void {
    const level = this.intensity.getFloat();
    const rest = 1 - level;
    // A new object each time, because WebGLScope uploads a spline again only when it is another
    // object. Intensity 80 gives the points (0, 0), (0.8, 0.8) and (1, 1).
    this.saturationSpline = new FilterSpline([
      new FilterSplinePoint(0, 0, level, 0),
      new FilterSplinePoint(level, level, rest, rest),
      new FilterSplinePoint(1, 1, rest, rest),
    ]);
  }
}

/** Warmer settings raise red and a little green and lower blue; cooler ones the other way. */
@filter("temperature")
export class TemperatureFilter extends ShaderFilter {
  private readonly temperature: FilterOption;
  private redSpline!: FilterSpline;
  private greenSpline!: FilterSpline;
  private blueSpline!: FilterSpline;

  constructor() {
    super("temperature");
    this.temperature = this.addOption("temperature", 0, -100, 100);
    this.temperature.onChange.connect(this.updateSplines, this);
    // The splines must exist before the first drawing, which may come before any change of the
    // option.
    this.updateSplines();
  }

  override getShaderOptions(): Record<string, number | FilterSpline> {
    return {
      ...super.getShaderOptions(),
      redSpline: this.redSpline,
      greenSpline: this.greenSpline,
      blueSpline: this.blueSpline,
    };
  }

  private updateSplines(): void {
    // The range of -100 to 100 becomes -0.4 to 0.4.
    const shift = this.temperature.getValue() / 250;
    this.redSpline = createLevelSpline(shift);
    // Green is raised in both directions, only by different amounts. A temperature of 30 gives the
    // shifts 0.12 for red, 0.03 for green and -0.12 for blue; -30 gives -0.12, 0.06 and 0.12.
    this.greenSpline = createLevelSpline(shift > 0 ? 0.25 * shift : -0.5 * shift);
    this.blueSpline = createLevelSpline(-shift);
  }
}
