/*
 * Wraps the server's answer to a function and shows it in a dialog. FunctionResult fills in
 * defaults for absent fields, and the dialog takes title, style and text from it.
 * setFunctionResult has to be called before open, which otherwise throws.
 */
import {
  type FunctionResultRecord,
  type ModifiedItemRecord,
  ResultState,
} from "../../records/storage";
import { sanitize } from "./sanitize";

const LEVELS: Partial<Record<string, string>> = {
  [ResultState.WARNING]: "warning",
  [ResultState.ERROR]: "error",
};

export class FunctionResult {
  static {
    nuvel.register(this, "qem.storage.FunctionResult");
  }

  constructor(private readonly record: FunctionResultRecord) {}

  static fromObject(record: FunctionResultRecord): FunctionResult {
    return new FunctionResult(record);
  }

  getState(): string {
    return this.record.state;
  }

  isError(): boolean {
    return this.record.state === ResultState.ERROR;
  }

  /** May hold markup. */
  getMessage(): string {
    // A missing message becomes empty text, and missing items below an empty list, so callers need
    // no null checks.
    return this.record.message ?? "";
  }

  getModifiedItems(): readonly ModifiedItemRecord[] {
    return this.record.modifiedItems ?? [];
  }
}

export class FunctionResultDialog extends nuvel.ui.Dialog {
  static {
    nuvel.register(this, "qem.storage.FunctionResultDialog");
  }

  private result: FunctionResult | null = null;
  private okCallback?: (() => unknown) | null;

  constructor() {
    super();
    this.setModal(true).setClosable(true);
    this.addButton(nuvel.message("qem.storage.functionResultDialog.button.ok"))
      .onTrigger()
      .add(this.handleOkClick, this);
  }

  setFunctionResult(result: FunctionResult): this {
    // The class names are computed from the result, so the old ones must be removed before the
    // field changes; otherwise styles of two states would pile up.
    if (this.result) this.removeClass(getClasses(this.result));
    this.result = result;
    return this.addClass(getClasses(result));
  }

  override open(ok?: (() => unknown) | null): this {
    const { result } = this;
    if (!result) throw new nuvel.IllegalStateError("No functionResult set");
    this.okCallback = ok;
    this.setTitle(
      nuvel.message(`qem.storage.functionResultDialog.state_${result.getState()}.title`),
    );
    // The message passes through sanitize before it becomes child nodes, and these replace the
    // text of the previous result.
    this.getContent().element.replaceChildren(...sanitize(result.getMessage()));
    return super.open();
  }

  override handleOkClick(): void {
    const { okCallback } = this;
    // Closing first lets the callback open this dialog again without it being closed right after.
    this.close();
    okCallback?.();
  }
}

function getClasses(result: FunctionResult): string {
  const state = result.getState();
  // States other than warning and error fall back to "qem-ui-dialog-info".
  return `qem-storage-functionresultdialog-${state.toLowerCase()} qem-ui-dialog-${LEVELS[state] ?? "info"}`;
}
