import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { firstValueFrom } from "rxjs";
import { UrlResolver } from "../UrlResolver";

/** Fetches each icon file once. */
@Injectable({ providedIn: "root" })
export class SvgIconService {
  private readonly http = inject(HttpClient);
  private readonly urls = inject(UrlResolver);
  private readonly iconCache = new Map<string, Promise<string>>();

  /** The icon's markup. A failure is not kept: the connection may be back for the next screen. */
  getIcon(imageUrl: string): Promise<string> {
    let icon = this.iconCache.get(imageUrl);
    if (!icon) {
      icon = this.load(imageUrl);
      this.iconCache.set(imageUrl, icon);
      icon.catch(() => this.iconCache.delete(imageUrl));
    }
    return icon;
  }

  /**
   * Takes icons from one file, which holds their markup by asset. A screen with many tools would otherwise open with a
   * request for each.
   */
  async preload(asset: string): Promise<void> {
    const request = this.http.get<Readonly<Record<string, string>>>(this.urls.resolve(asset));
    for (const [icon, markup] of Object.entries(await firstValueFrom(request))) {
      this.iconCache.set(this.urls.resolve(icon), Promise.resolve(markup));
    }
  }

  private async load(url: string): Promise<string> {
    const request = this.http.get(url, { responseType: "text" });
    const markup = await firstValueFrom(request).catch((error: unknown) => {
      console.error(`Unable to load SVG icon ${url}`);
      throw error;
    });
    if (!markup) throw new Error("Empty Icon");
    return markup;
  }
}
