import { NotFoundError } from "@/zirca/errors";
import { fetch } from "@/zirca/fetch";

/** Downloads a picture's file; `source` names it in the error. */
export async function downloadFile(url: string, name: string, source: string): Promise<File> {
  const response = await fetch(url, { resolveErrors: true });
  if (!response.ok) {
    throw new NotFoundError(
      `Error loading picture ${source}, error ${response.statusText}`,
      await response.text(),
    );
  }
  const blob = await response.blob();
  return new File([blob], name, { type: blob.type });
}
