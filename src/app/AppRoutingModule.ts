import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";

const routes: Routes = [
  { path: "shop", loadChildren: () => import("./shop/ShopModule").then((m) => m.ShopModule) },
  { path: "", pathMatch: "full", redirectTo: "shop" },
];

@NgModule({
  imports: [RouterModule.forRoot(routes, { initialNavigation: "disabled" })],
  exports: [RouterModule],
})
export class AppRoutingModule {}
