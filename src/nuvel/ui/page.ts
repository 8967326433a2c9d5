/*
 * Wraps the global window and document in two shared objects that pass on browser events, measure,
 * and set state on the root element. Scroll and pixel-ratio lists open their browser listeners on
 * demand and hand back a function that closes them. Both objects serve as position references: the
 * window's origin moves with scrolling, the document's stays at zero.
 */
import type { EventChannel } from "../core/event-channel";
import { Dimension, Point } from "../core/geometry";
import { getSandbox } from "../core/html";
import { type ListenerList, listOf } from "../core/listener-list";
import { NuvelObject } from "../core/object";
import { register } from "../core/registry";
import { ElementEventChannel } from "./element-event-channel";
import { listen, listenTo, type Release, release } from "./listen";
import { sizeMonitor } from "./size-monitor";

/** What positions can be measured against. */
export interface PositionReference {
  /** Its corner in document coordinates. */
  getOrigin(): Point;
}

const HIDE_HEAVY_ELEMENTS = "nuvel-ui-hide-heavy-elements";

/** The browser window. Published as `nuvel.ui.Window`. */
export class UiWindow extends NuvelObject implements PositionReference {
  static {
    register(this, "nuvel.ui.Window");
  }

  /**
   * Hides not yet undone. The class stays on the root element while this is above 0.
   */
  private heavyElementHiders = 0;

  protected override createEventChannel(): EventChannel {
    return new ElementEventChannel(window);
  }

  onScroll(): ListenerList<Event> {
    return listOf<Event, this, Release>(
      this,
      "onScroll",
      (list) => listen(window, "scroll", (event) => list.trigger(event)),
      release,
    );
  }

  /** Triggered with the new ratio, whoever notices the change first. */
  onDevicePixelRatioChange(): ListenerList<number> {
    return listOf<number, this, Release>(
      this,
      "onDevicePixelRatioChange",
      (list) => {
        // Both sources compare with this one variable, so the second to notice a change finds no
        // difference. It is read when the list opens, so earlier changes are not reported.
        let ratio = this.getDevicePixelRatio();
        const check = () => {
          const current = this.getDevicePixelRatio();
          if (current !== ratio) {
            ratio = current;
            list.trigger(ratio);
          }
        };
        // The query changes only when the ratio crosses 2: going from 1 to 2 fires it, from 1 to
        // 1.5 does not. The size monitor is the source for such other steps.
        const query = window.matchMedia("screen and (min-resolution: 2dppx)");
        const sources = [
          listen(query, "change", check),
          listenTo(sizeMonitor.onDevicePixelRatioChange(), check),
        ];
        return () => sources.forEach(release);
      },
      release,
    );
  }

  getWidth(): number {
    return window.innerWidth;
  }

  getHeight(): number {
    return window.innerHeight;
  }

  getSize(): Dimension {
    return new Dimension(this.getWidth(), this.getHeight());
  }

  getDevicePixelRatio(): number {
    return window.devicePixelRatio;
  }

  /**
   * The view's top left corner in the document: scrolled down by 300 pixels and not sideways, it
   * is (0, 300).
   */
  getOrigin(): Point {
    return new Point(window.scrollX, window.scrollY);
  }

  /** Plug-in content paints over everything, so popups hide it; each hides and unhides once. */
  hideHeavyElements(): this {
    this.heavyElementHiders++;
    document.documentElement.classList.add(HIDE_HEAVY_ELEMENTS);
    return this;
  }

  unhideHeavyElements(): this {
    // Stops at 0 so that a surplus unhide does no harm later. At −1, two further hides would give
    // 1, and the first unhide would drop the class while one popup is still open.
    this.heavyElementHiders = Math.max(0, this.heavyElementHiders - 1);
    document.documentElement.classList.toggle(HIDE_HEAVY_ELEMENTS, this.heavyElementHiders > 0);
    return this;
  }
}

/** The document. Published as `nuvel.ui.Document`. */
export class UiDocument extends NuvelObject implements PositionReference {
  static {
    register(this, "nuvel.ui.Document");
  }

  private scrollBarProbe: HTMLElement | null = null;

  protected override createEventChannel(): EventChannel {
    return new ElementEventChannel(document);
  }

  getScrollX(): number {
    return window.scrollX;
  }

  getScrollY(): number {
    return window.scrollY;
  }

  getOrigin(): Point {
    return Point.ORIGIN;
  }

  /** The width of a vertical scroll bar and the height of a horizontal one; 0 when they float. */
  getScrollBarSizes(): Dimension {
    // The probe is made once and kept, but measured on every call, so a change in the scroll bars
    // shows in the next result.
    if (!this.scrollBarProbe) {
      this.scrollBarProbe = document.createElement("div");
      this.scrollBarProbe.style.cssText =
        "position: relative; width: 90px; height: 90px; overflow: scroll; border: 0; padding: 0";
    }
    const probe = this.scrollBarProbe;
    const sandbox = getSandbox();
    // Puts the probe back if it has left the sandbox; outside the document its sizes would all be
    // 0, as if scroll bars floated.
    if (probe.parentNode !== sandbox) {
      sandbox.append(probe);
    }
    // Without a border, outer minus inner size is just the bar: 90 − 75 gives 15.
    return new Dimension(
      probe.offsetWidth - probe.clientWidth,
      probe.offsetHeight - probe.clientHeight,
    );
  }

  getScrollBarWidth(): number {
    return this.getScrollBarSizes().getWidth();
  }

  contains(content: Node | { getElement(): Element }): boolean {
    return document.contains("getElement" in content ? content.getElement() : content);
  }

  /** Shows a cursor wherever the pointer is, as a drag needs it; null ends that. */
  setCursor(cursor: string | null): this {
    const { classList, style } = document.documentElement;
    // Class and property are set and removed together. A second cursor replaces the first without
    // a null between them, and one null ends both, as nothing is counted here.
    classList.toggle("nuvel-ui-cursor", cursor !== null);
    if (cursor === null) {
      style.removeProperty("--nuvel-ui-cursor");
    } else {
      style.setProperty("--nuvel-ui-cursor", cursor);
    }
    return this;
  }
}

/**
 * Share these instead of creating further instances: each `UiWindow` has its own count of hiders,
 * yet all would switch the same class on the root element.
 */
export const uiWindow = new UiWindow();
export const uiDocument = new UiDocument();
