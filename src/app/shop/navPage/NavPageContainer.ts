/*
 * Turns the route's `pageId` into the input of the page below the header and into the shop's
 * active navigation page. Each set of route parameters goes to `show`, which sets the signal for
 * the template and then informs ProductService. As the component outlives a change of page, the
 * content has to be scrolled back to the top after each finished navigation.
 */
import { Component, type ElementRef, inject, type OnInit, signal, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute, NavigationEnd, Router } from "@angular/router";
import { ProductService } from "../../catalogue/ProductService";
import { PageHeader } from "../../shared/header/PageHeader";
import { UpdateService } from "../../update/UpdateService";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { checkForUpdate } from "../start/checkForUpdate";
import { NavPage } from "./NavPage";

/** The screen of the navigation pages. It stays while the customer moves from one to the next. */
@downgrade()
@Component({
  selector: "nav-page-container",
  imports: [NavPage, PageHeader],
  template: `
    <page-header />
    <main #content class="page-content"><nav-page [pageId]="navPageId()" /></main>
  `,
})
export class NavPageContainer implements OnInit {
  static readonly START_PAGE = "startPage";

  private readonly products = inject(ProductService);
  private readonly updates = inject(UpdateService);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly contentScrollWrapper = viewChild<ElementRef<HTMLElement>>("content");
  protected readonly navPageId = signal("");

  constructor() {
    // The parameters are emitted as soon as they are subscribed to, so `navPageId` is set before
    // `ngOnInit` reads it. A route without an id counts as the start page.
    inject(ActivatedRoute)
      .paramMap.pipe(takeUntilDestroyed())
      .subscribe((parameters) =>
        this.show(parameters.get("pageId") || NavPageContainer.START_PAGE),
      );
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (event instanceof NavigationEnd)
          this.contentScrollWrapper()?.nativeElement.scrollTo(0, 0);
      });
  }

  ngOnInit(): void {
    // Runs once in the life of the component, so moving to the start page from another navigation
    // page doesn't check again.
    if (this.navPageId() === NavPageContainer.START_PAGE) checkForUpdate(this.updates, this.vrxApp);
  }

  private show(pageId: string): void {
    this.navPageId.set(pageId);
    this.products.setActiveCategory(null);
    // The page loads the same, and tells the customer when that fails.
    this.products.setActiveNavPage(pageId).catch(() => {});
  }
}
