import { ServerErrorType } from "../../src/qem/records/session";
import { type Answer, json } from "./Answer";

export interface FieldError {
  readonly field: string;
  readonly message: string;
}

/** A refusal that the client is told about. Anything else that is thrown becomes an unexpected error. */
export class Failure extends Error {
  constructor(
    readonly status: number,
    readonly type: string,
    message: string,
    readonly fields: readonly FieldError[] = [],
  ) {
    super(message);
    this.name = "Failure";
  }

  toAnswer(): Answer {
    const metaData = this.fields.length > 0 ? { validationErrors: this.fields } : undefined;
    return json({ error: { type: this.type, message: this.message, metaData } }, this.status);
  }
}

export const notFound = (message: string) => new Failure(404, ServerErrorType.NOT_FOUND, message);

export const badRequest = (message: string) => new Failure(400, "BAD_REQUEST", message);

export const invalid = (...fields: readonly FieldError[]) =>
  new Failure(422, ServerErrorType.VALIDATION, fields[0]?.message ?? "", fields);

export const unauthorized = () =>
  new Failure(401, ServerErrorType.UNAUTHORIZED, "Veuillez vous connecter.");
