/** What progress callbacks report: a fraction between the first two, or the third when nobody knows. */
export const PROGRESS_NONE = 0;
export const PROGRESS_DONE = 1;
export const PROGRESS_INDETERMINATE = -1;

/** The key is that of the message to show with it. */
export type ProgressCallback = (progress: number, messageKey?: string | null) => void;
