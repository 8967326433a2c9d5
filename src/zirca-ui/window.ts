import { Config } from "@/zirca/Config";
import { Signal } from "@/zirca/Signal";
import { SizeMonitor } from "./SizeMonitor";

const config = new Config("zirca.ui.window");

/** The configured ratio of device pixels to CSS pixels, or else the platform's. */
export function getDevicePixelRatio(): number {
  return config.getNumber("devicePixelRatio", globalThis.devicePixelRatio || 1);
}

/** Emits the platform's new ratio, once for each change. */
export const onDevicePixelRatioChange = new Signal<number>((signal) => {
  let known = globalThis.devicePixelRatio;
  const check = () => {
    const current = globalThis.devicePixelRatio;
    if (current === known) return;
    known = current;
    signal.emit(current);
  };
  // The query notices at once when the window moves to a sharper screen; the monitor polls for the rest.
  const query = matchMedia("screen and (min-resolution: 2dppx)");
  const monitored = SizeMonitor.getInstance().onDevicePixelRatioChange;
  monitored.connect(check);
  query.addEventListener("change", check);
  return () => {
    query.removeEventListener("change", check);
    monitored.disconnect(check);
  };
});
