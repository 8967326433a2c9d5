import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { editorRoute } from "../../common/routing/editorRoute";
import { PrintsClientRouteComponent } from "./PrintsClientRouteComponent";

const routes: Routes = [editorRoute("", PrintsClientRouteComponent)];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PrintsModule {}
