import { inject } from "@angular/core";
import { type ActivatedRouteSnapshot, RedirectCommand, Router } from "@angular/router";
import { loadRouteItem } from "../../loadRouteItem";

/** The wizard is not entered without a book. */
export async function resolveBook(route: ActivatedRouteSnapshot) {
  const startPage = inject(Router).parseUrl("/");
  return (await loadRouteItem(route)) ?? new RedirectCommand(startPage);
}
