/** A failure that has another one behind it, and perhaps a text for the user. */
export class NestedError extends Error {
  constructor(
    message: string,
    readonly innerError?: Error | null,
    readonly displayMessage?: string,
  ) {
    super(message, { cause: innerError });
    this.name = new.target.name;
  }

  /** From the nearest on. */
  getInnerErrors(): readonly Error[] {
    const { innerError } = this;
    if (!innerError) return [];
    return innerError instanceof NestedError
      ? [innerError, ...innerError.getInnerErrors()]
      : [innerError];
  }

  getMessages(): readonly string[] {
    return [this, ...this.getInnerErrors()].map((error) => error.message);
  }

  override toString(): string {
    return this.getMessages().join("\n");
  }
}
