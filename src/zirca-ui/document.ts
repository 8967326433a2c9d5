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

/** A browser may drop an element that nothing refers to, and with it the answer. */
const openFileSelectors = new Set<HTMLInputElement>();

/**
 * Opens the file chooser for files of a media type, such as "image/*". Closing it chooses no files,
 * which old browsers don't report. A double tap may open two, and each gives its own answer.
 */
export function selectFiles(
  callback: (files: readonly File[]) => void,
  accept = "",
  multiple = false,
): void {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = accept;
  input.multiple = multiple;
  const finish = () => {
    openFileSelectors.delete(input);
    callback(Array.from(input.files ?? []));
  };
  input.onchange = finish;
  input.oncancel = finish;
  openFileSelectors.add(input);
  input.click();
}

/** The callback is not called when no file is chosen. */
export function selectFile(callback: (file: File) => void, accept?: string): void {
  selectFiles(([file]) => {
    if (file) callback(file);
  }, accept);
}
