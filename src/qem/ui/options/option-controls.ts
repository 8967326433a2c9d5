import { createComponent } from "../elements";

type ProductOption = qem.portfolio.ProductOption;
type ProductOptionValue = qem.portfolio.ProductOptionValue;

/** A value on offer. */
export interface Choice {
  readonly value: ProductOptionValue;
  /** What choosing it does to the price, as it stands behind the name; empty for nothing. */
  readonly priceText: string;
}

/** An adaptive option shows few values at once, and many in a list that opens. */
export function resolveOptionType(
  type: qem.portfolio.ProductOptionType,
  valueCount: number,
): qem.portfolio.ProductOptionType {
  const { ADAPTIVE, COMBOBOX, RADIO } = qem.portfolio.ProductOptionType;
  if (type !== ADAPTIVE) return type;
  return valueCount > 3 ? COMBOBOX : RADIO;
}

/** An item whose product is no longer sold keeps all that it could choose from. */
export function getOfferedValues(
  item: qem.cart.CartItem,
  option: ProductOption,
): readonly ProductOptionValue[] {
  const [product, options] = [item.getProduct(), item.getOptions()];
  return product.isExpired(options)
    ? product.getValidOptionValues(option, options)
    : product.getValidOptionValuesForProductSelection(option, options);
}

/** A copy without the design, to see what the value would make of price and size. */
export function tryValue(
  item: qem.cart.CartItem,
  option: ProductOption,
  value: ProductOptionValue,
  resetHidden = false,
): qem.cart.CartItem {
  const trial = item.getPriceCartItem().clone();
  trial.setOptionValue(option, value, resetHidden);
  return trial;
}

/** In whole cents: binary fractions leave a rest where two prices are equal. */
export function priceDifference(price: number, reference: number): number {
  return Math.round((price - reference) * 100) / 100;
}

function showChoice(label: nuvel.ui.Component, { value, priceText }: Choice): void {
  label.setText(value.getName());
  if (!priceText) return;
  label.element.append(" ");
  label.append(createComponent("span", "delta-price", priceText));
}

export function createSelectBox(
  option: ProductOption,
  choices: readonly Choice[],
  currentId: string | undefined,
  choose: (valueId: string) => void,
): nuvel.ui.SelectBox {
  const box = new nuvel.ui.SelectBox().setName(option.getId());
  for (const choice of choices) {
    const entry = new nuvel.ui.SelectOption().setValue(choice.value.getId());
    showChoice(entry, choice);
    box.append(entry);
  }
  reportChoice(box, choose);
  return box.setValue(currentId ?? "");
}

export function createRadioGroup(
  option: ProductOption,
  choices: readonly Choice[],
  currentId: string | undefined,
  choose: (valueId: string) => void,
): nuvel.ui.Component {
  const optionId = option.getId();
  const group = createComponent("div", `product-option-values product-option-values-${optionId}`);
  group.element.setAttribute("role", "radiogroup");
  group.element.setAttribute("aria-label", option.getName());
  for (const choice of choices) {
    const valueId = choice.value.getId();
    const id = String(nuvel.UUID.randomUUID());
    const button = new nuvel.ui.RadioButton().setId(id).setName(optionId).setValue(valueId);
    reportChoice(button.setChecked(valueId === currentId), choose);
    const label = new nuvel.ui.Label().setFor(id).addClass("product-option-value-label");
    showChoice(label, choice);
    const entry = createComponent("div", `product-option-value product-option-value-${valueId}`);
    group.append(
      entry
        .toggleClass("selected", valueId === currentId)
        .append(button)
        .append(label),
    );
  }
  return group;
}

/** The control's "change" ends here: the widget around it has an event of that name too. */
function reportChoice(control: nuvel.ui.FormComponent, choose: (valueId: string) => void): void {
  control.element.addEventListener("change", (event) => {
    event.stopPropagation();
    choose(control.getValue());
  });
}
