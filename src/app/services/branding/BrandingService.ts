import { Injectable } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import type { PlatformId } from "../../vrx/preferences/PreferencesFile";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/**
 * The colours and sizes of the retailer's branding. Defaults follow the application's own platform, also
 * while another one is emulated.
 */
@Injectable({ providedIn: "root" })
export class BrandingService {
  private emulatedPlatform?: PlatformId;
  readonly platformObservable: BehaviorSubject<PlatformId>;

  constructor(private readonly vrxApp: VistrelXApp) {
    this.platformObservable = new BehaviorSubject(this.platform);
    const { style } = document.body;
    style.setProperty("--primaryColor", this.primaryColor);
    style.setProperty("--secondaryColor", this.secondaryColor);
  }

  get platform(): PlatformId {
    return this.emulatedPlatform ?? this.vrxApp.platform;
  }

  emulatePlatform(platform: PlatformId | undefined): void {
    this.emulatedPlatform = platform;
    this.platformObservable.next(this.platform);
  }

  get device(): VistrelXApp["device"] {
    return this.vrxApp.device;
  }

  getBrandingValue<T>(path: readonly string[], defaultValue: T): T;
  getBrandingValue<T>(path: readonly string[]): T | undefined;
  getBrandingValue<T>(path: readonly string[], defaultValue?: T): T | undefined {
    return this.vrxApp.getBrandingValue(path, defaultValue);
  }

  get primaryColor(): string {
    return this.getBrandingValue(["colors", "primary-color"], "#89c63b");
  }

  get secondaryColor(): string {
    return this.getBrandingValue(["colors", "secondary-color"], "#3fa6fa");
  }

  get alertColor(): string {
    return this.getBrandingValue(["colors", "alert-color"], "#e67373");
  }

  get bodyBackgroundColor(): string {
    return this.getBrandingValue(["body", "body-bg"], "#f8f8f8");
  }

  get globalRadius(): string {
    return this.getBrandingValue(["global-styles", "global-radius"], "0");
  }

  get boxBackgroundColor(): string {
    return this.getBrandingValue(
      ["controls", "box-bg-color"],
      this.isOn("osx") ? "#f6f6f6" : "#fff",
    );
  }

  get boxBorderColor(): string {
    const color = this.isOn("osx") ? "#c3c3c3" : "#cacaca";
    return this.getBrandingValue(["controls", "box-border-color"], color);
  }

  get boxBorderRadius(): string {
    const platformRadius = this.isOn("osx", "ios") ? "6px" : "0";
    const radius = this.getBrandingValue(["global-styles", "global-radius"], platformRadius);
    return this.getBrandingValue(["controls", "box-radius"], radius);
  }

  get boxBorderWidth(): string {
    const width = this.isOn("android") ? "0" : "1px";
    return this.getBrandingValue(["controls", "box-border-width"], width);
  }

  get boxShadow(): string {
    if (this.isOn("android")) {
      return "0 1px 3px rgba(0,0,0,0.12), 0 1px 2px rgba(0,0,0,0.24)";
    }
    const color = this.getBrandingValue(["controls", "box-shadow-color"], "");
    return color ? `${color} 0 0 5px` : "none";
  }

  get boxHeadBackgroundColor(): string {
    const color = this.isOn("osx") ? "#f1f1f1" : "#e0edf2";
    return this.getBrandingValue(["controls", "box-head-bg-color"], color);
  }

  get contentFontColor(): string {
    return this.getBrandingValue(["body", "content-font-color"], "#4d4d4d");
  }

  get mainFontFamily(): string {
    const families = this.isOn("osx")
      ? "'Helvetica Neue', 'HelveticaNeue', 'Lucida Grande', sans-serif"
      : this.isOn("ios")
        ? "'Helvetica Neue', 'HelveticaNeue', sans-serif"
        : "'Open Sans', sans-serif";
    return this.getBrandingValue(["body", "body-font-family"], families);
  }

  get productBackgroundColor(): string {
    return this.getBrandingValue(["products", "product-bg-color"], "#fff");
  }

  get productBorderColor(): string {
    return this.getBrandingValue(["products", "product-border-color"], this.boxBorderColor);
  }

  get productBorderWidth(): string {
    return this.getBrandingValue(["products", "product-border-width"], this.boxBorderWidth);
  }

  get productBorderRadius(): string {
    return this.getBrandingValue(["products", "product-radius"], this.boxBorderRadius);
  }

  get productBoxShadow(): string {
    return this.isOn("android") ? "0 1px 3px rgba(0, 0, 0, 0.1)" : "none";
  }

  private isOn(...platforms: PlatformId[]): boolean {
    return platforms.includes(this.vrxApp.platform);
  }
}
