import type { Type } from "@angular/core";
import { platformBrowser } from "@angular/platform-browser";
import type { AppModule } from "../../AppModule";

/**
 * Starts the newer framework and then, through the bridge between the two, the older one, whose templates
 * hold the newer components.
 */
export async function startFrameworks(
  mainModule: angular.IModule,
  rootModule: Type<AppModule>,
): Promise<void> {
  const { instance } = await platformBrowser().bootstrapModule(rootModule);
  instance.upgrade.bootstrap(document.documentElement, [mainModule.name], { strictDi: true });
}
