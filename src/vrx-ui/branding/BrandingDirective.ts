import {
  Directive,
  type ExistingProvider,
  InjectionToken,
  inject,
  type ProviderToken,
  type Type,
} from "@angular/core";
import { type BrandingComponent, createBrandingDirective } from "./HostBranding";

/** A component whose template uses `uiBranding` provides itself under this token. */
export const BRANDING_COMPONENT = new InjectionToken<BrandingComponent>("BRANDING_COMPONENT");

export function provide<T>(token: ProviderToken<T>, type: Type<T>): ExistingProvider {
  return { provide: token, useExisting: type };
}

/** Gives an element inside a component's template that component's themed style. */
@Directive({ selector: "[uiBranding]" })
export class BrandingDirective {
  constructor() {
    createBrandingDirective(inject(BRANDING_COMPONENT));
  }
}
