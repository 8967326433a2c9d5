import { Injectable } from "@angular/core";
import { UrlResolver as AssetUrlResolver } from "@/vrx-ui/UrlResolver";
import { vrxAssetUrl } from "../../vrx/assetUrl";
import { VistrelXApp } from "../../vrx/VistrelXApp";

@Injectable({ providedIn: "root" })
export class UrlResolver extends AssetUrlResolver {
  constructor(private readonly vrxApp: VistrelXApp) {
    super();
  }

  override resolve(url: string): string {
    return vrxAssetUrl(this.vrxApp, url);
  }
}
