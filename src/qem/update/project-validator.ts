import { portfolio } from "../portfolio/portfolio";
import type { Project } from "../project/project";
import { UpdateValidationProblem, ValidationResult } from "./validation";

export const projectValidator = {
  /** Missing resources don't stop a project from being opened, so that its design is not looked through. */
  async checkProject(project: Project): Promise<ValidationResult> {
    await portfolio.load();
    const isSold = project.getDescriptor().findProduct() !== null;
    return new ValidationResult(isSold ? [] : [UpdateValidationProblem.PRODUCT_MISSING]);
  },
};
