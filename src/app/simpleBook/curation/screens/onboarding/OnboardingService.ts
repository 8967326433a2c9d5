import { Injectable } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import { keepText } from "../../../../utils/keepText";

const KEY = "curation.hideOnboarding";
const isSet = (storage: Storage) => storage.getItem(KEY) === "true";

/** Offers the onboarding once a session, until the user wants it no more. */
@Injectable({ providedIn: "root" })
export class OnboardingService {
  readonly showOnboarding$ = new BehaviorSubject(!isSet(localStorage) && !isSet(sessionStorage));

  constructor() {
    keepText(sessionStorage, KEY, "true");
  }

  toggleOnboardingStatus(): void {
    if (isSet(localStorage)) localStorage.removeItem(KEY);
    else keepText(localStorage, KEY, "true");
  }

  hideOnboaring(): void {
    this.showOnboarding$.next(false);
  }
}
