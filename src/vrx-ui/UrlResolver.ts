import { Injectable } from "@angular/core";

/** Every asset URL of the widgets goes through here; an application provides its own class. */
@Injectable({ providedIn: "root" })
export class UrlResolver {
  resolve(url: string): string {
    return url;
  }
}
