import { Component } from "@angular/core";

/** A row of joined buttons. Whoever shows it gives the chosen one the class "active". */
@Component({
  selector: "segment-buttons",
  template: "<ng-content />",
  styles: ":host { display: flex; }",
  host: { role: "group" },
})
export class SegmentButtons {}
