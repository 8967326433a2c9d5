import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { CanDeactivateGuard } from "../services/routing/CanDeactivateGuard";
import { AddressRouteComponent } from "./address/AddressRouteComponent";
import { CheckoutGuard } from "./CheckoutGuard";
import { CartRouteComponent } from "./cart/CartRouteComponent";
import { CheckoutRedirect } from "./external/CheckoutRedirect";
import { OrderFinishRouteComponent } from "./finish/OrderFinishRouteComponent";
import { PaymentRouteComponent } from "./method/PaymentRouteComponent";
import { ShippingRouteComponent } from "./method/ShippingRouteComponent";
import { OrderSummaryRouteComponent } from "./summary/OrderSummaryRouteComponent";
import { Upload } from "./upload/Upload";

const canActivate = [CheckoutGuard];

export const checkoutRoutes: Routes = [
  { path: "cart", component: CartRouteComponent },
  { path: "payment", component: PaymentRouteComponent, canActivate },
  { path: "shipping", component: ShippingRouteComponent, canActivate },
  { path: "address", component: AddressRouteComponent, canActivate },
  { path: "summary", component: OrderSummaryRouteComponent, canActivate },
  { path: "upload", component: Upload, canActivate, canDeactivate: [CanDeactivateGuard] },
  { path: "finish", component: OrderFinishRouteComponent, canActivate },
  { path: "redirect", component: CheckoutRedirect, canActivate },
  { path: "", pathMatch: "full", redirectTo: "cart" },
];

@NgModule({ imports: [RouterModule.forChild(checkoutRoutes)] })
export class CheckoutRoutingModule {}
