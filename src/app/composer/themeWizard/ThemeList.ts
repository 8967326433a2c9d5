import { Component, inject, input, type OnInit, signal } from "@angular/core";
import { Router } from "@angular/router";
import { CartItemService } from "../../cart/CartItemService";
import { CartItemWorkflowService } from "../../cart/cartItemWorkflow/CartItemWorkflowService";
import { compositionOf } from "../../cart/cartItemWorkflow/Hooks";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { ComposerService } from "../ComposerService";
import { openInEditor } from "../openInEditor";
import { ThemeSample } from "./ThemeSample";

type Package = qem.resources.Package;

/** The themes of a product. A tap on one goes on to the editor with it. */
@Component({
  selector: "theme-list",
  imports: [MessagePipe, ThemeSample],
  template: `
    @if (themes()?.length === 0) {
      <div class="page-notice">
        <p>{{ "app.themeWizard.noThemes" | message }}</p>
        <button type="button" class="btn" [disabled]="isLeaving()" (click)="choose()">
          {{ "app.wizard.continue.button" | message }}
        </button>
      </div>
    }
    <ul>
      @for (theme of themes(); track theme) {
        <li>
          <button type="button" [disabled]="isLeaving()" (click)="choose(theme)">
            <theme-sample [cartItem]="cartItem()" [theme]="theme" />
            <span>{{ theme.getName() }}</span>
          </button>
        </li>
      }
    </ul>
  `,
  styles: `
    ul { display: grid; grid-template-columns: repeat(auto-fill, minmax(min(300px, 100%), 1fr)); gap: var(--s6); }
    li > button {
      display: block;
      width: 100%;
      overflow: hidden;
      border-radius: var(--r-l);
      background: var(--paper);
      box-shadow: var(--shadow-1);
      text-align: start;
      transition: box-shadow 200ms;
    }
    @media (hover: hover) {
      li > button:hover { box-shadow: var(--shadow-2); }
    }
    span { display: block; padding: var(--s4) var(--s6); font-weight: 500; }
  `,
})
export class ThemeList implements OnInit {
  private readonly cartItems = inject(CartItemService);
  private readonly composer = inject(ComposerService);
  private readonly workflows = inject(CartItemWorkflowService);
  private readonly router = inject(Router);

  readonly cartItem = input.required<qem.cart.CompositionCartItem>();
  /** Null while they load. */
  protected readonly themes = signal<readonly Package[] | null>(null);
  protected readonly isLeaving = signal(false);

  async ngOnInit(): Promise<void> {
    try {
      this.themes.set(await this.loadThemes());
    } catch (error) {
      console.warn("The themes could not be loaded:", error);
      this.themes.set([]);
    }
  }

  private async loadThemes(): Promise<Package[]> {
    const packages = await compositionOf(this.cartItem())?.loadPackages();
    const { PAGELAYOUT } = qem.resources.ResourceType;
    const offered = packages?.getOptionalPackages() ?? [];
    return offered.filter((each) => each.getResources(PAGELAYOUT).length > 0);
  }

  protected async choose(theme?: Package): Promise<void> {
    const item = this.cartItem();
    this.isLeaving.set(true);
    try {
      if (theme) (await compositionOf(item)?.loadPackages())?.selectPackage(theme);
      const transitions = this.workflows.getStateTransitionsForCartItem("themeWizard", item);
      // The choice between editor and wizard begins a new design, which would have another theme.
      const next = theme && transitions.find(({ targetState }) => targetState === "composer");
      const state = await (next ?? transitions[0]).trigger(item);
      if (state === "composer") await this.openEditor(item);
      else await this.openWorkflowSelection(item);
    } finally {
      this.isLeaving.set(false);
    }
  }

  private openEditor(item: qem.cart.CompositionCartItem): Promise<void> {
    const { cartItems, composer, router } = this;
    return openInEditor({ cartItems, composer, router }, item, "themeWizard");
  }

  private openWorkflowSelection(item: qem.cart.CompositionCartItem): Promise<boolean> {
    return this.router.navigate([
      "/photobookWizard/workflowSelection",
      { productId: item.getProduct().getId(), productOptions: JSON.stringify(item.getOptions()) },
    ]);
  }
}
