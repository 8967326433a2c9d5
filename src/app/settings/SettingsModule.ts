import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { DeveloperTools } from "./DeveloperTools";
import { Preferences } from "./Preferences";

const routes: Routes = [
  { path: "preferences", component: Preferences },
  { path: "developerTools", component: DeveloperTools },
  { path: "", pathMatch: "full", redirectTo: "preferences" },
];

/** Screens for developers, which menus show in debug builds only. */
@NgModule({ imports: [RouterModule.forChild(routes)] })
export class SettingsModule {}
