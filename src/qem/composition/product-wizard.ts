export interface AutofillSetting {
  readonly themeSetting?: { readonly selectedTheme?: { getName(): string } | null };
}

/** The server's arrangement, in the server's form. */
export class ProductWizardResult {
  constructor(private readonly record: object) {}

  static fromObject(record: object): ProductWizardResult {
    return new ProductWizardResult(record);
  }

  toObject(): object {
    return this.record;
  }
}

/** The client of a wizard whose arrangement the platform server computes. */
export class ProductWizard {
  result: ProductWizardResult | null = null;
  recalculateCallback: ((result: ProductWizardResult) => void) | null = null;
  recalculateErrorCallback: (() => void) | null = null;
  /** Told whether the cover layout of the selected theme has a text field. */
  coverTextStateListener: ((hasTextField: boolean) => void) | null = null;
  private readonly coverLayoutHasTextField = new Map<string, boolean>();

  constructor(
    public autofillSetting: AutofillSetting,
    private readonly productWizardBaseUrl = "qem/productwizard/",
  ) {}

  async recalculate(): Promise<void> {
    await qem.post<object>(
      `${this.productWizardBaseUrl}arrangement`,
      this.autofillSetting,
      (record) => {
        this.result = ProductWizardResult.fromObject(record);
        this.recalculateCallback?.(this.result);
      },
      () => this.recalculateErrorCallback?.(),
    );
  }

  async notifyCoverTextStateListener(): Promise<void> {
    if (!this.coverTextStateListener) return;
    const theme = this.autofillSetting.themeSetting?.selectedTheme?.getName();
    const key = theme ?? "default";
    if (this.coverLayoutHasTextField.get(key)) {
      this.coverTextStateListener(true);
      return;
    }
    const query = theme === undefined ? "" : `?theme=${encodeURIComponent(theme)}`;
    await qem.get<boolean>(
      `${this.productWizardBaseUrl}hasCoverLayoutTextfield${query}`,
      (hasTextField) => {
        this.coverLayoutHasTextField.set(key, hasTextField);
        this.coverTextStateListener?.(hasTextField);
      },
      (error) => console.warn("Unable to ask for the cover's text field:", error),
    );
  }
}
