import { inject, service } from "../utils/bridge/marks";
import { ScopedListenerList } from "../utils/bridge/ScopedListenerList";

@service()
@inject("$window")
export class ResizeService {
  /** The browser window has another size. */
  readonly onResize = new ScopedListenerList<UIEvent>(this, "onResize");

  constructor(window: Window) {
    window.addEventListener("resize", (event) => this.onResize.trigger(event));
  }
}
