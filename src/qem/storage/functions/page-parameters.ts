/*
 * Lets a parameter be settled on a web page rather than in a field. The shared base draws a
 * description with an opener below it, and each subclass supplies its own opener: a button for the
 * runtime's popup or a link for a browser window. Either way the parameter is submitted once the
 * page is closed, which an open function dialog treats like OK. The popup reports its closing
 * through listeners, whereas the window is polled.
 */
import type { PopupTriggers } from "../../popupwindow/popup-window";
import { createComponent } from "../../ui/elements";
import { Parameter, PredefinedValue } from "./parameter";
import { toWebAddress } from "./sanitize";

const POPUP_SHARE = 0.9;
const [WINDOW_WIDTH, WINDOW_HEIGHT] = [600, 670];
const WATCH_INTERVAL = 250;

/** Leads the user through a page of the storage service. */
abstract class PageParameter extends Parameter {
  protected abstract createOpener(): nuvel.ui.Component;

  override isVisible(): boolean {
    return true;
  }

  override createControl(): nuvel.ui.Component {
    return createComponent("div", "parameter")
      .append(createComponent("p", "description", this.getDescription()))
      .append(this.createOpener());
  }

  protected getUrl(): string {
    // A text that toWebAddress gives no address for leads to a blank page.
    return toWebAddress(this.getFirstText()) ?? "about:blank";
  }
}

/** Opens the service's page in the runtime's popup. */
export class ButtonParameter extends PageParameter {
  static {
    nuvel.register(this, "qem.storage.ButtonParameter");
  }

  private button: nuvel.ui.Button | null = null;
  private openCount = 0;

  protected createOpener(): nuvel.ui.Component {
    // A new control starts unfulfilled, so the page has to be opened again each time the dialog
    // is.
    this.openCount = 0;
    this.button = new nuvel.ui.Button().setText(this.getTitle()).setData("url", this.getUrl());
    this.button.onTrigger().add((event) => {
      event.preventDefault();
      this.openPopup();
    });
    return this.button;
  }

  override releaseControl(): void {
    this.button = null;
  }

  override setControlEnabled(enabled: boolean): void {
    this.button?.setEnabled(enabled);
  }

  /**
   * Fulfilled once the popup was opened; what the user did in it isn't checked here.
   */
  override isFulfilled(): boolean {
    return this.openCount > 0;
  }

  private openPopup(): void {
    const popup = qem.runtime.Runtime.get().getPopupWindow();
    // In a window of 1280 by 720 the popup measures 1152 by 648.
    const size = new nuvel.Dimension(
      Math.round(window.innerWidth * POPUP_SHARE),
      Math.round(window.innerHeight * POPUP_SHARE),
    );
    // A second press while the popup is open must not submit twice.
    for (const closing of [popup.onPopupClosedByTrigger(), popup.onPopupClosedByUser()]) {
      closing.remove(this.submit, this).add(this.submit, this);
    }
    // Counted before "updated" fires, because the dialog asks isFulfilled in response and then
    // enables OK.
    this.openCount++;
    popup.open(this.getUrl(), size, "scrollbars=yes", this.getTriggers());
    this.trigger("updated");
  }

  private getTriggers(): PopupTriggers {
    const values = this.getPredefinedValues();
    // A name without a predefined value gives undefined for that trigger.
    const find = (name: string) => values.find((value) => value.getName() === name)?.getText();
    return {
      successTrigger: find(PredefinedValue.NAME_SUCCESS_TRIGGER),
      successActivity: find(PredefinedValue.NAME_ON_SUCCESS_ACTIVITY),
      failureTrigger: find(PredefinedValue.NAME_FAILURE_TRIGGER),
      failureActivity: find(PredefinedValue.NAME_ON_FAILURE_ACTIVITY),
    };
  }
}

/** Opens the service's page in a window of the browser. */
export class BrowserLinkParameter extends PageParameter {
  static {
    nuvel.register(this, "qem.storage.BrowserLinkParameter");
  }

  /** The one whose link was followed last. */
  static instance: BrowserLinkParameter | null = null;

  private opened: Window | null = null;

  protected createOpener(): nuvel.ui.Component {
    const link = createComponent("a", "", this.getTitle());
    link.element.setAttribute("href", this.getUrl());
    link.element.addEventListener("click", (event) => {
      event.preventDefault();
      this.follow();
    });
    return link;
  }

  private follow(): void {
    BrowserLinkParameter.instance = this;
    // While the window is open, another click just brings it to the front.
    if (!this.opened) {
      // Centres the window: with an inner width of 1280, left is (1280 - 600) / 2 = 340. In a page
      // narrower than 600 it is negative.
      const left = Math.trunc((window.innerWidth - WINDOW_WIDTH) / 2);
      const top = Math.trunc((window.innerHeight - WINDOW_HEIGHT) / 2);
      const features = `width=${WINDOW_WIDTH},height=${WINDOW_HEIGHT},left=${left},top=${top},scrollbars=yes`;
      this.opened = window.open(this.getUrl(), "_blank", features);
      // The browser may block the window and return null. Nothing is watched then, and the next
      // click tries again.
      if (!this.opened) return;
      // Cuts the page's way back to this window. The "noopener" feature would do so too, but
      // window.open then returns null and there would be no window to watch.
      this.opened.opener = null;
      this.watch();
    }
    this.opened?.focus();
  }

  /**
   * Checks every 250 ms whether the window is closed. The field is cleared before submitting, so a
   * later click opens a new window.
   */
  private watch(): void {
    if (this.opened?.closed) {
      this.opened = null;
      this.submit();
    } else {
      setTimeout(() => this.watch(), WATCH_INTERVAL);
    }
  }
}
