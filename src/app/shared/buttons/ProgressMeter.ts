import { Component, computed, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

@downgrade()
@Component({
  selector: "progress-meter",
  template: `
    <div
      class="progress"
      role="progressbar"
      [attr.aria-label]="label()"
      [attr.aria-valuenow]="indeterminate() ? null : percentage() ?? 0"
    >
      <div class="meter" [class.indeterminate]="indeterminate()" [style.width]="meterWidth()"></div>
    </div>
  `,
})
export class ProgressMeter {
  /** Tells screen readers what is going on. */
  readonly label = input(nuvel.message("app.loading.defaultMessage"));
  /** 100 is a full bar. */
  readonly percentage = input<number | null>(null);
  /** Something is going on, nobody knows for how long. */
  readonly indeterminate = input(false);
  readonly meterWidth = computed(() =>
    this.indeterminate() ? "100%" : `${Math.round(Math.min(this.percentage() ?? 0, 100))}%`,
  );
}
