/** The texts end the keys of the messages for the customer. */
export const UpdateValidationProblem = {
  PRODUCT_MISSING: "PRODUCT_MISSING",
  RESOURCES_MISSING: "RESOURCES_MISSING",
} as const;
export type UpdateValidationProblem =
  (typeof UpdateValidationProblem)[keyof typeof UpdateValidationProblem];

/** Whether something made with the old data can go on with the new. */
export class ValidationResult {
  constructor(private readonly problems: readonly UpdateValidationProblem[] = []) {}

  /** Without its product nothing helps; missing resources can be removed. */
  isValid(): boolean {
    return !this.problems.includes(UpdateValidationProblem.PRODUCT_MISSING);
  }

  hasProblems(): boolean {
    return this.problems.length > 0;
  }

  getProblems(): readonly UpdateValidationProblem[] {
    return this.problems;
  }
}
