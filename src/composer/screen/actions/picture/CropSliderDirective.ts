import { Directive } from "@angular/core";
import type { Cropping } from "@/picture/Cropping";
import { PictureElement } from "../../../composition/PictureElement";
import { ComposerSliderDirective } from "../ComposerSliderDirective";

/** A slider for one value of the selected picture's crop, in whole numbers from 0. */
@Directive()
export abstract class CropSliderDirective extends ComposerSliderDirective {
  protected abstract readonly max: number;

  /** Each value of a drag starts from it, so that a limit met on the way leaves no trace. */
  private initialCropping: Cropping | null = null;

  protected abstract read(element: PictureElement): number;

  protected abstract write(element: PictureElement, value: number, start: Cropping | null): void;

  override init(): void {
    Object.assign(this.slider, { min: 0, step: 1, max: this.max });
    this.follow([this.getEditor().onSelectedElementsChange], () => this.update());
  }

  update(): void {
    const element = this.getSelectedElements().length === 1 ? this.getPictureElement() : null;
    this.slider.disabled = element === null;
    this.slider.value = element === null ? 0 : this.read(element);
  }

  changeValue(value: number): void {
    const element = this.getPictureElement();
    if (element !== null) this.write(element, value, this.initialCropping);
  }

  override startDragging(): void {
    this.getEditor().hideHud();
    this.initialCropping = this.getPictureElement()?.getEffectiveCropping() ?? null;
  }

  override stopDragging(): void {
    this.getEditor().showHud();
    this.initialCropping = null;
  }

  private getPictureElement(): PictureElement | null {
    const element = this.getSelectedElement();
    return element instanceof PictureElement && !element.isEmpty() ? element : null;
  }
}
