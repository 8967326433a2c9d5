import { type NamedTextRecord, type ParameterRecord, ParameterType } from "../../records/storage";

export class PredefinedValue {
  static {
    nuvel.register(this, "qem.storage.PredefinedValue");
  }

  static readonly NAME_SUCCESS_TRIGGER = "successTrigger";
  static readonly NAME_ON_SUCCESS_ACTIVITY = "onSuccessActivity";
  static readonly NAME_FAILURE_TRIGGER = "failureTrigger";
  static readonly NAME_ON_FAILURE_ACTIVITY = "onFailureActivity";

  constructor(private readonly record: NamedTextRecord) {}

  getName(): string {
    return this.record.name;
  }

  getText(): string {
    return this.record.text;
  }
}

/**
 * What a function needs to know. This kind has no control, and sends the value that it came with. The others
 * announce "updated" when they may have become complete, and "submit" when they send their dialog off.
 */
export class Parameter extends nuvel.Object {
  static {
    nuvel.register(this, "qem.storage.Parameter");
  }

  static readonly TYPE_TEXT = ParameterType.TEXT;
  static readonly TYPE_PASSWORD = ParameterType.PASSWORD;
  static readonly TYPE_BUTTON = ParameterType.BUTTON;
  static readonly TYPE_BROWSER_LINK = ParameterType.BROWSER_LINK;

  private readonly id = `parameter-${nuvel.UUID.randomUUID()}`;
  private maySubmit = false;

  constructor(protected readonly record: ParameterRecord) {
    super();
  }

  getId(): string {
    return this.id;
  }

  getType(): string {
    return this.record.type;
  }

  getName(): string {
    return this.record.name;
  }

  getTitle(): string {
    return this.record.title;
  }

  getDescription(): string {
    return this.record.description ?? "";
  }

  getUserValue(): string | null {
    return this.record.userValue ?? null;
  }

  getUserValues(): readonly string[] {
    return this.record.userValues ?? [];
  }

  getPredefinedValues(): PredefinedValue[] {
    return (this.record.predefinedValues ?? []).map((value) => new PredefinedValue(value));
  }

  isRequired(): boolean {
    return this.record.required ?? false;
  }

  isVisible(): boolean {
    return false;
  }

  /** A new control for each opening of the dialog. */
  createControl(): nuvel.ui.Component | null {
    return null;
  }

  /** The dialog has closed. */
  releaseControl(): void {}

  setControlEnabled(_enabled: boolean): void {}

  /** Whether the user has done what a required one asks for. */
  isFulfilled(): boolean {
    return true;
  }

  /** Decides by its place among the visible parameters whether it may send the dialog off. */
  takePlace(index: number, count: number): void {
    this.maySubmit = this.maySubmitAt(index, count);
  }

  protected maySubmitAt(_index: number, count: number): boolean {
    return count === 1;
  }

  protected submit(): void {
    if (this.maySubmit) this.trigger("submit");
  }

  protected getFirstText(): string {
    return this.record.predefinedValues?.[0]?.text ?? "";
  }
}
