/*
 * Resolves asset paths through the injected UrlResolver; as a pure pipe it asks again only when
 * the path changes.
 */
import { inject, Pipe, type PipeTransform } from "@angular/core";
import { UrlResolver } from "../../services/branding/UrlResolver";

/** Where an asset such as "images/accept" lies. */
@Pipe({ name: "assetUrl" })
export class AssetUrlPipe implements PipeTransform {
  private readonly urls = inject(UrlResolver);

  transform(path: string): string {
    return this.urls.resolve(path);
  }
}
