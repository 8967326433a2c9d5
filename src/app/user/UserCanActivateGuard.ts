import { Injectable } from "@angular/core";
import type { CanActivate } from "@angular/router";
import { UserService } from "./UserService";

/** Who is logged in has nothing to do on the login page. */
@Injectable({ providedIn: "root" })
export class UserCanActivateGuard implements CanActivate {
  constructor(private readonly users: UserService) {}

  canActivate(): boolean {
    return !this.users.getSessionStatus();
  }
}
