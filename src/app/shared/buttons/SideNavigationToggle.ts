import { Directive, inject, type OnDestroy, signal } from "@angular/core";
import { SideNavigationService } from "../../services/SideNavigationService";

/** Makes its element the button that opens and closes the main menu. */
@Directive({
  selector: "[sideNavigationToggle]",
  host: {
    "[class.toggled]": "toggled()",
    "[attr.aria-expanded]": "toggled()",
    "(click)": "navigation.toggleSideNavigation()",
  },
})
export class SideNavigationToggle implements OnDestroy {
  protected readonly navigation = inject(SideNavigationService);
  readonly toggled = signal(false);

  constructor() {
    this.navigation.onSideNavigationToggled.add(this.toggled.set);
  }

  ngOnDestroy(): void {
    this.navigation.onSideNavigationToggled.remove(this.toggled.set);
  }
}
