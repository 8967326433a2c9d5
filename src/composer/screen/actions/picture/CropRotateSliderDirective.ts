import { Directive } from "@angular/core";
import type { Cropping } from "@/picture/Cropping";
import { clamp, toDegrees, toRadians } from "@/zirca/math";
import type { PictureElement } from "../../../composition/PictureElement";
import { CropSliderDirective } from "./CropSliderDirective";

@Directive({ selector: "[cropRotateSlider][composer]" })
export class CropRotateSliderDirective extends CropSliderDirective {
  protected readonly max = 359;

  protected read(element: PictureElement): number {
    return clamp(Math.round(toDegrees(element.getCropRotation())), 0, this.max);
  }

  protected write(element: PictureElement, value: number, start: Cropping | null): void {
    element.setCropRotation(toRadians(value), start);
  }
}
