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
