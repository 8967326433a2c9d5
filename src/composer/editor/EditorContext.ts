import { Signal } from "@/zirca/Signal";

/**
 * How an editor meets the change detection of the screen around it. It draws and follows pointers
 * unnoticed, since that happens in every frame, and has the outcome of a gesture noticed.
 */
export interface EditorContext {
  runUnnoticed<Result>(operation: () => Result): Result;
  runNoticed<Result>(operation: () => Result): Result;
}

export const PLAIN_CONTEXT: EditorContext = {
  runUnnoticed: (operation) => operation(),
  runNoticed: (operation) => operation(),
};

/** A signal of rare events, whose handlers may change what the screen shows. */
export class NoticedSignal<Value = void> extends Signal<Value> {
  constructor(private readonly context: EditorContext) {
    super();
  }

  override emit(...args: Parameters<Signal<Value>["emit"]>): this {
    if (this.isEmpty()) return super.emit(...args);
    return this.context.runNoticed(() => super.emit(...args));
  }
}
