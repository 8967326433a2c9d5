import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { editorRoute } from "../common/routing/editorRoute";
import { Composer2RouteComponent } from "./Composer2RouteComponent";

const routes: Routes = [editorRoute("", Composer2RouteComponent)];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class Composer2Module {}
