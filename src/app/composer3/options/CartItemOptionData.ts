import { SelectionPanelEntry } from "../../shared/selection/SelectionPanelEntry";
import { deltaPriceString } from "../workflow/deltaPriceString";

type Option = qem.portfolio.ProductOption;
type OptionValue = qem.portfolio.ProductOptionValue;

/** In pixels. */
const IMAGE_SIZE = 110;

/** One option of a cart item as the panel shows it: its values, and what each would cost more or less. */
export class CartItemOptionData {
  readonly id: string;
  readonly optionTitle: string;
  readonly optionDescription: string | null;
  readonly imageUrl: string | null;
  readonly valueItems: readonly SelectionPanelEntry[];
  readonly currentValueItem: SelectionPanelEntry | undefined;

  constructor(
    readonly productOption: Option,
    readonly optionValues: readonly OptionValue[],
    private readonly cartItem: qem.cart.CartItem,
  ) {
    this.id = productOption.getId();
    this.optionTitle = productOption.getName();
    this.optionDescription = productOption.getDescription();
    this.imageUrl = getImageUrl(productOption);
    this.valueItems = optionValues.map(
      (value) =>
        new SelectionPanelEntry(
          value.getName(),
          "",
          value.getId(),
          getImageUrl(value),
          value.getDescription(),
        ),
    );
    const currentId = cartItem.getOptionValue(productOption)?.getId();
    this.currentValueItem = this.valueItems.find((item) => item.id === currentId);
    if (this.currentValueItem) this.calcDeltaPrices();
  }

  calcDeltaPrices(): void {
    const currentPrice = this.cartItem.getUnitPrice();
    for (const item of this.valueItems) {
      const trial = this.cartItem.getPriceCartItem().clone();
      trial.setOptionValue(this.productOption, item.id);
      item.subTitle = deltaPriceString(trial.getUnitPrice(), currentPrice);
    }
  }
}

function getImageUrl(subject: Option | OptionValue): string | null {
  const resource = subject.getPresentationImage()?.getResource();
  return resource instanceof qem.presentation.PresentationImage
    ? qem.presentation.getImageUrl(resource.getUrl(), IMAGE_SIZE)
    : null;
}
