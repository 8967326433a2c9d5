export const wizardSteps = ["IMAGE_SELECTION", "COVER_SELECTION", "THEME_SELECTION"] as const;

export type WizardStep = (typeof wizardSteps)[number];

/** The step that a URL names; the first when it names none. */
export function toWizardStep(mode: string | null | undefined): WizardStep {
  return wizardSteps.find((step) => step === mode) ?? "IMAGE_SELECTION";
}
