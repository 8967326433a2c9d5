export { paths } from "./paths";
export type { ProgressCallback } from "./progress";
export { PROGRESS_DONE, PROGRESS_INDETERMINATE, PROGRESS_NONE } from "./progress";
export { Session, session } from "./session";
export { Update, update } from "./update";
