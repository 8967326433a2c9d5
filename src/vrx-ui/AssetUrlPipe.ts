/*
 * Lets templates pass an asset URL through the injected `UrlResolver`, so an application's
 * replacement class applies there.
 */
import { inject, Pipe, type PipeTransform } from "@angular/core";
import { UrlResolver } from "./UrlResolver";

@Pipe({ name: "uiAssetUrl" })
export class AssetUrlPipe implements PipeTransform {
  private readonly resolver = inject(UrlResolver);

  transform(url: string): string {
    return this.resolver.resolve(url);
  }
}
