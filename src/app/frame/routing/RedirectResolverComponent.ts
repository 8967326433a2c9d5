import { Component, inject } from "@angular/core";
import { Router } from "@angular/router";

/** Leads unknown URLs on: to the shop's products, which had URLs of their own, or to the start. */
@Component({ selector: "redirect-resolver", template: "" })
export class RedirectResolverComponent {
  /** It acts when it is created, and the URL that it leads on to may be unknown too. */
  static readonly rebuildOnNavigation = true;

  constructor() {
    const router = inject(Router);
    const target = router.url.startsWith("/products") ? `/shop${router.url}` : "/";
    // Replaced, or the way back would lead here, and from here on again.
    router.navigateByUrl(target, { replaceUrl: true });
  }
}
