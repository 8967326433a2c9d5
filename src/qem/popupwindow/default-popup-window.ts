import type { Dimension, Insets, Rectangle } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import { AbstractPopupWindow } from "./abstract-popup-window";
import { getWindowArea } from "./bounds";
import type { PopupTriggers } from "./popup-window";
import { getMatchPattern, getSuccessPattern } from "./triggers";

const POLL_INTERVAL = 250;

/** A window of the browser. Nothing reports where it goes or that it closes, so it is asked again and again. */
export class DefaultPopupWindow extends AbstractPopupWindow {
  static {
    register(this, "qem.popupwindow.DefaultPopupWindow");
  }

  private popup: Window | null = null;
  private isPrepared = false;
  private isRefused = false;
  private triggers: PopupTriggers | null = null;
  private pollTimer = 0;

  override wasRefused(): boolean {
    return this.isRefused;
  }

  override prepare(
    text: string,
    bounds: Rectangle | Dimension | Insets,
    features?: string | null,
  ): void {
    if (this.popup && !this.popup.closed) return;
    this.popup = openWindow("", bounds, features);
    if (!this.popup) return;
    this.isPrepared = true;
    const { body } = this.popup.document;
    body.style.font = "4vmin sans-serif";
    body.textContent = text;
  }

  override dropPrepared(): void {
    if (!this.isPrepared) return;
    this.isPrepared = false;
    this.popup?.close();
    this.popup = null;
  }

  override open(
    url: string,
    bounds: Rectangle | Dimension | Insets,
    features?: string | null,
    triggers?: PopupTriggers | null,
  ): void {
    const { isPrepared } = this;
    this.isPrepared = false;
    if (!this.popup || this.popup.closed) this.popup = openWindow(url, bounds, features);
    else if (isPrepared) this.popup.location.replace(url);
    else {
      this.popup.focus();
      return;
    }
    this.triggers = triggers ?? null;
    this.isRefused = !this.popup;
    if (!this.popup) {
      console.warn("The browser has blocked the popup for %s", url);
      // Like a popup that the user closes at once, after the caller has added its listeners.
      setTimeout(() => this.endByUser(), 0);
      return;
    }
    this.popup.focus();
    this.poll();
  }

  private poll(): void {
    window.clearTimeout(this.pollTimer);
    const { popup, triggers } = this;
    if (!popup) return;
    const address = triggers && readAddress(popup);
    if (triggers && address && new RegExp(getMatchPattern(triggers)).test(address)) {
      this.popup = null;
      popup.close();
      this.endByTrigger(new RegExp(getSuccessPattern(triggers)).test(address));
    } else if (popup.closed) {
      this.popup = null;
      this.endByUser();
    } else {
      this.pollTimer = window.setTimeout(() => this.poll(), POLL_INTERVAL);
    }
  }
}

function openWindow(
  url: string,
  bounds: Rectangle | Dimension | Insets,
  features?: string | null,
): Window | null {
  const area = getWindowArea(bounds);
  const size = `width=${area.getWidth()},height=${area.getHeight()}`;
  const place = `left=${area.getX()},top=${area.getY()}`;
  const popup = window.open(url, "_blank", [size, place, features].filter(Boolean).join(","));
  // The foreign page must not reach back into this one.
  if (popup) popup.opener = null;
  return popup;
}

/** None while the popup shows a page of somebody else. */
function readAddress(popup: Window): string | null {
  try {
    return popup.location.href;
  } catch {
    return null;
  }
}
