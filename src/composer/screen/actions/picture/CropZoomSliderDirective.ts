import { Directive } from "@angular/core";
import type { Cropping } from "@/picture/Cropping";
import type { PictureElement } from "../../../composition/PictureElement";
import { CropSliderDirective } from "./CropSliderDirective";

@Directive({ selector: "[cropZoomSlider][composer]" })
export class CropZoomSliderDirective extends CropSliderDirective {
  protected readonly max = 100;

  protected read(element: PictureElement): number {
    return element.getCropZoom();
  }

  protected write(element: PictureElement, value: number, start: Cropping | null): void {
    element.setCropZoom(value, start);
  }
}
