import { computed, Directive, input } from "@angular/core";
import { injectOnlineState } from "./onlineState";

/** Hides its element while the device is online; given false, while it is offline. */
@Directive({ selector: "[hideOnOnline]", host: { "[hidden]": "hidden()" } })
export class HideOnOnlineDirective {
  readonly hideOnOnline = input<boolean | "" | null | undefined>(true);
  private readonly online = injectOnlineState();
  readonly hidden = computed(() => this.online() === (this.hideOnOnline() !== false));
}
