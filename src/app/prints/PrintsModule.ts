import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { PrintsClientRouteComponent } from "./PrintsClientRouteComponent";

const routes = [
  {
    path: "**",
    component: PrintsClientRouteComponent,
    data: { title: "app.comingSoon.editor.title" },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PrintsModule {}
