import { config } from "../../core/config";
import { register } from "../../core/registry";

/** What all see of one pointer while it is down: notes of the gestures and the drag that it runs. */
export class PointerContext {
  static {
    register(this, "nuvel.ui.events.PointerContext");
  }

  private readonly attributes = new Map<string, unknown>();
  private dragContext: object | null = null;

  setAttribute(name: string, value: unknown): void {
    this.attributes.set(name, value);
  }

  getAttribute<T = unknown>(name: string): T | undefined {
    return this.attributes.get(name) as T | undefined;
  }

  isDragging(): boolean {
    return this.dragContext !== null;
  }

  setDragContext(context: object | null): void {
    this.dragContext = context;
  }

  getDragContext<T extends object = object>(): T | null {
    return this.dragContext as T | null;
  }
}

/** The pointers that are down. Their keys tell of what kind they are: "touch-0", "mouse-2", "pointer-17". */
const pointers = new Map<string, PointerContext>();

/** The one context of a pointer that is down, however many components listen to it. */
export function registerPointer(key: string): PointerContext {
  const context = pointers.get(key) ?? new PointerContext();
  pointers.set(key, context);
  return context;
}

export function unregisterPointer(key: string): void {
  pointers.delete(key);
}

export function getPointerCount(): number {
  return pointers.size;
}

/** Without a mouse's buttons of the older kind of events. */
export function getTouchCount(): number {
  return [...pointers.keys()].filter((key) => !key.startsWith("mouse-")).length;
}

/** Milliseconds in which a mouse event can still stem from a touch. */
const EMULATION_PERIOD = 2000;

interface TouchedPlace {
  readonly x: number;
  readonly y: number;
  readonly timeStamp: number;
}

let touchedPlaces: readonly TouchedPlace[] = [];

/** After a touch the web view also sends mouse events at its place; they must not count again. */
export function ignoreMouseEvent(place: Touch | MouseEvent, timeStamp: number): void {
  touchedPlaces = [
    ...touchedPlaces.filter((touched) => timeStamp - touched.timeStamp < EMULATION_PERIOD),
    { x: place.screenX, y: place.screenY, timeStamp },
  ];
}

export function isIgnoredMouseEvent(event: MouseEvent): boolean {
  if (getTouchCount() > 0 || config.getBoolean("nuvel.ui.ignoreMouseEvents", false)) {
    return true;
  }
  const limit = config.getInt("nuvel.ui.events.emulatedMousePosDelta", 5);
  const timeStamp = event.timeStamp || performance.now();
  return touchedPlaces.some((touched) => {
    const distance = Math.max(
      Math.abs(event.screenX - touched.x),
      Math.abs(event.screenY - touched.y),
    );
    return distance < limit && timeStamp - touched.timeStamp < EMULATION_PERIOD;
  });
}
