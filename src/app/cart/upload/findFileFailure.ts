/** Names the photo, which those who were handling it leave out or tell of in words for developers. */
export function findFileFailure(reason: unknown): nuvel.Exception | null {
  const { FileNotFoundException, UploadError } = nuvel.io;
  if (!(reason instanceof nuvel.Exception)) return null;
  const isOne = reason instanceof FileNotFoundException || reason instanceof UploadError;
  return findFileFailure(reason.getCause()) ?? (isOne ? reason : null);
}
