import type { MessageRecord } from "@/zirca/i18n";
import type { ValidationCheck, Validator } from "../composition/Validator";

/** A text by locale; the empty locale stands for all others. */
export type LocalizedName = Readonly<Record<string, MessageRecord>>;

export const EMPTY_NAME: LocalizedName = { "": { message: "" } };

/** One way to show a design: a flat surface of the product, or the product in 3D. */
export abstract class View {
  constructor(private readonly name: LocalizedName) {}

  getName(): LocalizedName {
    return this.name;
  }

  getValidationChecks(): readonly ValidationCheck[] {
    return [];
  }

  validate(validator: Validator): Validator {
    return validator;
  }
}
