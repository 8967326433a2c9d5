import { HashLocationStrategy, type LocationChangeListener } from "@angular/common";
import { Injectable } from "@angular/core";
import { type Entry, readEntry } from "../../services/routing/entry";

/** Keeps screen addresses behind the "#" of the page's address, and notes in each entry its place among the others. */
@Injectable()
export class AddressStrategy extends HashLocationStrategy {
  /** The entry of the open screen, with the URL by which the router knows it. `HistoryService` may have renamed it since. */
  private screen = { page: -1, url: "" };
  /** The browser tells of a step only when the entry before it can't be read any more. */
  private shown = this.readShown();

  /** A customer who comes back to a screen that has refused to be left is there already, and isn't asked again. */
  override path(includeHash?: boolean): string {
    const { page, url } = this.screen;
    return readEntry(history).ɵrouterPageId === page ? url : super.path(includeHash);
  }

  override pushState(state: Entry, title: string, path: string, query: string): void {
    const place = { previousUrl: this.path(), lastPage: state.ɵrouterPageId };
    super.pushState({ ...state, ...place }, title, path, query);
    this.screen = { page: state.ɵrouterPageId, url: path + query };
    this.shown = this.readShown();
  }

  override replaceState(state: Entry, title: string, path: string, query: string): void {
    const { previousUrl, lastPage } = readEntry(history);
    super.replaceState({ ...state, previousUrl, lastPage }, title, path, query);
    this.screen = { page: state.ɵrouterPageId, url: path + query };
    this.shown = this.readShown();
  }

  override onPopState(listener: LocationChangeListener): void {
    super.onPopState((event) => {
      history.replaceState({ ...history.state, ...this.findPlace() }, "");
      this.shown = this.readShown();
      listener(event);
    });
  }

  private findPlace(): Partial<Entry & { readonly navigationId: number }> {
    const { ɵrouterPageId, url, lastPage } = this.shown;
    // What the entry itself has noted may lie on a way that the user has left since.
    if (isNumbered(history.state)) {
      return { lastPage: Math.max(lastPage, readEntry(history).ɵrouterPageId) };
    }
    // A plain link or the user has made the entry, behind the one that was shown.
    const page = ɵrouterPageId + 1;
    const place = { ɵrouterPageId: page, previousUrl: url, lastPage: page };
    // The router adds its own once the screen shows, and takes an entry without any for a new address.
    return { navigationId: -1, ...place };
  }

  private readShown() {
    return { ...readEntry(history), url: this.path() };
  }
}

function isNumbered(state: Partial<Entry> | null): boolean {
  return state?.ɵrouterPageId !== undefined;
}
