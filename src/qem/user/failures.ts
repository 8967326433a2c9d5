import { isMessagePresent, message } from "@/nuvel/core/text/messages";
import { type FieldError, ServerException, ValidationServerError } from "../core/server-errors";

/** What a failed request of the account forms has to say. */
type Reason =
  | { readonly kind: "fields"; readonly errors: readonly FieldError[] }
  | { readonly kind: "message"; readonly message: string }
  | { readonly kind: "unknown" }
  | { readonly kind: "unreadable"; readonly cause: unknown };

interface ObjectError {
  readonly field: string;
  readonly defaultMessage: string;
}

function readReason(failure: unknown): Reason {
  if (failure instanceof ValidationServerError) {
    return { kind: "fields", errors: failure.getValidationErrors() };
  }
  // Some servers fail without a word.
  if (failure instanceof ServerException && failure.getMessage()) {
    return { kind: "message", message: failure.getMessage() };
  }
  const { responseText } = (failure ?? {}) as { readonly responseText?: string };
  if (responseText === undefined) return { kind: "unreadable", cause: failure };
  try {
    const answer = JSON.parse(responseText) as {
      readonly objectErrorList?: readonly ObjectError[];
    };
    const list = answer?.objectErrorList;
    if (!list) return { kind: "unknown" };
    const errors = list.map(({ field, defaultMessage }) => ({ field, message: defaultMessage }));
    return { kind: "fields", errors };
  } catch (cause) {
    return { kind: "unreadable", cause };
  }
}

/** The last message of each field, or one for the whole. */
export function processesSaveFailure(failure: unknown): string | Record<string, string> {
  const reason = readReason(failure);
  if (reason.kind === "message") return reason.message;
  const errors = reason.kind === "fields" ? reason.errors : [];
  return Object.fromEntries(errors.map(({ field, message }) => [field, message]));
}

/** All messages of each field, or one for the whole. */
export function processesSaveUserFailure(failure: unknown): string | Record<string, string[]> {
  const reason = readReason(failure);
  if (reason.kind === "message") return reason.message;
  const messages = new Map<string, string[]>();
  for (const { field, message } of reason.kind === "fields" ? reason.errors : []) {
    // An error of no field counts as well: it stands under "undefined" or "null".
    const name = String(field);
    messages.set(name, [...(messages.get(name) ?? []), message]);
  }
  return Object.fromEntries(messages);
}

export function processLoginFailure(failure: unknown): string[] {
  const reason = readReason(failure);
  switch (reason.kind) {
    case "fields":
      return reason.errors.map((error) => error.message);
    case "message":
      return [reason.message];
    case "unknown": {
      const key = "qem-js.user.loginFailedFallback";
      return [isMessagePresent(key) ? message(key) : "Login failed"];
    }
    case "unreadable": {
      const text = message("qem.user.loginFailure.unknownServerError");
      console.error(text, reason.cause);
      return [text];
    }
  }
}
