import { IllegalArgumentError } from "@/zirca/errors";

export const ValidationCheck = {
  BadPictureQuality: "BadPictureQuality",
  EmptyPicture: "EmptyPicture",
  EmptyText: "EmptyText",
  TextOutsidePage: "TextOutsidePage",
  EmptyPage: "EmptyPage",
  WithoutPictures: "WithoutPictures",
  /** Runs only when a filter asks for it. */
  BleedPartiallyCovered: "BleedPartiallyCovered",
  NoPicturesInComposition: "NoPicturesInComposition",
  /** Nobody knows this check: a filter that holds only it checks nothing. */
  All: "All",
} as const;
export type ValidationCheck = (typeof ValidationCheck)[keyof typeof ValidationCheck];

/** The default checks of a page and of whatever shows pages. */
export const PAGE_CHECKS: readonly ValidationCheck[] = [
  ValidationCheck.EmptyPage,
  ValidationCheck.WithoutPictures,
  ValidationCheck.EmptyPicture,
  ValidationCheck.EmptyText,
  ValidationCheck.BadPictureQuality,
  ValidationCheck.TextOutsidePage,
];

export interface Validatable {
  /** What is checked when the validator has no filter. */
  getValidationChecks(): readonly ValidationCheck[];
  /** Runs the checks that it knows, then validates its parts. */
  validate(validator: Validator): Validator;
}

export interface ValidationFailure {
  readonly check: ValidationCheck;
  readonly source: Validatable;
  readonly type: string;
}

export interface ValidationConfig {
  /** In pixels per millimetre; needed to check the quality of pictures. */
  readonly printResolution?: number | null;
  /** Runs exactly these checks in place of everyone's defaults. */
  readonly filterChecks?: readonly ValidationCheck[] | null;
  /** Leaves out the failures of elements that a failure of their page covers. On by default. */
  readonly cleanUpPageFailures?: boolean | null;
}

/** Collects the failures of one run: hand it to `validate` of a design or of a part of it. */
export class Validator {
  private failures: ValidationFailure[] = [];

  constructor(private readonly config: ValidationConfig = {}) {}

  getConfig(): ValidationConfig {
    return this.config;
  }

  resolveValidationChecks(validatable: Validatable): readonly ValidationCheck[] {
    return this.config.filterChecks ?? validatable.getValidationChecks();
  }

  hasFailures(): boolean {
    return this.failures.length > 0;
  }

  getFailures(check: ValidationCheck | null = null): ValidationFailure[] {
    return this.failures.filter((failure) => check === null || failure.check === check);
  }

  getFailuresBySource(source: Validatable): ValidationFailure[] {
    return this.failures.filter((failure) => failure.source === source);
  }

  /** The checks stand in the order of their first failure. */
  getGroupedFailures(): Map<ValidationCheck, ValidationFailure[]> {
    const checks = new Set(this.failures.map((failure) => failure.check));
    return new Map(Array.from(checks, (check) => [check, this.getFailures(check)]));
  }

  addFailure(check: ValidationCheck, source: Validatable, type = "warning"): ValidationFailure {
    const failure = { check, source, type };
    this.failures.push(failure);
    return failure;
  }

  removeFailure(failure: ValidationFailure): void {
    const index = this.failures.indexOf(failure);
    if (index < 0) throw new IllegalArgumentError("Can not find failure");
    this.failures.splice(index, 1);
  }

  removeFailures(source: Validatable, checks: readonly ValidationCheck[]): void;
  removeFailures(failures: readonly ValidationFailure[]): void;
  removeFailures(
    subject: Validatable | readonly ValidationFailure[],
    checks: readonly ValidationCheck[] = [],
  ): void {
    if ("validate" in subject) {
      this.failures = this.failures.filter(
        ({ source, check }) => source !== subject || !checks.includes(check),
      );
    } else {
      for (const failure of subject) this.removeFailure(failure);
    }
  }
}
