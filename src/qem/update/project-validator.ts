import { IllegalArgumentError } from "@/nuvel/core/errors";
import { portfolio } from "../portfolio/portfolio";
import type { Project } from "../project/project";
import { UpdateValidationProblem, ValidationResult } from "./validation";

export const projectValidator = {
  /** Missing resources don't stop a project from being opened, so that its design is not looked through. */
  async checkProject(project: Project): Promise<ValidationResult> {
    await portfolio.load();
    const descriptor = project.getDescriptor();
    try {
      portfolio.getProductWithFallbackToGroupIdAndOptions(
        descriptor.getProductId(),
        descriptor.getProductGroupId(),
        descriptor.getOptions(),
      );
    } catch (error) {
      if (!(error instanceof IllegalArgumentError)) throw error;
      return new ValidationResult([UpdateValidationProblem.PRODUCT_MISSING]);
    }
    return new ValidationResult();
  },
};
