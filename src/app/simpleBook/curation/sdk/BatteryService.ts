import { Injectable, inject } from "@angular/core";
import {
  BehaviorSubject,
  catchError,
  EMPTY,
  from,
  type Subscription,
  switchMap,
  timer,
} from "rxjs";
import type { BatteryState } from "@/picture/curationBridge";
import { keepText } from "../../../utils/keepText";
import { AbstractCurationSdk } from "./AbstractCurationSdk";

export interface BatteryStatus {
  readonly state: BatteryState;
  readonly level: number;
  /** Unknown until the first answer. */
  readonly isCritical?: boolean;
}

const HIDE_WARNING_KEY = "curation.hideBatteryWarning";
/** Milliseconds. */
const POLLING_INTERVAL = 60_000;

const isBatteryCritical = (level: number) => level <= 0.3;

/** Watches the battery, of which an analysis takes much. */
@Injectable()
export class BatteryService {
  private readonly sdk = inject(AbstractCurationSdk);
  private polling?: Subscription;

  readonly state$ = new BehaviorSubject<BatteryStatus>({ state: "Unknown", level: 1 });

  startChecking(): void {
    const ask = () =>
      from(this.sdk.getBatteryInfo()).pipe(
        catchError((error) => {
          console.warn("The battery's state is unknown:", error);
          return EMPTY;
        }),
      );
    this.polling ??= timer(0, POLLING_INTERVAL)
      .pipe(switchMap(ask))
      .subscribe(({ batteryState: state, batteryLevel: level }) =>
        this.state$.next({ state, level, isCritical: isBatteryCritical(level) }),
      );
  }

  stopChecking(): void {
    this.polling?.unsubscribe();
  }

  isShowWarning(isCritical: boolean, batteryState: BatteryState): boolean {
    const isHidden = sessionStorage.getItem(HIDE_WARNING_KEY) === "true";
    return !isHidden && isCritical && batteryState !== "Full" && batteryState !== "Charging";
  }

  hideWarningForTheSession(): void {
    keepText(sessionStorage, HIDE_WARNING_KEY, "true");
  }
}
