import { NgModule } from "@angular/core";
import { UpdateRoutingModule } from "./UpdateRoutingModule";

@NgModule({ imports: [UpdateRoutingModule] })
export class UpdateModule {}
