export interface TransitionRecord {
  readonly previous: string;
  readonly next: string;
}

/** How a view gives way to its neighbours. */
export class Transition {
  constructor(
    private readonly previous = "none",
    private readonly next = "none",
  ) {}

  static fromObject(record?: TransitionRecord | null): Transition {
    return new Transition(record?.previous, record?.next);
  }

  getPrevious(): string {
    return this.previous;
  }

  getNext(): string {
    return this.next;
  }

  toObject(): TransitionRecord {
    return { previous: this.previous, next: this.next };
  }
}
