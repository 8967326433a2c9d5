/*
 * A static start page: one headline, no inputs or state.
 */
import { Component } from "@angular/core";

@Component({
  selector: "start-page",
  template: `<main><h1>Vos plus belles photos, enfin sur papier</h1></main>`,
})
export class StartPage {}
