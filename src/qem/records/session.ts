/** Statuses by which the server switches a client version off or asks for a newer one. */
export const HttpStatus = { CLIENT_DISABLED: 490, CLIENT_NEED_UPDATE: 426 } as const;

/** The query member by which the server knows the repetition of a request that it must carry out once. */
export const REQUEST_ID = "requestId";

/** The `type` of a failed answer's error record. Other types are plain server exceptions. */
export const ServerErrorType = {
  VALIDATION: "VALIDATION",
  NOT_FOUND: "NOT_FOUND",
  UNEXPECTED: "UNEXPECTED",
  UNAUTHORIZED: "UNAUTHORIZED",
  UNSUPPORTED_FILE_FORMAT: "uploadFileUnsupportedFormat",
} as const;

/** What a failed answer holds under "error". */
export interface ServerErrorRecord {
  readonly type: string;
  readonly message: string;
  readonly stacktrace?: string;
  readonly metaData?: {
    readonly validationErrors?: readonly { readonly field: string; readonly message: string }[];
  };
  readonly code?: string | number;
}

export interface SessionStateRecord {
  readonly id: string;
  readonly clientId: string;
  readonly authenticated: boolean;
  readonly oneOrderUser: boolean;
  /** Seconds. */
  readonly maxInactiveInterval: number;
  readonly opId: string;
  readonly csrfHeaderName: string | null;
  readonly csrfToken: string | null;
}

export interface ClientCheckRecord {
  readonly status: "OK" | "OPTIONAL_UPDATE" | "CRITICAL_UPDATE" | "DISABLED";
  readonly message: string;
}
