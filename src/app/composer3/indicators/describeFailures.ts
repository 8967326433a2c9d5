import type { Validator } from "@/composer/composition/Validator";

/** One text for each check that failed, with the number of places where it did. */
export function describeFailures(validator: Validator): string[] {
  return Array.from(validator.getGroupedFailures(), ([check, failures]) =>
    nuvel.message(`app.tenzo.troubleshooter.failedValidation.${check}`, failures.length),
  );
}
