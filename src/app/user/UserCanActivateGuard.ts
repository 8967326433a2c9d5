import { Injectable } from "@angular/core";
import { type CanActivate, Router, type UrlTree } from "@angular/router";
import { UserService } from "./UserService";

/** Whoever is logged in has nothing to do on the login page. */
@Injectable({ providedIn: "root" })
export class UserCanActivateGuard implements CanActivate {
  constructor(
    private readonly users: UserService,
    private readonly router: Router,
  ) {}

  /** The present screen stays. An entry of the browser's history that only refused would stop the Back button. */
  canActivate(): true | UrlTree {
    return !this.users.getSessionStatus() || this.router.parseUrl(this.router.url);
  }
}
