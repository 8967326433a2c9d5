import { Injectable } from "@angular/core";
import { downgradeInjectable } from "../utils/bridge/marks";

/** Registers customers on the retailer's own page, where the branding asks for it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class EmbeddedRegistration {
  get isRequired(): boolean {
    return false;
  }

  open(): void {}
}
