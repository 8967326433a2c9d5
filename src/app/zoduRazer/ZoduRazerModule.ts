import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { comingSoonRoutes } from "../shared/comingSoonRoutes";

@NgModule({ imports: [RouterModule.forChild(comingSoonRoutes("app.comingSoon.editor.title"))] })
export class ZoduRazerModule {}
