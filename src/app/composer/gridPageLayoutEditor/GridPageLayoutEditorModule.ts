import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { CanDeactivateGuard } from "../../services/routing/CanDeactivateGuard";
import { GridPageLayoutEditorRouteComponent } from "./GridPageLayoutEditorRouteComponent";
import "./registrations";

const routes: Routes = [
  { path: "", component: GridPageLayoutEditorRouteComponent, canDeactivate: [CanDeactivateGuard] },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class GridPageLayoutEditorModule {}
