import { Component } from "@angular/core";
import { RouterLink } from "@angular/router";
import { MessagePipe } from "../shared/pipes/MessagePipe";
import { HelpPage } from "./HelpPage";

/** Stands for a page outside the application, and shows only when the branding gives no URL for it. */
@Component({
  selector: "empty",
  imports: [HelpPage, MessagePipe, RouterLink],
  template: `
    <help-page titleKey="app.sideNavigation.help.text">
      <div class="page-notice">
        <p>{{ "app.help.empty.text" | message }}</p>
        <a class="btn" routerLink="/">{{ "app.shop.home.text" | message }}</a>
      </div>
    </help-page>
  `,
})
export class EmptyHelpComponent {}
