import { NavigationEnd, NavigationSkipped, NavigationStart, type Router } from "@angular/router";
import { BehaviorSubject, filter, firstValueFrom } from "rxjs";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { unsavedWork } from "../unsavedWork";
import { readEntry } from "./entry";

/** In milliseconds. */
const LONGEST_STEP = 1000;

/**
 * The way back and forward through the screens, which is the browser's own. Outside the web edition it ends at the
 * application's first screen; there it leads on to the pages around it.
 */
@service()
@inject("$window", "vrxApp", "Router")
export class HistoryService {
  readonly onUrlChange$ = new BehaviorSubject<string | undefined>(undefined);
  private readonly isWebEdition: boolean;
  /** The number of the entry whose screen is shown. The browser may be at another, whose screen is still to open. */
  private shownPage = 0;
  private firstPage = 0;
  /** From a step of the browser's until the screen to which it leads is shown, or the router is back where it was. */
  private readonly isMoving$ = new BehaviorSubject(false);

  constructor(
    private readonly window: Window,
    vrxApp: Pick<VistrelXApp, "platform">,
    private readonly router: Pick<Router, "events" | "navigateByUrl">,
  ) {
    this.isWebEdition = vrxApp.platform === "lumora";
    router.events.subscribe((event) => {
      if (event instanceof NavigationStart && event.navigationTrigger === "popstate")
        this.isMoving$.next(true);
      if (event instanceof NavigationEnd) this.arrive(event.urlAfterRedirects);
      else if (event instanceof NavigationSkipped) this.passEntry();
      else return;
      this.isMoving$.next(false);
    });
  }

  getPreviousUrl(): string | undefined {
    return this.hasEntry(-1) ? readEntry(this.window.history).previousUrl : undefined;
  }

  async go(direction: number): Promise<void> {
    if (!this.isWebEdition && !this.hasEntry(direction)) return;
    // The router takes the step for the customer's own, which would only close what is open.
    nuvel.ui.layers.leave("leave");
    const { history } = this.window;
    // A retailer's link may have opened a tab of its own, where nothing lies behind the first screen.
    const isBeginning = !this.hasEntry(-1) && history.length === readEntry(history).lastPage + 1;
    if (isBeginning && direction < 0) await this.router.navigateByUrl("/");
    // iPhones leave a page without asking about unsaved work. So the screen asks, and `StartPageService` goes back.
    else if (direction < 0 && !this.hasEntry(-1) && unsavedWork.exists())
      await this.router.navigateByUrl("/", { info: "back" });
    else history.go(direction);
  }

  back(): void {
    this.go(-1);
  }

  forward(): void {
    this.go(1);
  }

  canGoBack(): boolean {
    return this.isWebEdition || this.hasEntry(-1);
  }

  canGoForward(): boolean {
    return this.isWebEdition || this.hasEntry(1);
  }

  /**
   * Coming back to the screen that is shown, or loading the page anew, opens the other URL. While the screen is left by
   * Back, the entry below gets it for a moment, until the router writes its own there.
   */
  rename(url: string): void {
    const { history, location } = this.window;
    history.replaceState(history.state, "", location.href.replace(/#.*|$/, `#${url}`));
  }

  /** Nobody comes back from the next screen to this one. */
  clear(): void {
    this.firstPage = readEntry(this.window.history).ɵrouterPageId + 1;
  }

  /** Waits until the router is back at the screen that is shown, after another one has been refused. */
  async settle(): Promise<void> {
    const arrival = firstValueFrom(this.isMoving$.pipe(filter((isMoving) => !isMoving)));
    // Between two entries of one number, it takes no step back.
    await nuvel.waitAtMost(arrival, LONGEST_STEP);
  }

  private hasEntry(direction: number): boolean {
    const { ɵrouterPageId, lastPage } = readEntry(this.window.history);
    const page = ɵrouterPageId + direction;
    return page >= this.firstPage && page <= lastPage;
  }

  private arrive(url: string): void {
    if (url === this.onUrlChange$.value) this.passEntry();
    this.shownPage = readEntry(this.window.history).ɵrouterPageId;
    this.onUrlChange$.next(url);
  }

  /**
   * Goes on from an entry that leads to the screen that is shown, as the login does for those logged in: a press
   * on Back that changes nothing would seem lost.
   */
  private passEntry(): void {
    const { history } = this.window;
    const distance = readEntry(history).ɵrouterPageId - this.shownPage;
    if (distance !== 0) history.go(Math.sign(distance));
  }
}
