import { Component, inject } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { ProductService } from "../catalogue/ProductService";
import { PageHeader } from "../shared/header/PageHeader";
import { vrxApp } from "../vrx/VistrelXApp";

/** Switches servers and modes without a new build. What is left empty comes from the preferences file again. */
@Component({
  selector: "preferences-page",
  imports: [FormsModule, PageHeader],
  template: `
    <page-header />
    <main class="page-content settings-page">
      <h1>{{ message("app.sideNavigation.preferences.title") }}</h1>
      <label class="field">
        <span>{{ message("app.settings.serverUrl.text") }}</span>
        <input type="url" name="serverUrl" [(ngModel)]="preferences.qem.baseUrl" [ngModelOptions]="onLeave" />
      </label>
      <label class="field">
        <span>{{ message("app.settings.updateUrl.text") }}</span>
        <input type="url" name="updateUrl" [(ngModel)]="preferences.kelo.baseUrl" [ngModelOptions]="onLeave" />
      </label>
      <label class="field">
        <span>{{ message("app.settings.operationMode.text") }}</span>
        <select name="operationMode" [(ngModel)]="preferences.operationMode">
          <option value="online">{{ message("app.settings.operationMode.online") }}</option>
          <option value="offline">{{ message("app.settings.operationMode.offline") }}</option>
        </select>
      </label>
      <label class="option">
        <input type="checkbox" name="crashReporter" [(ngModel)]="preferences.crashReporter.enabled" />
        {{ message("app.settings.crashReporter.text") }}
      </label>
      <p class="secondary">{{ message("app.settings.restart.text") }}</p>
    </main>
  `,
})
export class Preferences {
  readonly preferences = vrxApp.preferences;
  readonly message = nuvel.message;
  readonly onLeave = { updateOn: "blur" } as const;

  constructor() {
    inject(ProductService).setActiveCategory(null);
  }
}
