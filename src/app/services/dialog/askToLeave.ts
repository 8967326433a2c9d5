import type { ConfirmService } from "./ConfirmService";

/** Resolves with whether the customer leaves, whatever the question says about it. */
export function askToLeave(
  confirms: Pick<ConfirmService, "confirm">,
  question: string,
  ended?: PromiseLike<unknown>,
): Promise<boolean> {
  return confirms
    .confirm(question, undefined, nuvel.message("app.confirm.dialog.quit"), ended)
    .catch(() => false);
}
