import { IOError, UnsupportedOperationError } from "@/zirca/errors";

export * from "./fullscreen";

/** Parses a text as an HTML document, in which no script runs. */
export function createHTML(html: string): Document {
  const parsed: Document | null = new DOMParser().parseFromString(html, "text/html");
  if (!parsed) {
    throw new UnsupportedOperationError(
      "Browser's DOMParser doesn't support creating HTML documents",
    );
  }
  return parsed;
}

/** Loads the HTML document at a URL. */
export async function loadHTML(file: string): Promise<Document> {
  const request = new Request(file);
  const response = await fetch(request).catch((error) => {
    throw new IOError(`Unable to load document '${file}'`, error);
  });
  if (response.status !== 200) {
    throw new IOError(
      `Unable to load document '${file}': ${response.statusText} (${response.status})`,
    );
  }
  return createHTML(await response.text());
}

let fileSelector: HTMLInputElement | null = null;

/**
 * Opens the file chooser for files of a media type, such as "image/*". Who closes it chooses no files,
 * of which old browsers don't tell. A later call takes the place of one that is still open.
 */
export function selectFiles(
  callback: (files: readonly File[]) => void,
  accept = "",
  multiple = false,
): void {
  fileSelector ??= document.createElement("input");
  const input = fileSelector;
  input.type = "file";
  input.accept = accept;
  input.multiple = multiple;
  // Else choosing the same file again would change nothing.
  input.value = "";
  const finish = () => callback(Array.from(input.files ?? []));
  input.onchange = finish;
  input.oncancel = finish;
  input.click();
}

/** The callback is not called when no file is chosen. */
export function selectFile(callback: (file: File) => void, accept?: string): void {
  selectFiles(([file]) => {
    if (file) callback(file);
  }, accept);
}
