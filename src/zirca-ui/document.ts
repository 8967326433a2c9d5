import { IOError, UnsupportedOperationError } from "@/zirca/errors";
import { Signal } from "@/zirca/Signal";

/** Fullscreen as each browser family has named it; the standard comes first. */
const FULLSCREEN_FORMS = [
  {
    enabled: "fullscreenEnabled",
    element: "fullscreenElement",
    request: "requestFullscreen",
    exit: "exitFullscreen",
    change: "fullscreenchange",
    error: "fullscreenerror",
  },
  {
    enabled: "webkitFullscreenEnabled",
    element: "webkitFullscreenElement",
    request: "webkitRequestFullscreen",
    exit: "webkitExitFullscreen",
    change: "webkitfullscreenchange",
    error: "webkitfullscreenerror",
  },
  {
    enabled: "mozFullScreenEnabled",
    element: "mozFullScreenElement",
    request: "mozRequestFullScreen",
    exit: "mozCancelFullScreen",
    change: "mozfullscreenchange",
    error: "mozfullscreenerror",
  },
  {
    enabled: "msFullscreenEnabled",
    element: "msFullscreenElement",
    request: "msRequestFullscreen",
    exit: "msExitFullscreen",
    change: "MSFullscreenChange",
    error: "MSFullscreenError",
  },
] as const;

type FullscreenForm = (typeof FULLSCREEN_FORMS)[number];

export const onFullscreenChange = createFullscreenSignal("change");
export const onFullscreenError = createFullscreenSignal("error");

function createFullscreenSignal(kind: "change" | "error"): Signal<Event> {
  return new Signal<Event>((signal) => {
    const form = findEnabledForm();
    const listener = (event: Event) => void signal.emit(event);
    if (form) document.addEventListener(form[kind], listener);
    return () => {
      if (form) document.removeEventListener(form[kind], listener);
    };
  });
}

function findEnabledForm(): FullscreenForm | undefined {
  return FULLSCREEN_FORMS.find((form) => Reflect.get(document, form.enabled));
}

export function isFullscreenEnabled(): boolean {
  return findEnabledForm() !== undefined;
}

export function requestFullscreen(element: Element = document.documentElement): void {
  callFirst(element, "request");
}

export function exitFullscreen(): void {
  callFirst(document, "exit");
}

function callFirst(target: Element | Document, operation: "request" | "exit"): void {
  const form = FULLSCREEN_FORMS.find(({ [operation]: name }) => name in target);
  if (!form) return;
  const result: unknown = Reflect.get(target, form[operation]).call(target);
  // The document reports a refusal by its event.
  if (result instanceof Promise) result.catch(() => {});
}

export function getFullscreenElement(): Element | null {
  for (const form of FULLSCREEN_FORMS) {
    const element: Element | null | undefined = Reflect.get(document, form.element);
    if (element) return element;
  }
  return null;
}

export function isFullscreen(): boolean {
  return getFullscreenElement() !== null;
}

export function toggleFullscreen(element: Element = document.documentElement): void {
  if (getFullscreenElement() === element) exitFullscreen();
  else requestFullscreen(element);
}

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

/** Loads the HTML document at an address. */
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
