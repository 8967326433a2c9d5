/*
 * Keeps an ordered list of filters and runs it over images. Additions go through attach() and
 * removals through removeIndex(), which keep the list, the filters' change signals and their
 * transaction manager in step; then the undo step is recorded and the change announced. apply()
 * waits its turn in a queue, after which execute() hands neighbouring shader filters to
 * drawFilters() together and lets other kinds change the image themselves.
 */
import { Queue } from "@/zirca/async";
import { Config } from "@/zirca/Config";
import { NotFoundError } from "@/zirca/errors";
import { type Signal, signal } from "@/zirca/Signal";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import {
  recordAppendAction,
  recordInsertAction,
  recordRemoveAction,
} from "@/zirca/undo/undoActions";
import { BlurFilter } from "./BlurFilter";
import { drawFilters } from "./drawFilters";
import { Filter, type FilterJSON } from "./Filter";
import { ShaderFilter } from "./ShaderFilter";
import { isWebGLSupported } from "./webgl";

/** A class of filters; those of a derived class count as well. */
export type FilterKind<T extends Filter = Filter> = abstract new (...args: never) => T;

const config = new Config("picture.filters");

/** The filters of a picture, in the order in which they are applied. */
export class Filters extends AbstractTransactionable {
  /** Announces changes of the list and of its filters. */
  @signal readonly onChange!: Signal<Filters>;

  private readonly filters: Filter[] = [];
  private readonly queue = new Queue(1);

  constructor(filters?: readonly Filter[]) {
    super();
    // The filters are taken over, not copied: from here on they report their changes to this list.
    if (filters) this.set(filters);
  }

  static fromJSON(json: readonly FilterJSON[]): Filters {
    // Filter.fromJSON runs without `this` here, and gets the index and the list as further
    // arguments.
    return new Filters(json.map(Filter.fromJSON));
  }

  /** Without the filters that have no effect. */
  toJSON(): FilterJSON[] {
    return this.filters.filter((filter) => filter.hasEffect()).map((filter) => filter.toJSON());
  }

  clone(): Filters {
    return new Filters(
      this.filters.map((filter) => {
        const copy = filter.clone();
        if (filter instanceof BlurFilter) (copy as BlurFilter).setChannels(filter.getChannels());
        return copy;
      }),
    );
  }

  hasEffect(): boolean {
    return this.filters.some((filter) => filter.hasEffect());
  }

  /** The list itself, not a copy. */
  getAll(): readonly Filter[] {
    return this.filters;
  }

  /**
   * A list whose filters have no effect is not empty, so apply() still runs them.
   */
  isEmpty(): boolean {
    return this.filters.length === 0;
  }

  contains(filter: Filter): boolean {
    return this.filters.includes(filter);
  }

  containsType(kind: FilterKind): boolean {
    return this.filters.some((filter) => filter instanceof kind);
  }

  /** The first filter of a kind. */
  get<T extends Filter>(kind: FilterKind<T>): T {
    const found = this.filters.find((filter): filter is T => filter instanceof kind);
    if (!found) throw new NotFoundError("No filter of specified type found");
    return found;
  }

  add(filter: Filter): void {
    this.attach(filter, this.filters.length);
    recordAppendAction(this, this.add, this.remove, filter);
    this.change();
  }

  insert(filter: Filter, index: number): void {
    this.attach(filter, index);
    recordInsertAction(this, this.insert, this.remove, filter, index);
    this.change();
  }

  removeIndex(index: number): void {
    // The index must be that of a filter in the list, as the removed one is used right away.
    const [filter] = this.filters.splice(index, 1);
    filter.setTransactionManager(null);
    // Needs the same method and object as in attach(), or the list would go on announcing changes
    // of a filter it has given up.
    filter.onChange.disconnect(this.change, this);
    recordRemoveAction(this, this.remove, this.insert, this.add, filter, index);
    this.change();
  }

  /** Returns whether the filter was in the list. */
  remove(filter: Filter): boolean {
    const index = this.filters.indexOf(filter);
    if (index < 0) return false;
    this.removeIndex(index);
    return true;
  }

  /** Returns whether there was any filter of the kind. */
  removeType(kind: FilterKind): boolean {
    const { length } = this.filters;
    this.changeOnce(() => {
      // Backwards, since a removal moves the later filters down. Going forwards through [A, B, B],
      // removing index 1 would put the second B there and the loop would step over it.
      for (let i = length - 1; i >= 0; i--) {
        if (this.filters[i] instanceof kind) this.removeIndex(i);
      }
    });
    return this.filters.length < length;
  }

  set(filters: readonly Filter[]): void {
    // Copied first, because the argument may be the list from getAll(), which clear() empties
    // before the filters are added again.
    const added = [...filters];
    this.changeOnce(() => {
      this.clear();
      for (const filter of added) this.add(filter);
    });
  }

  clear(): void {
    this.removeType(Filter);
  }

  /** Tells the results of two lists apart. */
  getCacheId(): string {
    return this.filters.map((filter) => `${filter.getCacheId()};`).join("");
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    for (const filter of this.filters) filter.setTransactionManager(manager);
  }

  /** Changes the image in place, after all earlier calls on this list. */
  async apply(image: ImageData): Promise<void> {
    // Emptiness is checked at the call, but the filters are read when the turn comes, so changes
    // made while waiting take part.
    if (!this.isEmpty()) await this.queue.add(() => this.execute(image));
  }

  change(): void {
    this.onChange.emit(this);
  }

  private async execute(image: ImageData): Promise<void> {
    const isAccelerated = isWebGLSupported() && config.getBoolean("accelerated", true);
    let drawn: ShaderFilter[] = [];
    // A copy, since the user may change the list meanwhile.
    for (const filter of [...this.filters]) {
      if (isAccelerated && filter instanceof ShaderFilter) {
        drawn.push(filter);
        continue;
      }
      // Collected filters must be drawn before one of another kind reads the image. With shader
      // filters A, B, D and another kind C, the list A, B, C, D becomes drawFilters([A, B]),
      // C.execute(), drawFilters([D]).
      if (drawn.length > 0) await drawFilters(drawn, image);
      drawn = [];
      await filter.execute(image);
    }
    if (drawn.length > 0) await drawFilters(drawn, image);
  }

  private attach(filter: Filter, index: number): void {
    filter.setTransactionManager(this.getTransactionManager());
    filter.onChange.connect(this.change, this);
    this.filters.splice(index, 0, filter);
  }

  private changeOnce(operation: () => void): void {
    // set() nests these calls through clear() and removeType(), so pauses and resumes must stay
    // paired, even when the operation throws.
    this.onChange.pause();
    try {
      operation();
    } finally {
      this.onChange.resume();
    }
  }
}
