import { Component, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { Router } from "@angular/router";
import { ConnectedOverlayTrigger } from "@/vrx-ui/overlay/ConnectedOverlayTrigger";
import { ConnectedSheetMenuComponent } from "@/vrx-ui/sheet/ConnectedSheetMenuComponent";
import { SheetMenuItemComponent } from "@/vrx-ui/sheet/SheetMenuItemComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { NavigationLogo } from "../../shared/header/NavigationLogo";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { openExternalLink } from "../../vrx/externalLink";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { EditorUIService } from "../ui/EditorUIService";

/** The retailer's logo above an editor. Where there is no side navigation, it opens a menu with the legal pages. */
@Component({
  selector: "primary-logo",
  imports: [
    AssetUrlPipe,
    ConnectedOverlayTrigger,
    ConnectedSheetMenuComponent,
    MessagePipe,
    NavigationLogo,
    SheetMenuItemComponent,
  ],
  template: `
    @if (isPrimarySheetMenuActive) {
      <navigation-logo
        role="button"
        tabindex="0"
        aria-haspopup="menu"
        [attr.aria-label]="'app.sideNavigation.label.text' | message"
        [responsive]="true"
        [clickable]="false"
        [showBurgerMenu]="true"
        [showLogo]="!isSidebarCollapsed()"
        [uiOverlayTriggerFor]="menu"
      />
      <ui-connected-sheet-menu #menu>
        @for (entry of entries; track entry.action) {
          <button
            uiSheetMenuItem
            [imageUrl]="'images/button/' + entry.icon | assetUrl"
            (itemSelected)="callPrimarySheetMenuAction(entry.action)"
          >
            {{ "app.sideNavigation." + entry.action + ".text" | message }}
          </button>
        }
      </ui-connected-sheet-menu>
    } @else {
      <navigation-logo [responsive]="true" [clickable]="true" />
    }
  `,
  styles: `
    :host { display: flex; align-items: center; height: 100%; }
    [role="button"] { gap: var(--s2); padding-left: var(--s2); min-width: 40px; min-height: 44px; outline-offset: -2px; cursor: pointer; }
  `,
})
export class PrimaryLogo {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly branding = inject(BrandingService);
  private readonly router = inject(Router);
  private readonly isWebEdition = this.branding.platform === "lumora";

  readonly isPrimarySheetMenuActive =
    this.branding.getBrandingValue<boolean>(["featureToggles", "primaryMenuSheet"], true) &&
    (this.vrxApp.platform === "lumora" || this.vrxApp.device === "desktop");
  readonly hasHomeAction = true;
  readonly hasPrivacyPolicyAction = !!this.getLegalUrl("privacyPolicyUrl");
  readonly hasTermsOfUseAction = !this.isWebEdition || !!this.getLegalUrl("termsOfUseUrl");
  readonly hasImprintAction = !this.isWebEdition || !!this.getLegalUrl("imprintUrl");

  protected readonly isSidebarCollapsed = toSignal(inject(EditorUIService).isSidebarCollapsed$);
  protected readonly entries = [
    { action: "home", icon: "home", isOffered: this.hasHomeAction },
    { action: "privacyPolicy", icon: "privacyPolicy", isOffered: this.hasPrivacyPolicyAction },
    { action: "termsOfUse", icon: "termsOfUse", isOffered: this.hasTermsOfUseAction },
    { action: "imprint", icon: "info", isOffered: this.hasImprintAction },
  ].filter(({ isOffered }) => isOffered);

  callPrimarySheetMenuAction(action: string): void {
    switch (action) {
      case "home":
        this.router.navigateByUrl("/");
        break;
      case "privacyPolicy":
        this.openLegalPage("privacyPolicyUrl");
        break;
      case "termsOfUse":
        if (this.getLegalUrl("termsOfUseUrl")) this.openLegalPage("termsOfUseUrl");
        else this.router.navigateByUrl("/help/termsOfUse");
        break;
      case "imprint":
        if (this.isWebEdition) this.openLegalPage("imprintUrl");
        else this.router.navigateByUrl("/help/imprint");
        break;
      default:
        throw new Error(`Unkown primary sheet action: ${action}`);
    }
  }

  private getLegalUrl(name: string): string {
    return this.branding.getBrandingValue<string>(["legal", name], "");
  }

  private openLegalPage(name: string): void {
    const url = this.getLegalUrl(name);
    if (url) openExternalLink(url, this.vrxApp);
  }
}
