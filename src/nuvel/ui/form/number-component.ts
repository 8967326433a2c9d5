import { getDataset, setDataset } from "../../core/html";
import { clamp } from "../../core/math";
import { FormComponent } from "./form-component";

const RANGE_KEYS = ["value", "min", "max", "step"] as const;

/**
 * A value between a minimum and a maximum. What the user enters is brought into the range and to a whole
 * number of steps; what the program sets is taken as it is, since the range may follow later.
 */
export abstract class NumberComponent extends FormComponent<number> {
  private value = 0;
  private min = 0;
  private max = 0;
  private step: number | null = null;

  /** Shows the value, range and state. */
  protected abstract update(): void;

  /** The distance of the values that the user can choose when no step is set. */
  protected getFinestStep(): number {
    return 1;
  }

  /** Reads the data attributes. Widgets call it when they have their parts. */
  protected readRange(min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY): void {
    const read = <D>(key: string, fallback: D) =>
      this.getData(key) ? Number(this.getData(key)) : fallback;
    this.min = read("min", min);
    this.max = read("max", max);
    this.step = read("step", null);
    this.setValue(read("value", 0));
  }

  override getValue(): number {
    return this.value;
  }

  override setValue(value: number): this {
    this.value = Number(value) || 0;
    this.update();
    return this;
  }

  getMin(): number {
    return this.min;
  }

  setMin(min: number): this {
    this.min = Number(min);
    this.update();
    return this;
  }

  getMax(): number {
    return this.max;
  }

  setMax(max: number): this {
    this.max = Number(max);
    this.update();
    return this;
  }

  getStep(): number {
    return this.step ?? 1;
  }

  setStep(step: number): this {
    this.step = Number(step);
    this.update();
    return this;
  }

  override enable(): this {
    super.enable();
    this.update();
    return this;
  }

  override disable(): this {
    super.disable();
    this.update();
    return this;
  }

  protected override changeValue(value: number): void {
    super.changeValue(this.fit(value));
  }

  /** The nearest value that the user may choose. */
  protected fit(value: number): number {
    const { min, max } = this;
    const step = this.step || this.getFinestStep();
    const origin = Number.isFinite(min) ? min : 0;
    const steps = Math.round((clamp(value, min, max) - origin) / step);
    const last = Math.floor((max - origin) / step + 1e-9);
    // Without the digits in which binary fractions miss decimal ones.
    return Number((origin + Math.min(steps, last) * step).toPrecision(12));
  }
}

/** Puts a block in the place of an input element. It takes over what the markup says about the widget. */
export function replaceInput(element: HTMLElement): HTMLElement {
  if (!(element instanceof HTMLInputElement)) {
    return element;
  }
  const block = document.createElement("div");
  block.className = element.className;
  block.classList.toggle("disabled", element.disabled);
  if (element.id) {
    block.id = element.id;
  }
  block.style.width = element.style.width;
  block.style.height = element.style.height;
  setDataset(block, getDataset(element));
  for (const key of RANGE_KEYS) {
    if (element[key] !== "") {
      setDataset(block, { [key]: element[key] });
    }
  }
  element.replaceWith(block);
  return block;
}
