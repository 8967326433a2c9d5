import type { Dimension, Insets, Rectangle } from "@/nuvel/core/geometry";
import type { ListenerList } from "@/nuvel/core/listener-list";

/** Regular expressions of the URLs that end a popup; each may be empty. */
export interface PopupTriggers {
  readonly successTrigger?: string;
  readonly successActivity?: string;
  readonly failureTrigger?: string;
  readonly failureActivity?: string;
}

/** Shows a page of somebody else, such as a payment page, and tells how it ended. */
export interface PopupWindow {
  /** A size is centred in the window; insets are measured from its edges. */
  open(
    url: string,
    bounds: Rectangle | Dimension | Insets,
    features?: string | null,
    triggers?: PopupTriggers | null,
  ): void;
  /**
   * To be called at a press, when the server is still to be asked for the URL: a browser opens no window after that.
   * It shows the text until `open` fills it.
   */
  prepare(text: string, bounds: Rectangle | Dimension | Insets, features?: string | null): void;
  /** Closes a prepared window that `open` hasn't filled. */
  dropPrepared(): void;
  /** Triggered with whether the URL meant success. Both lists hold for one popup. */
  onPopupClosedByTrigger(): ListenerList<boolean>;
  onPopupClosedByUser(): ListenerList<null>;
  /** Whether the last popup never came: a browser opens one only within seconds of a press. */
  wasRefused(): boolean;
}
