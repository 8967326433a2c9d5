import { NgModule } from "@angular/core";
import "./dialogs";
import { UserRoutingModule } from "./UserRoutingModule";

/** The pages of the customer's account. */
@NgModule({ imports: [UserRoutingModule] })
export class UserModule {}
