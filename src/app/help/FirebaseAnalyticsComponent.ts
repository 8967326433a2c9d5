import { Component, inject } from "@angular/core";
import { FirebaseAnalyticsService } from "../services/FirebaseAnalyticsService";
import { MessagePipe } from "../shared/pipes/MessagePipe";
import { HelpPage } from "./HelpPage";

/** Where the customer allows or refuses the counting of what is used. */
@Component({
  selector: "firebase-analytics",
  imports: [HelpPage, MessagePipe],
  template: `
    <help-page titleKey="app.help.firebaseOptInOut.title">
      <p>{{ "app.help.firebaseOptInOut.text" | message }}</p>
      <label class="option">
        <input
          #box
          type="checkbox"
          [checked]="analytics.firebaseAvailable && analytics.firebaseActive"
          [disabled]="!analytics.firebaseAvailable"
          (change)="analytics.setActiveStatus(box.checked)"
        />
        {{ "app.help.firebaseOptInOut.active.text" | message }}
      </label>
    </help-page>
  `,
})
export class FirebaseAnalyticsComponent {
  protected readonly analytics = inject(FirebaseAnalyticsService);
}
