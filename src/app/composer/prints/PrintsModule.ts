import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { editorRoute } from "../../services/routing/editorRoute";
import { PrintsClientRouteComponent } from "./page/PrintsClientRouteComponent";
import "./registrations";

const routes: Routes = [
  { ...editorRoute("", PrintsClientRouteComponent), data: { title: "app.prints.title" } },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PrintsModule {}
