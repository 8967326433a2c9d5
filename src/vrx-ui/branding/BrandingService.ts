/*
 * Merges partial themes into one store and resolves that for the current platform and locale. Each
 * merge, and each changed platform or locale, publishes a newly resolved theme on `branding$`,
 * which also holds the latest one for synchronous reading.
 */
import { Injectable } from "@angular/core";
import { BehaviorSubject, combineLatest } from "rxjs";
import { defaultTheme, mergeInto, type PartialTheme, resolveTheme, type Theme } from "./theme";

/** Publishes the theme that the widgets are drawn with; an application may provide a subclass that adds its values. */
@Injectable({ providedIn: "root" })
export class BrandingService {
  readonly brandingJSON: PartialTheme = {};
  readonly platform$ = new BehaviorSubject("");
  readonly locale$ = new BehaviorSubject("");
  readonly branding$ = new BehaviorSubject({} as Theme);

  constructor() {
    // Both subjects hold a value, so this already resolves the still empty store once, before the
    // defaults are added.
    combineLatest([this.platform$, this.locale$]).subscribe(() => this.updateBranding());
    this.addBranding(defaultTheme);
  }

  get branding(): Theme {
    return this.branding$.value;
  }

  get platform(): string {
    return this.platform$.value;
  }

  set platform(platform: string) {
    if (platform !== this.platform) this.platform$.next(platform);
  }

  get locale(): string {
    return this.locale$.value;
  }

  set locale(locale: string) {
    if (locale !== this.locale) this.locale$.next(locale);
  }

  addBranding(partial: PartialTheme): void {
    mergeInto(this.brandingJSON, partial);
    this.updateBranding();
  }

  updateBranding(): void {
    this.branding$.next(resolveTheme(this.brandingJSON, this.platform, this.locale));
  }
}
