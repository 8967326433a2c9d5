import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { StartPage } from "./StartPage";

@NgModule({ imports: [RouterModule.forChild([{ path: "", component: StartPage }])] })
export class ShopModule {}
