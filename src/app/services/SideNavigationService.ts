import { service } from "../utils/bridge/marks";
import { ScopedListenerList } from "../utils/bridge/ScopedListenerList";

/** Whether the main menu of phones and tablets is open. Anyone may open and close it. */
@service()
export class SideNavigationService {
  /** Told true when the menu opens and false when it closes. */
  readonly onSideNavigationToggled = new ScopedListenerList<boolean>(
    this,
    "onSideNavigationToggled",
  );
  private visible = false;

  constructor() {
    this.onSideNavigationToggled.add((visible) => {
      this.visible = visible;
    });
  }

  get isOpen(): boolean {
    return this.visible;
  }

  toggleSideNavigation(): void {
    this.onSideNavigationToggled.trigger(!this.visible);
  }
}
