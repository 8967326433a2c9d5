import type { Print } from "./print";

/** A print's options or editing have changed, and with them its id. */
export class PrintChangedIdEvent {
  static {
    nuvel.register(this, "qem.prints.events.PrintChangedIdEvent");
  }

  constructor(
    private readonly print: Print,
    private readonly oldId: string,
    private readonly merged = false,
  ) {}

  getPrint(): Print {
    return this.print;
  }

  getOldId(): string {
    return this.oldId;
  }

  /** Whether it has become the same as another print, which took its copies. */
  isMerged(): boolean {
    return this.merged;
  }
}
