import { Component, Input, inject, input, type OnDestroy, output, signal } from "@angular/core";
import type { Subscription } from "rxjs";
import type { Composition } from "@/composer/composition/Composition";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { onHostTap } from "@/vrx-ui/pointer/TapDirective";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { Composer3Service } from "../core/Composer3Service";
import { EditorUIService } from "../ui/EditorUIService";

/** Raises the page count to the next one that the product offers, and hides at the largest. */
@Component({
  selector: "add-more-pages-button",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `
    <ui-svg-icon [imageUrl]="'images/tenzo/addPages' | assetUrl" [size]="32" />
    {{ "app.tenzo.addPages.button" | message }}
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--s2);
      padding: var(--s3);
      border: 1.5px dashed var(--ink-soft);
      border-radius: var(--r-s);
      color: var(--ink-soft);
      font-size: var(--t14);
      font-weight: 500;
      text-align: center;
      cursor: pointer;
      transition: background 150ms;
    }
    :host(.hasHover:hover) { background: rgb(255 255 255 / 40%); }
  `,
  host: {
    role: "button",
    tabindex: "0",
    "[class.hasHover]": "hasHover",
    "[style.display]": "maxPagesCountReached() ? 'none' : null",
  },
})
export class AddMorePagesButton implements OnDestroy {
  private readonly composer3Service = inject(Composer3Service);
  private readonly ui = inject(EditorUIService);
  private readonly isTouchDevice$ = inject(CssUtilsService).isTouchDevice$;
  private item: CompositionCartItem | null = null;
  private designs?: Subscription;
  private isAdding = false;

  /** The product option that holds the page count. */
  readonly optionName = input("pagecount");
  /** How many pages a tap has added. */
  readonly onPagesAdded = output<number>();

  readonly maxPagesCountReached = signal(false);

  constructor() {
    onHostTap(() => this.addMorePages());
  }

  @Input()
  set cartItem(cartItem: CompositionCartItem | null) {
    this.designs?.unsubscribe();
    this.item = cartItem;
    // Another page count is an option first, and a design only after its conversion.
    this.designs = cartItem
      ?.observeComposition()
      .subscribe((composition) => this.update(cartItem, composition));
  }

  get hasHover(): boolean {
    return !this.ui.isCurrentlyDragging && !this.isTouchDevice$.value;
  }

  ngOnDestroy(): void {
    this.cartItem = null;
  }

  private update(item: CompositionCartItem, composition: Composition): void {
    const counts = this.composer3Service.getSortedValidItemCounts(item, this.optionName());
    this.maxPagesCountReached.set(countInnerPages(composition) >= (counts.at(-1) ?? 0));
  }

  async addMorePages(): Promise<void> {
    const { item, composer3Service } = this;
    if (!item || this.isAdding || this.maxPagesCountReached()) return;
    this.isAdding = true;
    try {
      const option = this.optionName();
      const count = countInnerPages((await item.getProject()).getComposition());
      // A smaller count would drop pages with their content.
      const step = composer3Service.findFittingStepForOption(item, option, count + 1);
      if (step === undefined || step <= count) return;
      await composer3Service.setItemCountToNeeded(item, step, option);
      if (this.item) this.onPagesAdded.emit(step - count);
    } catch (error) {
      console.error("No pages could be added:", error);
    } finally {
      this.isAdding = false;
    }
  }
}

function countInnerPages(composition: Composition): number {
  return composition.getPages().filter((page) => !page.isCover()).length;
}
