import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { designRoute } from "../project/designRoute";
import { SimpleProductsEditor } from "./SimpleProductsEditor";

export const simpleProductsRoutes: Routes = [
  { path: "", component: SimpleProductsEditor, ...designRoute },
];

@NgModule({ imports: [RouterModule.forChild(simpleProductsRoutes)], exports: [RouterModule] })
export class SimpleProductsRoutingModule {}
