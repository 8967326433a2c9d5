import { Component, inject } from "@angular/core";
import { ProductService } from "../catalogue/ProductService";
import { PageHeader } from "../shared/header/PageHeader";
import { vrxApp } from "../vrx/VistrelXApp";

/** What this build is made of and runs on. */
@Component({
  selector: "developer-tools",
  imports: [PageHeader],
  template: `
    <page-header />
    <main class="page-content settings-page">
      <h1>{{ title }}</h1>
      <pre>{{ details }}</pre>
    </main>
  `,
})
export class DeveloperTools {
  readonly title = nuvel.message("app.sideNavigation.developerTools.title");
  readonly details: string;

  constructor() {
    inject(ProductService).setActiveCategory(null);
    const lines: string[] = [];
    vrxApp.printDetails((line) => lines.push(line));
    this.details = lines.join("\n");
  }
}
