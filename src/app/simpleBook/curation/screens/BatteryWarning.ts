/*
 * Warns of a critical battery in a dialog above the screen. It starts the checking when it
 * appears, and the service's state then decides whether the dialog shows, until the customer
 * dismisses it.
 */
import { Component, inject, type OnInit, signal } from "@angular/core";
import { SharedModule } from "../../../shared/SharedModule";
import { BatteryService, type BatteryStatus } from "../sdk/BatteryService";
import { AutoManageSubscriptions, Subscribe } from "../view/subscriptions";

@AutoManageSubscriptions
@Component({
  selector: "curation-battery-dialog",
  imports: [SharedModule],
  template: `
    @if (!hidden()) {
      <div class="backdrop">
        <div class="dialog" role="alertdialog" aria-labelledby="battery-title">
          <h2 id="battery-title">{{ "app.curation.eventSelection.batteryWarning.title" | message }}</h2>
          <p>{{ "app.curation.eventSelection.batteryWarning.message" | message }}</p>
          <push-button [primary]="true" (click)="dismiss()">{{ "app.curation.eventSelection.batteryWarning.button" | message }}</push-button>
        </div>
      </div>
    }
  `,
  styles: `
    .backdrop { position: fixed; inset: 0; z-index: 95; display: grid; place-items: center; padding: var(--s4); background: rgb(128 128 128 / 50%); }
    .dialog { display: grid; gap: var(--s4); max-width: 400px; padding: var(--s6); border-radius: var(--r-m); background: var(--paper); }
  `,
})
export class BatteryWarning implements OnInit {
  private readonly battery = inject(BatteryService);
  /**
   * Starts hidden, so that nothing flashes up before the first status.
   */
  readonly hidden = signal(true);

  /**
   * A plain function with its own "this", because the decorator is evaluated with the class,
   * before an instance exists. As long as isCritical is undefined, the dialog stays as it is.
   */
  @Subscribe(function (this: BatteryWarning, { isCritical, state }: BatteryStatus) {
    if (isCritical !== undefined) this.hidden.set(!this.battery.isShowWarning(isCritical, state));
  })
  readonly batteryState$ = this.battery.state$;

  ngOnInit(): void {
    this.battery.startChecking();
  }

  /**
   * Hides the dialog at once, then keeps it from coming back during the session and ends the
   * checking, which has no further use.
   */
  dismiss(): void {
    this.hidden.set(true);
    this.battery.hideWarningForTheSession();
    this.battery.stopChecking();
  }
}
