import type { PageElement } from "../PageElement";

export type SnapElements = PageElement | readonly PageElement[] | null;

/** A value to which a gesture may snap, and the elements that it comes from. */
export abstract class SnapProperty<Value, Query = Value> {
  private readonly elements: PageElement[];

  constructor(
    protected readonly value: Value,
    elements: SnapElements = null,
  ) {
    this.elements = [elements ?? []].flat();
  }

  /** The nearest candidate that is nearer than the maximum; of equally near ones the first. */
  static getClosest<Query, Candidate extends { getSnapDistance(query: Query): number }>(
    candidates: readonly Candidate[],
    query: Query,
    maxSnapDistance = Number.POSITIVE_INFINITY,
  ): Candidate | null {
    let closest: Candidate | null = null;
    let shortest = maxSnapDistance;
    for (const candidate of candidates) {
      const distance = candidate.getSnapDistance(query);
      if (distance < shortest) {
        closest = candidate;
        shortest = distance;
      }
    }
    return closest;
  }

  abstract getSnapDistance(query: Query): number;

  abstract isDuplicateOfValue(value: Value): boolean;

  getValue(): Value {
    return this.value;
  }

  getElements(): readonly PageElement[] {
    return this.elements;
  }

  appendElement(element: PageElement): void {
    this.elements.push(element);
  }

  appendElements(elements: readonly PageElement[]): void {
    this.elements.push(...elements);
  }
}
