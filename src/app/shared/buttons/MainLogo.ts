import { Component, input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

/** The retailer's logo. Whoever shows it handles its clicks. */
@downgrade()
@Component({
  selector: "main-logo",
  template: `<div class="logo" [class.clickable]="clickable()" [class.logo--small]="small()"></div>`,
  host: { "[class.logo--small]": "small()", "[class.logo--center]": "center()" },
})
export class MainLogo {
  readonly clickable = input(true);
  readonly small = input(false);
  readonly center = input(false);
}
