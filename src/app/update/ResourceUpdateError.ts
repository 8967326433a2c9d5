/** Why the offline data can't be brought to the device; screens choose their text by the name and type. */
export class ResourceUpdateError extends Error {
  override readonly name = "ResourceUpdateError";

  constructor(
    readonly type: "insufficientStorageSpace",
    message: string,
  ) {
    super(message);
  }
}

/** The one failure that a user can do something about. */
export function isStorageFull(error: unknown): boolean {
  return error instanceof ResourceUpdateError && error.type === "insufficientStorageSpace";
}
