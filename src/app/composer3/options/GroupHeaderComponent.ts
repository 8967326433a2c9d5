import { Component } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

/** The heading of a group of entries in a side panel. */
@downgrade()
@Component({
  selector: "group-header",
  template: "<ng-content />",
  styles: `
    :host {
      flex: none;
      display: flex;
      align-items: flex-end;
      justify-content: space-between;
      min-height: 30px;
      max-height: 50px;
      padding: var(--s4) var(--s4) var(--s1);
      border-bottom: 1px solid var(--line);
      color: var(--ink-soft);
      font-size: var(--t12);
      font-weight: 700;
      letter-spacing: 0.04em;
      text-transform: uppercase;
    }
  `,
})
export class GroupHeaderComponent {}
