import { Component, DestroyRef, inject, signal } from "@angular/core";
import { ActivatedRoute, Router } from "@angular/router";
import { ProductService } from "../../catalogue/ProductService";
import { HistoryService } from "../../services/routing/HistoryService";
import { MainNavigation } from "../../shared/header/MainNavigation";
import { NavigationLogo } from "../../shared/header/NavigationLogo";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { loadRouteItem } from "../loadRouteItem";
import { ThemeList } from "./ThemeList";
import "../photobookWizard/page/frame.css";

/** The first screen of a product whose design starts with the choice of a theme. */
@Component({
  selector: "theme-wizard",
  imports: [MainNavigation, MessagePipe, NavigationLogo, ThemeList],
  host: { class: "wizard-frame" },
  template: `
    <main-navigation>
      <navigation-logo class="main-navigation-left" [clickable]="!isPhone" />
      @if (isPhone) {
        <p class="main-navigation-main">{{ "app.workflowSelection.title" | message }}</p>
      }
    </main-navigation>
    <main class="page-content">
      <h1>{{ "app.themeWizard.title" | message: category?.getTitle() ?? "" }}</h1>
      @if (cartItem(); as item) {
        <theme-list [cartItem]="item" />
      }
    </main>
    <footer class="wizard-bar">
      <button type="button" class="btn quiet" (click)="back()">{{ "app.wizard.back.button" | message }}</button>
    </footer>
  `,
  styles: `
    h1 { margin-bottom: var(--s6); white-space: pre-line; }
    h1::first-line { color: var(--ink); font-size: var(--t24); font-weight: 500; }
    .page-content > h1 { color: var(--ink-soft); font-size: var(--t16); font-weight: 400; line-height: 1.5; }
    .main-navigation-main { font-size: var(--t18); font-weight: 500; }
  `,
})
export class ThemeWizard {
  /** The page belongs to one product, so another URL builds it anew. */
  static readonly rebuildOnNavigation = true;

  private readonly history = inject(HistoryService);
  protected readonly isPhone = inject(VistrelXApp).device === "phone";
  readonly category = inject(ProductService).activeCategory;
  readonly cartItem = signal<qem.cart.CompositionCartItem | undefined>(undefined);

  constructor() {
    const [router, page] = [inject(Router), inject(DestroyRef)];
    loadRouteItem(inject(ActivatedRoute).snapshot).then((item) => {
      if (item) this.cartItem.set(item);
      else if (!page.destroyed) router.navigateByUrl("/", { replaceUrl: true });
    });
  }

  back(): void {
    this.history.back();
  }
}
