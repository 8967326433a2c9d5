import { NgModule } from "@angular/core";
import { Composer3Module } from "../composer3/Composer3Module";
import { SimpleMultiPageRoutingModule } from "./SimpleMultiPageRoutingModule";

@NgModule({ imports: [Composer3Module, SimpleMultiPageRoutingModule] })
export class SimpleMultiPageModule {}
