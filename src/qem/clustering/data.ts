/** A point in time, and the thing whose time it is. */
export class Data<Reference> {
  constructor(
    /** Milliseconds. */
    readonly timestamp: number,
    private readonly reference: Reference,
  ) {}

  getReference(): Reference {
    return this.reference;
  }
}
