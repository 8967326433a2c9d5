import { type Choice, createRadioGroup, createSelectBox } from "./option-controls";
import { OptionSelector, type SelectorArguments } from "./option-selector";
import type { SelectorEntry } from "./selector-entry";

/** A selector for values without pictures. */
export abstract class FallbackOptionSelector extends OptionSelector {
  static {
    nuvel.register(this, "qem.portfolio.ui.FallbackOptionSelector");
  }

  constructor(...args: SelectorArguments) {
    super(...args);
    this.update();
  }

  abstract createSelectorComponent(entries: readonly SelectorEntry[]): nuvel.ui.Component;

  update(): void {
    this.empty().appendHeading();
    this.append(this.createSelectorComponent(this.getSelectorEntries()));
  }

  protected toChoices(entries: readonly SelectorEntry[]): Choice[] {
    return entries.map((entry) => ({
      value: entry.getValue(),
      priceText: this.hideDeltaPrices ? "" : `(${entry.getPriceDeltaString()})`,
    }));
  }
}

export class ComboboxOptionSelector extends FallbackOptionSelector {
  static {
    nuvel.register(this, "qem.portfolio.ui.ComboboxOptionSelector");
  }

  createSelectorComponent(entries: readonly SelectorEntry[]): nuvel.ui.Component {
    const { option } = this;
    const choices = this.toChoices(entries);
    const box = createSelectBox(option, choices, this.getCurrentValueId(), (id) => this.select(id));
    box.element.setAttribute("aria-label", option.getName());
    return box.setId(option.getId());
  }
}

export class RadioOptionSelector extends FallbackOptionSelector {
  static {
    nuvel.register(this, "qem.portfolio.ui.RadioOptionSelector");
  }

  createSelectorComponent(entries: readonly SelectorEntry[]): nuvel.ui.Component {
    const choices = this.toChoices(entries);
    return createRadioGroup(this.option, choices, this.getCurrentValueId(), (id) =>
      this.select(id),
    );
  }
}
