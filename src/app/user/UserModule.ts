import { NgModule } from "@angular/core";
import { UserRoutingModule } from "./UserRoutingModule";

@NgModule({ imports: [UserRoutingModule] })
export class UserModule {}
