/*
 * Joins the shop's routes with the start page and exports that page.
 */
import { NgModule } from "@angular/core";
import { ShopRoutingModule } from "./ShopRoutingModule";
import { StartPage } from "./start/StartPage";

@NgModule({ imports: [ShopRoutingModule, StartPage], exports: [StartPage] })
export class ShopModule {}
