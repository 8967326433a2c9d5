import { Injectable } from "@angular/core";

/** The colours and sizes that the widgets are drawn with; an application provides its own class. */
@Injectable({ providedIn: "root" })
export class BrandingService {
  private values: Readonly<Record<string, string | undefined>> = {};

  addBranding(values: Readonly<Record<string, string | undefined>>): void {
    this.values = { ...this.values, ...values };
  }

  getBranding(): Readonly<Record<string, string | undefined>> {
    return this.values;
  }
}
