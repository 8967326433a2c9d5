import { NgModule } from "@angular/core";
import { SimpleMultiPageRoutingModule } from "./SimpleMultiPageRoutingModule";

@NgModule({ imports: [SimpleMultiPageRoutingModule] })
export class SimpleMultiPageModule {}
