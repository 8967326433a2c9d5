/*
 * Routes initialUpdate to its screen and the bare path to the root.
 */
import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { InitialUpdateRouteComponent } from "./initialUpdate/InitialUpdateRouteComponent";

/**
 * Without the full match, the empty path would match every remaining URL.
 */
const routes: Routes = [
  { path: "initialUpdate", component: InitialUpdateRouteComponent },
  { path: "", pathMatch: "full", redirectTo: "/" },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class UpdateRoutingModule {}
