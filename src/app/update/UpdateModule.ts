/*
 * Bundles the update feature's routes and loads its registrations on import.
 */
import { NgModule } from "@angular/core";
import "./initialUpdate/registrations";
import { UpdateRoutingModule } from "./UpdateRoutingModule";

@NgModule({ imports: [UpdateRoutingModule] })
export class UpdateModule {}
