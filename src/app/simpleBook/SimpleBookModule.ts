import { NgModule } from "@angular/core";
import { Composer3Module } from "../composer3/Composer3Module";
import { SimpleBookRoutingModule } from "./SimpleBookRoutingModule";

/** The photo book: its start, the wizard and the editor. */
@NgModule({ imports: [Composer3Module, SimpleBookRoutingModule] })
export class SimpleBookModule {}
