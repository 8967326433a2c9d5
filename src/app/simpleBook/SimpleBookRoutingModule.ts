import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { CanDeactivateGuard } from "../common/routing/CanDeactivateGuard";
import { CartItemIdValidationGuard } from "../common/routing/CartItemIdValidationGuard";
import { TrackingGuard } from "../common/routing/TrackingGuard";
import { SimpleBookEditor } from "./editor/SimpleBookEditor";
import { SimpleBookStart } from "./SimpleBookStart";
import { SimpleBookWizard } from "./wizard/SimpleBookWizard";

const guards = {
  canActivate: [TrackingGuard, CartItemIdValidationGuard],
  canDeactivate: [CanDeactivateGuard],
};

const routes: Routes = [
  { path: "", component: SimpleBookStart, ...guards },
  { path: "wizard", component: SimpleBookWizard, ...guards },
  { path: "editor", component: SimpleBookEditor, ...guards },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class SimpleBookRoutingModule {}
