import type { ConfirmService } from "./ConfirmService";

type Options = Parameters<ConfirmService["confirm"]>[3];

/** Resolves with whether the customer leaves, whatever the question says about it. */
export function askToLeave(
  confirms: Pick<ConfirmService, "confirm">,
  question: string,
  options?: Options,
): Promise<boolean> {
  return confirms
    .confirm(question, undefined, nuvel.message("app.confirm.dialog.quit"), options)
    .catch(() => false);
}
