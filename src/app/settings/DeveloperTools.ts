import { Component } from "@angular/core";
import { vrxApp } from "../vrx/VistrelXApp";

/** What this build is made of and runs on. */
@Component({
  selector: "developer-tools",
  template: `
    <main class="settings-page">
      <h1>{{ title }}</h1>
      <pre>{{ details }}</pre>
    </main>
  `,
})
export class DeveloperTools {
  readonly title = nuvel.message("app.sideNavigation.developerTools.title");
  readonly details: string;

  constructor() {
    const lines: string[] = [];
    vrxApp.printDetails((line) => lines.push(line));
    this.details = lines.join("\n");
  }
}
