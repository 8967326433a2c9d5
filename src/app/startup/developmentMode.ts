import type { VistrelXApp } from "../vrx/VistrelXApp";
import { publicPath } from "./loadScript";

/** Whether Angular is to check the screens and to explain its errors. */
export function isDevelopmentMode(app: VistrelXApp): boolean {
  return (
    sessionStorage.getItem("vrx.disableProdMode") === "true" ||
    app.getBrandingValue(["featureToggles", "disableProdMode"], false)
  );
}

/**
 * The built scripts know nothing of that mode, but each has a copy that does. Where nothing is built, as in the
 * development server, the scripts themselves know it.
 */
export async function takeDevelopmentScripts(): Promise<void> {
  const answer = await fetch(`${publicPath}development.json`);
  if (!answer.ok) return;
  const map = document.createElement("script");
  map.type = "importmap";
  map.textContent = await answer.text();
  document.head.append(map);
}
