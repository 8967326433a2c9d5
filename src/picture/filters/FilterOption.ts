/*
 * Holds one setting of a filter and keeps it valid. Whatever comes in, the default included,
 * passes through normalize first. A real change is then stored, recorded for undo and announced,
 * first by the option and then by its filter.
 */
import { clamp } from "@/zirca/math";
import { type Signal, signal } from "@/zirca/Signal";
import type { Transactionable, TransactionManager } from "@/zirca/undo/TransactionManager";
import { recordChangePropertyAction } from "@/zirca/undo/undoActions";
import type { Filter } from "./Filter";

/** One number that configures a filter, always within its range and on its grid. */
export class FilterOption implements Transactionable {
  /** Announced before the filter's own change. */
  @signal readonly onChange!: Signal<FilterOption>;

  private readonly defaultValue: number;
  private value: number;

  constructor(
    private readonly filter: Filter,
    private readonly id: string,
    defaultValue = 0,
    private readonly minValue = 0,
    private readonly maxValue = 100,
    private readonly stepping = 1,
  ) {
    // The default is normalized too, so that isDefault can compare exactly.
    this.defaultValue = this.normalize(defaultValue);
    this.value = this.defaultValue;
  }

  getId(): string {
    return this.id;
  }

  getMinValue(): number {
    return this.minValue;
  }

  getMaxValue(): number {
    return this.maxValue;
  }

  getStepping(): number {
    return this.stepping;
  }

  getDefaultValue(): number {
    return this.defaultValue;
  }

  getValue(): number {
    return this.value;
  }

  /** Stores the nearest allowed value, and returns it. */
  setValue(value: number): number {
    const newValue = this.normalize(value);
    const oldValue = this.value;
    // Compared after rounding: with a stepping of 1, setting 12.4 over 12 records and announces
    // nothing.
    if (newValue === oldValue) return newValue;

    // Stored before the signals go out, because listeners read the new value back from the option.
    this.value = newValue;
    recordChangePropertyAction(this, this.setValue, oldValue, newValue);
    this.onChange.emit(this);
    this.filter.change();
    return newValue;
  }

  reset(): void {
    this.setValue(this.defaultValue);
  }

  /** The position in the range, from 0 to 1. */
  getFloat(): number {
    return (this.value - this.minValue) / (this.maxValue - this.minValue);
  }

  isDefault(): boolean {
    return this.value === this.defaultValue;
  }

  getTransactionManager(): TransactionManager | null {
    // Asked of the filter each time, so an option needs no manager of its own.
    return this.filter.getTransactionManager();
  }

  private normalize(value: number): number {
    // Steps count from the minimum: with a minimum of 1 and a stepping of 4, 6 becomes 5. The
    // clamp comes last, so a maximum off the grid can still be reached.
    const steps = Math.round((value - this.minValue) / this.stepping);
    return clamp(steps * this.stepping + this.minValue, this.minValue, this.maxValue);
  }
}
