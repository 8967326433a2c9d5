/*
 * Builds and refreshes the pair of buttons for one prints container, one to select it and one to
 * remove it. The constructor writes the names of the format and the options once, while update
 * rewrites counts, prices and state. A new button therefore shows no count until its owner calls
 * update, which has to follow later changes too. Clicks are not handled here: the owner listens on
 * the two public buttons.
 */
import { createComponent } from "../../ui/elements";
import { FormatOptions } from "../model/format-options";
import type { PrintsContainer } from "../model/prints-container";

const message = (key: string, ...args: unknown[]) =>
  nuvel.message(`qem.prints.printsContainerButtonList.${key}`, ...args);

/** One container in the row of all: its format and paper, what it holds and what that costs. */
export class ContainerButton extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.prints.ContainerButton");
  }

  readonly selectButton = new nuvel.ui.Button().addClass("select-container-button");
  readonly removeButton = new nuvel.ui.Button().addClass("remove-container-button");
  private readonly count = createComponent("span", "count");
  private readonly problemsCount: nuvel.ui.Component | null;

  constructor(
    private readonly printsContainer: PrintsContainer,
    showsProblemsCount: boolean,
  ) {
    super();
    const names = printsContainer.getSelectedOptionsNames(FormatOptions.PRODUCT_SPECIFIC);
    this.addClass("printsContainerListButton").setData("containerId", printsContainer.getId());
    this.selectButton
      .append(createComponent("span", "title", printsContainer.getFormat().getName()))
      .append(createComponent("span", "options", names.map(({ value }) => value).join(",")))
      .append(this.count);
    this.problemsCount = showsProblemsCount ? createComponent("span", "problems-count") : null;
    if (this.problemsCount) this.selectButton.append(this.problemsCount);
    const name = printsContainer.getProductSpecificContainerName();
    this.removeButton.element.ariaLabel = message("remove", name);
    this.append(this.selectButton).append(this.removeButton);
  }

  update(): void {
    const container = this.printsContainer;
    const quantity = container.getQuantity();
    const unitPrice = getUnitPrice(container);
    const [unit, total] = [unitPrice, unitPrice * quantity].map((amount) =>
      nuvel.formatter.formatPrice(amount),
    );
    this.count.setText(message("printsCount", quantity, unit, total));
    // The count is needed even without a counter, since it also decides the hasProblems class
    // below.
    const problems = container.getValidator().getProblemsCount(true);
    this.problemsCount?.setText(message("problemsCount", problems));
    const isCurrent = container.isDefaultPrintsContainer();
    this.toggleClass("selected", isCurrent).toggleClass("hasProblems", problems > 0);
    this.selectButton.element.ariaPressed = String(isCurrent);
    // Only the current container offers its removal; the other buttons keep theirs hidden.
    this.removeButton.element.hidden = !isCurrent;
  }
}

/**
 * An average, because the total may not grow evenly with the quantity. An empty container has
 * nothing to divide by and asks for the unit price instead. With block pricing, a total of 12 for
 * 4 prints of the format gives 3, even if this container holds just 1 of them.
 */
function getUnitPrice(container: PrintsContainer): number {
  if (container.getQuantity() === 0) return container.calculateUnitPrice();
  const format = container.getFormat();
  // The total of a block is that of the format's prints on all papers.
  const priced = format.isPricedByBlock() ? format.getTotalQuantity() : container.getQuantity();
  return container.calculateTotalPrice() / priced;
}
