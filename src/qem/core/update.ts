import { register } from "@/nuvel/core/registry";
import { type ClientCheckRecord, HttpStatus } from "../records/session";
import { get } from "./ajax";
import { paths } from "./paths";

/** Whether the server still serves this version of the client. */
export class Update {
  static {
    register(this, "qem.core.Update");
  }

  static readonly HTTPCode = HttpStatus;
  static readonly ClientCheckResult = {
    OK: "OK",
    OPTIONAL_UPDATE: "OPTIONAL_UPDATE",
    CRITICAL_UPDATE: "CRITICAL_UPDATE",
    DISABLED: "DISABLED",
  } as const;

  constructor(
    private readonly status: ClientCheckRecord["status"],
    private readonly message: string,
  ) {}

  getStatus(): ClientCheckRecord["status"] {
    return this.status;
  }

  getMessage(): string {
    return this.message;
  }
}

export const update = {
  check(): Promise<Update> {
    return get(paths.session.clientCheck, {
      map: ({ status, message }: ClientCheckRecord) => new Update(status, message),
    });
  },
};
