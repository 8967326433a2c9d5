import { NgModule } from "@angular/core";

/** Its screens belong to the main script; their addresses are in the routing module. */
@NgModule({})
export class CheckoutModule {}
