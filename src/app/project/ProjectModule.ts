import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { ProjectList } from "./list/ProjectList";

@NgModule({ imports: [RouterModule.forChild([{ path: "list", component: ProjectList }])] })
export class ProjectModule {}
