/*
 * Runs the upselling wizard and its selectors on small catalogue items. Choices are made either by
 * pressing a shown control or directly on the wizard's own cart item, after which next(), undo()
 * and createCartItem() must follow from the changed options. The last table checks which selector
 * class a type and its number of values lead to.
 */
import { describe, expect, it } from "vitest";
import { levelRecord, optionRecord, variantRecord } from "../../testing/catalogue";
import { createItem, press, show, texts } from "../testing/items";

const { UpsellingWizard, ui } = qem.portfolio;

/** The format "large" comes only with matt paper, "giant" with no choice of paper at all. */
const createBook = () =>
  createItem(
    [
      optionRecord("format", ["small", "large", "giant", "cheap"], {
        upselling: true,
        type: "RADIO",
      }),
      optionRecord("secret", ["a", "b"], { upselling: true, type: "HIDDEN" }),
      optionRecord("paper", ["glossy", "matt"]),
    ],
    { format: { large: 5, giant: 9, cheap: -2 }, secret: { b: 1 } },
    {
      dependentOption: levelRecord("format", [
        variantRecord("small"),
        variantRecord("large", { dependentOption: levelRecord("paper", [variantRecord("matt")]) }),
        variantRecord("giant", { dependentOption: levelRecord("paper", []) }),
        variantRecord("cheap"),
      ]),
    },
  );

describe("the upselling wizard", () => {
  it("offers only visible options that have something better", async () => {
    const item = createBook();
    const wizard = new UpsellingWizard(item);
    // The second call passes over "secret", which is hidden although "b" costs more, and "paper",
    // which is neither changed nor marked for upselling.
    expect([wizard.next()?.getId(), wizard.next()]).toEqual(["format", null]);
    expect(wizard.isConversionNeeded()).toBe(false);
    // With equal options the original itself comes back, hence toBe and not toEqual.
    expect(await wizard.createCartItem()).toBe(item);
    // The only step was recorded at index -1, before the first option, so there is nothing to
    // return to.
    expect(wizard.undo()).toBeNull();
  });

  it("shows the better values, and the way back to the first, with their prices", async () => {
    const item = createBook();
    const wizard = new UpsellingWizard(item);
    const selector = show(wizard.getOptionSelector(wizard.next()!));
    // "cheap" is left out as no improvement, while "small" stays as the current value and shows
    // its full price.
    expect(texts("label")).toEqual(["small (10,00 €)", "large (+ 5,00 €)", "giant (+ 9,00 €)"]);
    // The listener must be there before the press. It fires after the selector has redrawn, so the
    // labels read next are the new ones.
    const selected = new Promise((resolve) => selector.onSelected().add(resolve));
    press('[value="large"]');
    await selected;
    // The deltas now count from 15: 10 - 15 = -5 and 19 - 15 = 4. "small" remains because it was
    // the initial value.
    expect(texts("label")).toEqual(["small (- 5,00 €)", "large (15,00 €)", "giant (+ 4,00 €)"]);
    expect((await wizard.createCartItem()).getOptions()["format"]).toBe("large");
    expect(item.getOptions()["format"]).toBe("small");
  });

  it("has an option confirmed that a choice has changed, and takes steps back", () => {
    const wizard = new UpsellingWizard(createBook());
    wizard.next();
    // "large" allows only matt, so paper moves away from glossy. That change alone makes next()
    // stop at it, without any upselling.
    wizard.getCartItem().setOptionValue("format", "large");
    expect(wizard.next()?.getId()).toBe("paper");
    expect(wizard.isConversionNeeded()).toBe(true);
    // Undoing the step to "paper" leads back to index 0, the format. The second undo restores the
    // options from before any choice.
    expect(wizard.undo()?.getId()).toBe("format");
    expect(wizard.undo()).toBeNull();
    expect(wizard.getCartItem().getOptions()).toMatchObject({ format: "small", paper: "glossy" });
  });

  it("warns of an option that a choice has taken away", () => {
    const wizard = new UpsellingWizard(createBook());
    wizard.next();
    // "giant" leaves paper without a value, so next() adds a warning in place of a step and runs
    // on to the end.
    wizard.getCartItem().setOptionValue("format", "giant");
    expect(wizard.next()).toBeNull();
    expect(wizard.getWarnings()).toEqual([expect.stringContaining("paper")]);
  });

  // The number of values decides for "ADAPTIVE": three still give radio buttons, four a combobox.
  // "LIVE_SIZE_LIST" gets its own list.
  it.each([
    ["ADAPTIVE", 3, ui.RadioOptionSelector],
    ["ADAPTIVE", 4, ui.ComboboxOptionSelector],
    ["LIVE_SIZE_LIST", 2, ui.LiveSizeListOptionSelector],
  ] as const)("picks the selector for %s with %d values", (extendedType, count, Selector) => {
    const item = createItem([optionRecord("o", [..."abcd"].slice(0, count), { extendedType })]);
    const selector = new UpsellingWizard(item).getOptionSelector(item.getProduct().getOption("o")!);
    expect(show(selector)).toBeInstanceOf(Selector);
  });
});
