export { CancelableProgress } from "./cancelable-progress";
export { ProgressStep } from "./progress-step";
export { StepwiseProgress } from "./stepwise-progress";
export { TimeStringFormat } from "./time-string-format";
