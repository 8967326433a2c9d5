import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { AccountOverview } from "./AccountOverview";
import { Login } from "./Login";
import { Registration } from "./Registration";
import { UserCanActivateGuard } from "./UserCanActivateGuard";

const routes: Routes = [
  {
    path: "user/myAccount",
    component: AccountOverview,
    data: { title: "app.sideNavigation.userData.text" },
  },
  {
    path: "user/registration",
    component: Registration,
    data: { title: "app.sideNavigation.register.text" },
  },
  {
    path: "user/login",
    component: Login,
    data: { title: "app.sideNavigation.login.text" },
    canActivate: [UserCanActivateGuard],
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class UserRoutingModule {}
