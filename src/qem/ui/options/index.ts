// What the late script adds to `qem.portfolio`.

export * as ui from "./selectors";
export { UpsellingWizard } from "./upselling-wizard";
