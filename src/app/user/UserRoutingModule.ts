import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { AccountOverview } from "./account/AccountOverview";
import { Login } from "./login/Login";
import { Registration } from "./registration/Registration";
import { UserCanActivateGuard } from "./UserCanActivateGuard";

const routes: Routes = [
  { path: "myAccount", component: AccountOverview },
  { path: "registration", component: Registration },
  { path: "login", component: Login, canActivate: [UserCanActivateGuard] },
  { path: "", pathMatch: "full", redirectTo: "/" },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class UserRoutingModule {}
