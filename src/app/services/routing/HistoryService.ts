import {
  type Event,
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationSkipped,
  NavigationStart,
  type Router,
} from "@angular/router";
import { BehaviorSubject } from "rxjs";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/**
 * The application's own way back and forward through its screens. The web edition leaves both to the
 * browser, whose history also holds the pages around it.
 */
@service()
@inject("$window", "vrxApp", "Router")
export class HistoryService {
  private history: string[] = [];
  /** The entry that is shown, or that a step back or forward is on its way to; -1 without any. */
  private currentState = -1;
  private shownState = -1;
  /** The navigation under way takes the place of the entry that is shown. */
  private replacesEntry = false;
  private readonly isWebEdition: boolean;
  readonly onUrlChange$ = new BehaviorSubject<string | undefined>(undefined);

  constructor(
    private readonly window: Window,
    vrxApp: Pick<VistrelXApp, "platform">,
    private readonly router: Pick<Router, "url" | "events" | "navigateByUrl" | "currentNavigation">,
  ) {
    this.isWebEdition = vrxApp.platform === "lumora";
    let previous: Event | undefined;
    router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.record(event.urlAfterRedirects);
      // The entry leads to the screen that is shown, as the login does for who is logged in.
      else if (event instanceof NavigationSkipped) this.shownState = this.currentState;
      // What a redirect replaces is the unfinished navigation before it, which has no entry here.
      else if (event instanceof NavigationStart && !handsOver(previous)) {
        this.replacesEntry = this.isReplacing();
      }
      previous = event;
    });
  }

  getPreviousUrl(): string | undefined {
    return this.history[this.currentState - 1];
  }

  async go(direction: number): Promise<void> {
    if (direction === -1 && !this.canGoBack()) return;
    if (direction === 1 && !this.canGoForward()) return;
    if (this.isWebEdition) {
      this.window.history.go(direction);
      return;
    }
    const target = this.currentState + direction;
    const url = this.history[target];
    if (url === undefined) return;

    // Moved first, so that the end of the navigation finds its URL as the current one.
    this.currentState = target;
    if (url === this.router.url) {
      this.shownState = target;
      return;
    }
    const completed = await this.router.navigateByUrl(url).catch(() => false);
    if (completed || this.currentState !== target) return;
    if (this.shownState === target) await this.go(direction);
    else this.currentState = this.shownState;
  }

  back(): void {
    this.go(-1);
  }

  forward(): void {
    this.go(1);
  }

  canGoBack(): boolean {
    return this.isWebEdition || this.currentState > 0;
  }

  canGoForward(): boolean {
    return this.isWebEdition || this.currentState < this.history.length - 1;
  }

  /** A step back to the screen that is shown will open the other URL. */
  rename(url: string): void {
    const { history, location } = this.window;
    history.replaceState(history.state, "", location.href.replace(/#.*|$/, `#${url}`));
    this.history[this.shownState] = url;
  }

  clear(): void {
    this.history = [];
    this.currentState = -1;
    this.shownState = -1;
  }

  private record(url: string): void {
    if (this.history[this.currentState] !== url) {
      const kept = this.currentState + (this.replacesEntry ? 0 : 1);
      this.history = this.history.slice(0, Math.max(kept, 0));
      // Twice in a row, a URL would make a step back that shows nothing new.
      if (this.history.at(-1) !== url) this.history.push(url);
      this.currentState = this.history.length - 1;
    }
    this.shownState = this.currentState;
    this.onUrlChange$.next(url);
  }

  /** The browser's own moves say so too, but lead to entries of their own. */
  private isReplacing(): boolean {
    const navigation = this.router.currentNavigation();
    return navigation?.trigger === "imperative" && navigation.extras.replaceUrl === true;
  }
}

/** Whether a navigation has given way to another one. */
function handsOver(event: Event | undefined): boolean {
  const { Redirect, SupersededByNewNavigation } = NavigationCancellationCode;
  return (
    event instanceof NavigationCancel &&
    (event.code === Redirect || event.code === SupersededByNewNavigation)
  );
}
