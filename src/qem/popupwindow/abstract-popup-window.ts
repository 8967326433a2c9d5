import type { Dimension, Insets, Rectangle } from "@/nuvel/core/geometry";
import { ListenerList } from "@/nuvel/core/listener-list";
import { abstractMethod, NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import { uiWindow } from "@/nuvel/ui/page";
import { getWindowArea } from "./bounds";
import type { PopupTriggers, PopupWindow } from "./popup-window";

/** The base of the containers' popups. */
export class AbstractPopupWindow extends NuvelObject implements PopupWindow {
  static {
    register(this, "qem.popupwindow.AbstractPopupWindow");
  }

  private closedByTrigger = new ListenerList<boolean>(this, "onPopupClosedByTrigger");
  private closedByUser = new ListenerList<null>(this, "onPopupClosedByUser");

  onPopupClosedByTrigger(): ListenerList<boolean> {
    return this.closedByTrigger;
  }

  onPopupClosedByUser(): ListenerList<null> {
    return this.closedByUser;
  }

  wasRefused(): boolean {
    return false;
  }

  /** Containers show their popups without a press. */
  prepare(
    _text: string,
    _bounds: Rectangle | Dimension | Insets,
    _features?: string | null,
  ): void {}

  dropPrepared(): void {}

  open(
    url: string,
    bounds: Rectangle | Dimension | Insets,
    features?: string | null,
    triggers?: PopupTriggers | null,
  ): void {
    const area = getWindowArea(bounds);
    const ratio = uiWindow.getDevicePixelRatio();
    const [left, top, width, height] = [
      area.getX(),
      area.getY(),
      area.getWidth(),
      area.getHeight(),
    ].map((length) => Math.floor(length * ratio)) as [number, number, number, number];
    this.openImpl(url, left, top, width, height, features, triggers);
  }

  /** Shows the container's popup. All lengths are device pixels. */
  protected openImpl(
    _url: string,
    _left: number,
    _top: number,
    _width: number,
    _height: number,
    _features?: string | null,
    _triggers?: PopupTriggers | null,
  ): void {
    abstractMethod();
  }

  protected endByTrigger(isSuccess: boolean): void {
    const { closedByTrigger } = this;
    this.renewLists();
    closedByTrigger.trigger(isSuccess);
  }

  protected endByUser(): void {
    const { closedByUser } = this;
    this.renewLists();
    closedByUser.trigger(null);
  }

  /** Listeners wait for one popup. Those that are added while it ends already wait for the next one. */
  private renewLists(): void {
    this.closedByTrigger = new ListenerList(this, "onPopupClosedByTrigger");
    this.closedByUser = new ListenerList(this, "onPopupClosedByUser");
  }
}
