import type { FormComponent } from "@/nuvel/ui/form/form-component";
import { SelectBox } from "@/nuvel/ui/form/select-box";
import { Spinner } from "@/nuvel/ui/form/spinner";
import type { QuantityRestriction } from "../portfolio/quantity";

/** Offers the quantities in which a product is sold. */
export function createQuantityChooser(
  restriction: QuantityRestriction,
): FormComponent<number | string> {
  const type = restriction.getType();
  switch (type) {
    case "NONE":
      return new Spinner().setMin(1);
    case "STEP":
      return new Spinner()
        .setMin(restriction.getMinimum())
        .setMax(restriction.getMaximum())
        .setStep(restriction.getStepSize());
    case "FIXED_VALUES": {
      const box = new SelectBox();
      for (const value of restriction.getAllowedValues()) box.addOption(`${value}`, `${value}`);
      return box;
    }
    default:
      throw new TypeError(`Unsupported quantity restriction type: ${type}`);
  }
}
