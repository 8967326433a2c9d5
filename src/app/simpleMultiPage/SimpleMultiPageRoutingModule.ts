import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { designRoute } from "../project/designRoute";
import { SimpleMultiPageEditor } from "./SimpleMultiPageEditor";
import { SimpleMultiPageStart } from "./SimpleMultiPageStart";

const routes: Routes = [
  { path: "", component: SimpleMultiPageStart, ...designRoute },
  { path: "editor", component: SimpleMultiPageEditor, ...designRoute },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class SimpleMultiPageRoutingModule {}
