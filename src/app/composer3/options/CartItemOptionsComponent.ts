import {
  ChangeDetectorRef,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { firstValueFrom } from "rxjs";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { CartItemService } from "../../cart/CartItemService";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { SelectionPanel } from "../../shared/selection/SelectionPanel";
import type { SelectionPanelEntry } from "../../shared/selection/SelectionPanelEntry";
import { PanelService } from "../core/PanelService";
import { injectIsDesktop, observe } from "../leftMenu/editorState";
import { PanelButton } from "../navigationActions/PanelButton";
import { Panel } from "../panels/Panel";
import { EditorUIService } from "../ui/EditorUIService";
import { CartItemOptionData } from "./CartItemOptionData";
import { GroupHeaderComponent } from "./GroupHeaderComponent";

export interface ProductOptionChange {
  readonly option: qem.portfolio.ProductOption;
  readonly value: qem.portfolio.ProductOptionValue;
}

/** The product's options inside the editor: a button for each, which opens the list of its values. */
@Component({
  selector: "cart-item-options",
  imports: [AssetUrlPipe, GroupHeaderComponent, MessagePipe, PanelButton, SelectionPanel],
  template: `
    @if (showTitle() && availableOptions().length > 0 && !isSidebarCollapsed()) {
      <group-header>{{ "app.tenzo.productSettingsGroup" | message }}</group-header>
    }
    @for (option of availableOptions(); track option.id) {
      <panel-button
        [imageUrl]="option.imageUrl ?? ('images/button/settings_small.svg' | assetUrl)"
        [nonSvgImage]="!!option.imageUrl"
        [size]="30"
        [tooltip]="'app.common.cartItemOptionSelector.option.tooltip' | message: option.optionTitle"
        (onSelect)="showValues(option)"
      >
        <span class="line">{{ option.optionTitle }}</span>
        <span class="line value" [title]="option.currentValueItem?.title ?? ''">{{ option.currentValueItem?.title }}</span>
      </panel-button>
    }
    <selection-panel
      [class.busy]="isChanging()"
      [attr.aria-busy]="isChanging()"
      [title]="currentOption()?.optionTitle ?? ''"
      [description]="currentOption()?.optionDescription"
      [items]="currentOption()?.valueItems ?? []"
      [selectedItem]="currentOption()?.currentValueItem"
      [isOpen]="optionSelectionOpen()"
      [isBesideWork]="isDesktop()"
      (onOpen)="onOpen.emit()"
      (onClose)="closeOptionSelection()"
      (afterClose)="afterClose.emit()"
      (onItemSelect)="onItemSelect($event)"
    />
  `,
  styles: `
    :host { display: block; }
    .line { display: block; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
    .value { font-weight: 400; }
    .busy { cursor: progress; }
  `,
})
export class CartItemOptionsComponent {
  private readonly ui = inject(EditorUIService);
  private readonly panels = inject(PanelService);
  protected readonly isDesktop = injectIsDesktop();

  readonly cartItem = input<CompositionCartItem | null>();
  /** The ids of options that are never shown. */
  readonly ignoredOptions = input<readonly string[]>([]);
  readonly commitOnProductOptionChange = input(true);
  readonly showTitle = input<boolean | null | undefined>(false);
  readonly productOptionChanged = output<ProductOptionChange>();
  readonly onOpen = output();
  readonly afterClose = output();

  protected readonly isSidebarCollapsed = toSignal(this.ui.isSidebarCollapsed$);
  protected readonly isChanging = signal(false);
  protected readonly optionSelectionOpen = signal(false);
  private readonly currentOptionId = signal<string | null>(null);

  protected readonly availableOptions = observe(
    () => [this.cartItem()?.onOptionChange],
    () => {
      const cartItem = this.cartItem();
      return cartItem ? getAvailableOptions(cartItem, this.ignoredOptions()) : [];
    },
  );

  /** An option that vanishes while its list is open keeps its values. */
  protected readonly currentOption = linkedSignal<
    CartItemOptionData | undefined,
    CartItemOptionData | undefined
  >({
    source: computed(() => this.availableOptions().find(({ id }) => id === this.currentOptionId())),
    computation: (option, previous) => option ?? previous?.value,
  });

  constructor() {
    const { hasVisibleCartOptions$ } = inject(CartItemService);
    effect(() => {
      const hasOptions = this.availableOptions().length > 0;
      if (this.cartItem()) untracked(() => hasVisibleCartOptions$.next(hasOptions));
    });

    const changes = inject(ChangeDetectorRef);
    const updatePrices = () => {
      for (const option of this.availableOptions()) option.calcDeltaPrices();
      changes.markForCheck();
    };
    const catalogueChanges = qem.portfolio.portfolio.onChanged();
    catalogueChanges.add(updatePrices);
    inject(DestroyRef).onDestroy(() => catalogueChanges.remove(updatePrices));
  }

  showValues(option: CartItemOptionData): void {
    this.currentOptionId.set(option.id);
    this.optionSelectionOpen.set(true);
  }

  closeOptionSelection(): void {
    this.optionSelectionOpen.set(false);
    this.ui.handlePanelClosed();
  }

  /** One change at a time. A failed one has put the old options back, and with them the list. */
  async onItemSelect(item: SelectionPanelEntry): Promise<void> {
    const current = this.currentOption();
    const value = current?.optionValues.find((each) => each.getId() === item.id);
    if (!current || !value || !this.optionSelectionOpen() || this.isChanging()) return;
    const change = { option: current.productOption, value };
    this.isChanging.set(true);
    try {
      await this.setOption(change);
    } finally {
      this.isChanging.set(false);
    }
    this.productOptionChanged.emit(change);
    if (this.isDesktop()) return;
    const panel = this.panels.closeLastPanel();
    if (panel instanceof Panel) await firstValueFrom(panel.afterClose);
    this.closeOptionSelection();
  }

  async setOption({ option, value }: ProductOptionChange): Promise<void> {
    const cartItem = this.cartItem();
    if (!cartItem || cartItem.getOptionValue(option)?.getId() === value.getId()) return;
    await cartItem.setOptionValueAndCommitIfRequested(
      option,
      value,
      this.commitOnProductOptionChange(),
    );
  }
}

/** Those with another value than the chosen one, which may no longer be sold itself. */
export function getAvailableOptions(
  cartItem: qem.cart.CartItem,
  ignoredOptions: readonly string[],
): CartItemOptionData[] {
  return cartItem
    .getProduct()
    .getOptions()
    .filter((option) => !option.isHidden() && !ignoredOptions.includes(option.getId()))
    .flatMap((option) => {
      const values = cartItem.getValidOptionValues(option);
      const chosen = cartItem.getOptions()[option.getId()];
      const hasChoice = values.some((value) => value.getId() !== chosen);
      return hasChoice ? [new CartItemOptionData(option, values, cartItem)] : [];
    });
}
