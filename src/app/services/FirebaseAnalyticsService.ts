import { Inject, Injectable } from "@angular/core";
import { Subject } from "rxjs";
import { downgradeInjectable } from "../utils/bridge/marks";
import { keepText } from "../utils/keepText";
import type { Runtime } from "./platform/RuntimeService";

const storageKey = "vrx.firebaseAnalytics.active";

/** Switches the counting of what is used, where the container counts; it counts until the user objects. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class FirebaseAnalyticsService {
  firebaseAvailable = false;
  firebaseActive = true;
  /** Emits once, when it is known whether the container counts. */
  readonly onFirebaseInit$ = new Subject<boolean>();

  constructor(@Inject(qem.runtime.Runtime) private readonly runtime: Runtime) {
    this.initialize();
  }

  setActiveStatus(active: boolean): void {
    if (!this.firebaseAvailable) return;
    this.runtime.setAnalyticsCollectionEnabled(active);
    keepText(localStorage, storageKey, String(active));
    this.firebaseActive = active;
  }

  private async initialize(): Promise<void> {
    this.firebaseAvailable = await this.runtime.isFirebaseAvailable();
    this.onFirebaseInit$.next(this.firebaseAvailable);
    if (!this.firebaseAvailable) return;
    console.info("FirebaseAnalyticsService initialized");
    this.firebaseActive = localStorage.getItem(storageKey) !== "false";
    this.runtime.setAnalyticsCollectionEnabled(this.firebaseActive);
  }
}
