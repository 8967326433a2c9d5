import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { ProjectList } from "./list/ProjectList";

const routes: Routes = [
  { path: "list", component: ProjectList },
  { path: "", pathMatch: "full", redirectTo: "list" },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ProjectModule {}
