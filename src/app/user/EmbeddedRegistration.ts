import { Injectable, Injector, inject } from "@angular/core";
import { popupTriggers, runPopup } from "../services/platform/popup";
import { downgradeInjectable } from "../utils/bridge/marks";
import { escapeRegExp } from "../utils/escapeRegExp";
import { VistrelXApp } from "../vrx/VistrelXApp";

const USE_EMBEDDED_BRANDING_PARAMETER = "use-embedded-registration";
const URL_EMBEDDED_BRANDING_PARAMETER = "embeddedRegistrationUrl";
const SUCCESS_TRIGGER_BRANDING_PARAMETER = "embeddedRegistrationSuccessTrigger";
const FAILURE_TRIGGER_BRANDING_PARAMETER = "embeddedRegistrationFailureTrigger";
const TOASTER_SUCCESS_MESSAGE = "app.embedded.registration.success";

/** Registers customers on the retailer's own page, where the branding asks for it. They log in afterwards. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class EmbeddedRegistration {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly injector = inject(Injector);
  private readonly externalUrl = this.read(URL_EMBEDDED_BRANDING_PARAMETER, "");
  readonly checkoutTrigger = popupTriggers(
    this.getTrigger(SUCCESS_TRIGGER_BRANDING_PARAMETER),
    this.getTrigger(FAILURE_TRIGGER_BRANDING_PARAMETER),
  );

  isRequired(): boolean {
    const { device, platform } = this.vrxApp;
    return (
      (device === "phone" || device === "tablet") &&
      (platform === "ios" || platform === "android") &&
      this.read(USE_EMBEDDED_BRANDING_PARAMETER, false)
    );
  }

  async open(): Promise<void> {
    const end = await runPopup(this.externalUrl, this.checkoutTrigger);
    if (end === "success") await this.displaySuccessMessageInToaster();
  }

  async displaySuccessMessageInToaster(): Promise<void> {
    const { ToasterService } = await import("@/vrx-ui/toast/ToasterService");
    const toaster = this.injector.get(ToasterService);
    toaster.showSimpleMessageToast(nuvel.message(TOASTER_SUCCESS_MESSAGE), toaster.DURATION.LONG);
  }

  /** Matches the URLs with a parameter of that name. Without a name it would match any parameter. */
  private getTrigger(key: string): string {
    const name = this.read(key, "");
    return name ? `.*${escapeRegExp(name)}=.*` : "";
  }

  private read<T>(key: string, defaultValue: T): T {
    return this.vrxApp.getBrandingValue(["registration", key], defaultValue);
  }
}
