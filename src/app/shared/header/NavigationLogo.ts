import { Component, computed, Input, inject, input, type OnDestroy, signal } from "@angular/core";
import { Router } from "@angular/router";
import type { Subscription } from "rxjs";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { MainLogo } from "../buttons/MainLogo";
import { SideNavigationToggle } from "../buttons/SideNavigationToggle";
import { AssetUrlPipe } from "../pipes/AssetUrlPipe";

/** The left part of screen headers: the button of the main menu, or the logo where there is no such menu. */
@downgrade()
@Component({
  selector: "navigation-logo",
  imports: [AssetUrlPipe, MainLogo, SideNavigationToggle, SvgIconComponent],
  template: `
    @if (hasSideNavigationToggle) {
      <button
        type="button"
        class="SideNavigationToggle"
        sideNavigationToggle
        [attr.aria-label]="menuLabel"
      >
        <span class="SideNavigationToggle-icon"></span>
        @if (sideNavigationToggleHasLogo() && showLogo()) {
          <main-logo [small]="smallLogo()" />
        }
      </button>
    }
    @if (showBurgerMenu()) {
      <ui-svg-icon
        class="burgerMenu"
        [style.margin]="iconMargin()"
        [imageUrl]="'images/burgermenu' | assetUrl"
      />
    }
    @if (!hasSideNavigationToggle && showLogo()) {
      @if (clickable()) {
        <button
          type="button"
          class="start-page-button"
          [attr.aria-label]="startPageLabel"
          (click)="showStartPage()"
        >
          <main-logo [small]="smallLogo()" />
        </button>
      } @else {
        <main-logo [clickable]="false" [small]="smallLogo()" />
      }
    }
  `,
})
export class NavigationLogo implements OnDestroy {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly styles = inject(CssUtilsService);
  private readonly workflow = inject(WorkflowService);
  private readonly router = inject(Router);
  private sizes?: Subscription;

  readonly clickable = input<boolean>();
  readonly showBurgerMenu = input(false);
  readonly showLogo = input(true);

  readonly hasSideNavigationToggle =
    this.vrxApp.device !== "desktop" && this.vrxApp.platform !== "lumora";
  readonly sideNavigationToggleHasLogo = signal(false);
  readonly smallLogo = signal(false);
  readonly iconMargin = computed(() => (this.showLogo() ? null : "0 2px"));
  protected readonly menuLabel = nuvel.message("app.sideNavigation.label.text");
  protected readonly startPageLabel = nuvel.message("app.navigation.startPage");

  constructor() {
    this.setResponsive(false);
  }

  @Input()
  set responsive(value: boolean) {
    this.setResponsive(value);
  }

  /** With true the logo's size follows the window, else the device. */
  setResponsive(value: boolean): void {
    this.sizes?.unsubscribe();
    const isWebEdition = this.vrxApp.platform === "lumora";
    if (value) {
      this.sizes = this.styles.isMediumLandscape$.subscribe((hasRoom) => {
        this.smallLogo.set(!hasRoom);
        this.sideNavigationToggleHasLogo.set(hasRoom && !isWebEdition);
      });
    } else {
      const isPhone = this.vrxApp.device === "phone";
      this.smallLogo.set(isPhone);
      this.sideNavigationToggleHasLogo.set(!isPhone || isWebEdition);
    }
  }

  /** The web edition's start page belongs to the page around it. */
  showStartPage(): void {
    if (this.vrxApp.platform !== "lumora" || this.workflow.startUri) this.router.navigateByUrl("/");
  }

  ngOnDestroy(): void {
    this.sizes?.unsubscribe();
  }
}
