import { Component } from "@angular/core";
import { InitialUpdateWrapper } from "./InitialUpdateWrapper";

@Component({
  imports: [InitialUpdateWrapper],
  template: `<initial-update class="root-component" />`,
})
export class InitialUpdateRouteComponent {}
