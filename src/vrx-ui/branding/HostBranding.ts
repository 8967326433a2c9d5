import { DestroyRef, inject } from "@angular/core";
import type { Observable, Subscription } from "rxjs";
import { injectHostElement } from "../hostElement";
import { BrandingService } from "./BrandingService";
import { createStyleClass, type StyleRecord } from "./styleClass";
import type { Theme } from "./theme";

export interface BrandingComponent {
  getBrandingStyle(theme: Theme): StyleRecord;
}

/** Keeps on an element the class that a component's style gives for the current theme. */
export class HostBranding {
  private lastAddedStyleClassName: string | null = null;
  private theme!: Theme;
  private readonly subscription: Subscription;

  constructor(
    private readonly component: BrandingComponent,
    private readonly element: HTMLElement,
    themes: Observable<Theme>,
  ) {
    this.subscription = themes.subscribe((theme) => this.updateBranding(theme));
  }

  /** Without a theme: for a style that depends on an input which has changed. */
  updateBranding(theme = this.theme): void {
    this.theme = theme;
    const { classList } = this.element;
    if (this.lastAddedStyleClassName) classList.remove(this.lastAddedStyleClassName);
    this.lastAddedStyleClassName = createStyleClass(this.component.getBrandingStyle(theme));
    classList.add(this.lastAddedStyleClassName);
  }

  onComponentDestroy(): void {
    this.subscription.unsubscribe();
  }
}

declare module "./BrandingService" {
  interface BrandingService {
    /**
     * Themes the host of the component that is being created, for as long as it lives. The first style is
     * computed at once, so the fields that it reads must be set.
     */
    createBrandingDirective(component: BrandingComponent): HostBranding;
  }
}

// Comes with the first widget: start-up loads the service without the style generator.
BrandingService.prototype.createBrandingDirective = function (component) {
  const branding = new HostBranding(component, injectHostElement(), this.branding$);
  inject(DestroyRef).onDestroy(() => branding.onComponentDestroy());
  return branding;
};

export function createBrandingDirective(component: BrandingComponent): HostBranding {
  return inject(BrandingService).createBrandingDirective(component);
}
