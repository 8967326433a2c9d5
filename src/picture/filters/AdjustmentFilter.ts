import { filter } from "./Filter";
import type { FilterOption } from "./FilterOption";
import { FilterSpline, FilterSplinePoint } from "./FilterSpline";
import { ShaderFilter } from "./ShaderFilter";

/** The brightness, saturation and contrast that the user sets. */
@filter("adjustment")
export class AdjustmentFilter extends ShaderFilter {
  private readonly brightness: FilterOption;
  private readonly saturation: FilterOption;
  private readonly contrast: FilterOption;
  private brightnessSpline!: FilterSpline;
  private saturationSpline!: FilterSpline;
  private contrastSpline!: FilterSpline;

  constructor() {
    super("adjustment");
    this.brightness = this.addOption("brightness", 0, -100, 100);
    this.saturation = this.addOption("saturation", 0, -100, 100);
    this.contrast = this.addOption("contrast", 0, -100, 100);
    this.brightness.onChange.connect(this.updateBrightnessSpline, this);
    this.saturation.onChange.connect(this.updateSaturationSpline, this);
    this.contrast.onChange.connect(this.updateContrastSpline, this);
    this.updateSplines();
  }

  override hasEffect(): boolean {
    return this.getOptions().some((option) => option.getValue() !== 0);
  }

  override getShaderOptions(): Record<string, number | FilterSpline> {
    return {
      ...super.getShaderOptions(),
      brightnessSpline: this.brightnessSpline,
      saturationSpline: this.saturationSpline,
      contrastSpline: this.contrastSpline,
    };
  }

  getBrightnessSpline(): FilterSpline {
    return this.brightnessSpline;
  }

  getSaturationSpline(): FilterSpline {
    return this.saturationSpline;
  }

  getContrastSpline(): FilterSpline {
    return this.contrastSpline;
  }

  updateSplines(): void {
    this.updateBrightnessSpline();
    this.updateSaturationSpline();
    this.updateContrastSpline();
  }

  updateBrightnessSpline(): void {
    this.brightnessSpline = createLevelSpline(this.mapParameter(this.brightness.getValue()));
  }

  updateSaturationSpline(): void {
    const s = this.saturation.getValue() / 100;
    if (s >= 0) {
      this.saturationSpline = new FilterSpline([
        new FilterSplinePoint(0, 0, 0.5 - 0.5 * s, 0.5 + 0.4 * s),
        new FilterSplinePoint(1, 1, 0.5, 0.5),
      ]);
      return;
    }
    const rest = 1 + s;
    const handle = 0.3 - 0.3 * Math.abs(s);
    this.saturationSpline = new FilterSpline([
      new FilterSplinePoint(0, 0),
      new FilterSplinePoint(0.5 - 0.5 * s, rest * (0.5 + 0.5 * s), handle, rest * handle),
      new FilterSplinePoint(1, rest),
    ]);
  }

  /** More contrast gives an S; less flattens the middle, lifts black and lowers white. */
  updateContrastSpline(): void {
    const c = this.mapParameter(this.contrast.getValue());
    const angle = Math.PI * (0.25 - 0.25 * c);
    const length = 0.1 + 0.4 * Math.abs(c);
    const lift = c < 0 ? c ** 4 : 0;
    const damping = 1 - lift;
    const endX = Math.max(0.5 * c, 0);
    const endY = Math.max(-0.5 * c * damping, 0);
    this.contrastSpline = new FilterSpline([
      new FilterSplinePoint(0, 0.5 * lift, endX, endY),
      new FilterSplinePoint(0.5, 0.5, length * Math.sin(angle), length * Math.cos(angle) * damping),
      new FilterSplinePoint(1, 1 - 0.5 * lift, endX, endY),
    ]);
  }

  /** Makes small settings finer: from -100..100 to -0.8..0.8. */
  mapParameter(value: number): number {
    const v = value / 100;
    return 0.8 * (0.5 * v * Math.abs(v) + 0.5 * v);
  }
}

/** Raises the middle levels for a positive `shift` and lowers them for a negative one. */
export function createLevelSpline(shift: number): FilterSpline {
  const handle = 0.3 - 0.3 * Math.abs(shift);
  return new FilterSpline([
    new FilterSplinePoint(0, 0),
    new FilterSplinePoint(0.5 - 0.5 * shift, 0.5 + 0.5 * shift, handle, handle),
    new FilterSplinePoint(1, 1),
  ]);
}
