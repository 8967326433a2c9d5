import { inject, type ProviderToken } from "@angular/core";

/** AngularJS's injector, which Angular knows under this text. */
const olderInjector = "$injector" as unknown as ProviderToken<angular.auto.IInjectorService>;

/** A service by its AngularJS name, for a dialog that this very service loads: importing it would close a circle. */
export function injectByName<Service>(name: string): Service {
  return inject(olderInjector).get<Service>(name);
}
