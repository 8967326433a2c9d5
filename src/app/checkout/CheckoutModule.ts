import { NgModule } from "@angular/core";
import { CheckoutRoutingModule } from "./CheckoutRoutingModule";
import "./registrations";

/** The pages from the cart to the placed order. */
@NgModule({ imports: [CheckoutRoutingModule] })
export class CheckoutModule {}
