// Both screen frameworks with all that the first screen needs of them, as one script.
import "./registrations";
import { AppModule } from "./AppModule";
import { startFrameworks as start } from "./startup/frameworks";
import type { InitOptions, VistrelXApp } from "./vrx/VistrelXApp";

export async function startFrameworks(app: VistrelXApp, options: InitOptions): Promise<void> {
  if (app.runtime !== "browser") await import("./frame/surroundings");
  return start(app, { rootModule: AppModule, ...options });
}
