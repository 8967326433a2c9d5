import { NgModule } from "@angular/core";
import { Composer3Module } from "../composer3/Composer3Module";
import { SimpleProductsRoutingModule } from "./SimpleProductsRoutingModule";

@NgModule({ imports: [Composer3Module, SimpleProductsRoutingModule] })
export class SimpleProductsModule {}
