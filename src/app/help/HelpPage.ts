import { Component, inject, input } from "@angular/core";
import { ProductService } from "../catalogue/ProductService";
import { PageHeader } from "../shared/header/PageHeader";
import { MessagePipe } from "../shared/pipes/MessagePipe";

/** The frame of a page of text. */
@Component({
  selector: "help-page",
  imports: [MessagePipe, PageHeader],
  template: `
    <page-header />
    <main class="page-content" tabindex="0">
      <article>
        <header>
          <h1>{{ titleKey() | message }}</h1>
          @if (printable()) {
            <button type="button" class="btn quiet" (click)="print()">{{ "app.help.print.text" | message }}</button>
          }
        </header>
        <ng-content />
      </article>
    </main>
  `,
  styles: `
    :host { --page-width: 760px; flex: auto; display: flex; flex-direction: column; min-height: 0; }
    article { padding: var(--dialog-space); border-radius: var(--r-m); background: var(--paper); box-shadow: var(--shadow-1); }
    header { display: flex; align-items: center; justify-content: space-between; gap: var(--s4); margin-bottom: var(--s4); }
    @media (max-width: 767px) {
      h1 { font-size: var(--t20); }
    }
    @media print {
      page-header, button { display: none; }
      .page-content { overflow: visible; padding: 0; }
      article { box-shadow: none; }
    }
  `,
})
export class HelpPage {
  readonly titleKey = input.required<string>();
  readonly printable = input(false);

  constructor() {
    const products = inject(ProductService);
    products.setActiveCategory(null);
    products.setActiveNavPage(null);
  }

  print(): void {
    window.print();
  }
}
