import { HashLocationStrategy, type LocationChangeListener } from "@angular/common";
import { Injectable } from "@angular/core";

interface EntryState {
  /** The router's number of an entry, by which it finds back when a screen refuses to be left. */
  readonly ɵrouterPageId?: number;
}

/**
 * Keeps screen addresses behind the "#" of the page's address. Entries of the browser's history that a plain
 * link or the user has made come without the router's number, and get the next one here.
 */
@Injectable()
export class AddressStrategy extends HashLocationStrategy {
  private position = numberOf(history.state) ?? 0;

  override pushState(state: unknown, title: string, path: string, query: string): void {
    super.pushState(state, title, path, query);
    this.position = numberOf(state) ?? this.position;
  }

  override replaceState(state: unknown, title: string, path: string, query: string): void {
    super.replaceState(state, title, path, query);
    this.position = numberOf(state) ?? this.position;
  }

  override onPopState(listener: LocationChangeListener): void {
    super.onPopState((event) => {
      const { state } = history;
      const position = numberOf(state) ?? this.position + 1;
      if (numberOf(state) === undefined) {
        history.replaceState({ ...state, ɵrouterPageId: position } satisfies EntryState, "");
      }
      this.position = position;
      listener(event);
    });
  }
}

function numberOf(state: unknown): number | undefined {
  return (state as EntryState | null)?.ɵrouterPageId;
}
