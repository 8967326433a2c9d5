import { IllegalArgumentError } from "@/zirca/errors";
import { type Signal, signal } from "@/zirca/Signal";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import { FilterOption } from "./FilterOption";

export interface FilterJSON {
  readonly id: string;
  readonly tag?: string;
  /** The options that differ from their defaults. */
  readonly values?: Readonly<Record<string, number | null>>;
}

export type FilterClass = new () => Filter;

const filterClasses = new Map<string, FilterClass>();

/** Registers a kind of filter under the id by which pictures store it. */
export function filter(id: string) {
  return (filterClass: FilterClass): void => {
    filterClasses.set(id, filterClass);
  };
}

export function getFilterClasses(): Map<string, FilterClass> {
  return filterClasses;
}

function create(id: string): Filter {
  const filterClass = filterClasses.get(id);
  if (!filterClass) throw new IllegalArgumentError(`Unknown filter id: ${id}`);
  return new filterClass();
}

/** One operation on the pixels of a picture, configured by numbers. */
export abstract class Filter extends AbstractTransactionable {
  @signal readonly onChange!: Signal<Filter>;

  /** How many rows are worked off before other tasks of the page get their turn. */
  protected readonly rowsPerStep = 64;

  /** The order is that of the cache id and of the stored values. */
  private readonly options = new Map<string, FilterOption>();
  private tag = "";

  constructor(private readonly id = "") {
    super();
  }

  static fromJSON({ id, tag, values }: FilterJSON): Filter {
    const filter = create(id);
    filter.setTag(tag);
    if (values) {
      for (const option of filter.options.values()) {
        const value = values[option.getId()];
        if (value !== null && value !== undefined) option.setValue(value);
      }
    }
    return filter;
  }

  /** Changes the pixels on the processor. The target may be the source. */
  abstract execute(source: ImageData, target?: ImageData): Promise<void>;

  getId(): string {
    return this.id;
  }

  /** A free label, by which editors find the filters that they have set. */
  getTag(): string {
    return this.tag;
  }

  setTag(tag?: string | null): void {
    this.tag = tag ?? "";
  }

  getOptions(): FilterOption[] {
    return [...this.options.values()];
  }

  getOption(id: string): FilterOption {
    const option = this.options.get(id);
    if (!option) throw new IllegalArgumentError(`Option not found: ${id}`);
    return option;
  }

  addOption(
    id: string,
    defaultValue?: number,
    minValue?: number,
    maxValue?: number,
    stepping?: number,
  ): FilterOption {
    const option = new FilterOption(this, id, defaultValue, minValue, maxValue, stepping);
    this.options.set(id, option);
    return option;
  }

  setOption(id: string, value: number): this {
    const option = this.options.get(id);
    if (option) option.setValue(value);
    else console.warn(`Tried to set option '${id}' of ${this.id} filter, which does not exist`);
    return this;
  }

  setOptionValues(values?: Readonly<Record<string, number>> | null): this {
    for (const [id, value] of Object.entries(values ?? {})) {
      const option = this.options.get(id);
      if (option) option.setValue(value);
      else console.warn(`Tried to set non-existent filter parameter '${id}'`);
    }
    return this;
  }

  change(): void {
    this.onChange.emit(this);
  }

  /** Whether the filter can change an image at all. */
  hasEffect(): boolean {
    return this.options.size === 0 || this.getOptions().some((option) => !option.isDefault());
  }

  /** Tells the results of two filters apart, whatever their tags. */
  getCacheId(): string {
    const values = this.getOptions().map((option) => `:${option.getId()}=${option.getValue()}`);
    return this.id + values.join("");
  }

  toJSON(): FilterJSON {
    const changed = this.getOptions().filter((option) => !option.isDefault());
    if (changed.length === 0) return { id: this.id, tag: this.tag };
    const values = changed.map((option) => [option.getId(), option.getValue()] as const);
    return { id: this.id, tag: this.tag, values: Object.fromEntries(values) };
  }

  /** A filter of the same kind, tag and options, which belongs to no list. */
  clone(): Filter {
    const copy = create(this.id);
    copy.setTag(this.tag);
    for (const option of this.options.values()) copy.setOption(option.getId(), option.getValue());
    return copy;
  }
}
