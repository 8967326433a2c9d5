import type { FormFields } from "./container";

/** Logs what step has failed, and lets the failure go on. */
export async function logFailure<T>(text: string, step: PromiseLike<T>): Promise<T> {
  try {
    return await step;
  } catch (error) {
    console.error(text, error);
    throw error;
  }
}

/** Sends a text image with the server's permission: the container first prepares a transfer, then runs it. */
export async function uploadTextImage<Transfer>(
  prepare: (url: string, fields: FormFields) => Promise<Transfer>,
  send: (transfer: Transfer) => PromiseLike<unknown>,
): Promise<qem.io.ServerTextImage> {
  const upload = await logFailure("Upload registration failed: ", qem.io.Upload.register());
  const url = upload.getUploadUrl() || qem.getAbsoluteUrl("qem/upload");
  const fields = { checksum: "NOCHECK", uploadToken: upload.getToken() };
  const transfer = await logFailure("Preparation of upload failed: ", prepare(url, fields));
  await logFailure("Upload failed: ", send(transfer));
  return upload.loadTextImage();
}
