/** The statuses that have a meaning in the store's protocol. */
export const HttpStatusCode = { NotFound: 404, MethodNotAllowed: 405 } as const;

export class HttpError extends Error {
  override readonly name = "HttpError";

  constructor(
    readonly code: number,
    readonly status: string,
    readonly body: string,
  ) {
    super(`${code} ${status} - ${body}`);
  }
}

export class FileNotFoundError extends Error {
  override readonly name = "FileNotFoundError";

  constructor(readonly path: string) {
    super(`The file ${path} could not be found.`);
  }
}

export class FileAccessDeniedError extends Error {
  override readonly name = "FileAccessDeniedError";

  constructor(readonly path: string) {
    super(`The file ${path} can not be accessed.`);
  }
}
