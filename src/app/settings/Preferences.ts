import { Component } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { vrxApp } from "../vrx/VistrelXApp";

/** Switches servers and modes without a new build. What is left empty comes from the preferences file again. */
@Component({
  selector: "preferences-page",
  imports: [FormsModule],
  template: `
    <main class="settings-page">
      <h1>{{ message("app.sideNavigation.preferences.title") }}</h1>
      <label>
        {{ message("app.settings.serverUrl.text") }}
        <input type="url" name="serverUrl" [(ngModel)]="preferences.qem.baseUrl" [ngModelOptions]="onLeave" />
      </label>
      <label>
        {{ message("app.settings.updateUrl.text") }}
        <input type="url" name="updateUrl" [(ngModel)]="preferences.kelo.baseUrl" [ngModelOptions]="onLeave" />
      </label>
      <label>
        {{ message("app.settings.operationMode.text") }}
        <select name="operationMode" [(ngModel)]="preferences.operationMode">
          <option value="online">online</option>
          <option value="offline">offline</option>
        </select>
      </label>
      <label class="settings-switch">
        <input type="checkbox" name="crashReporter" [(ngModel)]="preferences.crashReporter.enabled" />
        {{ message("app.settings.crashReporter.text") }}
      </label>
      <p>{{ message("app.settings.restart.text") }}</p>
    </main>
  `,
})
export class Preferences {
  readonly preferences = vrxApp.preferences;
  readonly message = nuvel.message;
  readonly onLeave = { updateOn: "blur" } as const;
}
