import type { Listener, ListenerList } from "../core/listener-list";

/** Ends what was installed. */
export type Release = () => void;

/** For lists that open a source for their first listener: `listOf(this, "onTap", this.initTap, release)`. */
export const release = (handle: Release) => handle();

/** Listens to the events of the document. */
export function listen<E extends Event>(
  target: EventTarget,
  type: string,
  listener: (event: E) => void,
): Release {
  target.addEventListener(type, listener as (event: Event) => void);
  return () => target.removeEventListener(type, listener as (event: Event) => void);
}

export function listenTo<T>(list: ListenerList<T>, listener: Listener<T>): Release {
  list.add(listener);
  return () => list.remove(listener);
}
