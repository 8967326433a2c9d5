import type { OptionChoice } from "../../records/values";
import type { Format } from "../model/format";
import { Print } from "../model/print";
import type { Prints } from "../model/prints";
import type { PrintsContainer } from "../model/prints-container";
import type { PrintList } from "./print-list";

type Picture = nuvel.io.Picture;

/** Returns what puts every print back into its container, as often as it is ordered now. */
function remember(order: Prints): () => void {
  const current = order.getDefaultPrintsContainer();
  const entries = order
    .getAllPrintsContainer()
    .flatMap((container) =>
      container.getPrints().map((print) => ({ container, print, quantity: print.getQuantity() })),
    );
  return () =>
    order.update(() => {
      for (const container of order.getAllPrintsContainer()) container.removeAllPrints();
      for (const { container, print, quantity } of entries) {
        print.setQuantity(quantity);
        container.addPrint(print);
      }
      if (current) order.setDefaultPrintsContainer(current);
    });
}

/** A change of which prints the order has, or how often. */
export abstract class PrintsCommand extends nuvel.Command {
  private restoreBefore: (() => void) | null = null;
  private restoreAfter: (() => void) | null = null;

  constructor(protected readonly list: PrintList) {
    super("", true);
  }

  /** Runs once; doing the command again restores its result. */
  protected abstract change(order: Prints): void;

  override doCommand(): void {
    if (this.restoreAfter) {
      this.restoreAfter();
      return;
    }
    const order = this.list.getPrints();
    this.restoreBefore = remember(order);
    this.change(order);
  }

  override undoCommand(): void {
    this.restoreAfter = remember(this.list.getPrints());
    this.restoreBefore?.();
  }
}

function requireContainer(order: Prints, given?: PrintsContainer | null): PrintsContainer {
  const container = given ?? order.getDefaultPrintsContainer();
  if (!container) throw new nuvel.IllegalStateError("No default prints container defined");
  return container;
}

export class AddPicturesCommand extends PrintsCommand {
  static {
    nuvel.register(this, "qem.prints.commands.AddPicturesCommand");
  }

  constructor(
    list: PrintList,
    private readonly pictures: readonly Picture[],
    private readonly container?: PrintsContainer | null,
  ) {
    super(list);
  }

  protected override change(order: Prints): void {
    const container = requireContainer(order, this.container);
    const known = new Set(container.getPrints());
    const prints = container.addPrintsFromPictures(this.pictures);
    const touched = [...new Set(prints)];
    const added = touched.filter((print) => !known.has(print));
    const updated = touched.filter((print) => known.has(print));
    this.list.trigger("printsAdded", prints.length, added, updated);
  }
}

export class AddPictureCommand extends PrintsCommand {
  static {
    nuvel.register(this, "qem.prints.commands.AddPictureCommand");
  }

  constructor(
    list: PrintList,
    private readonly picture: Picture,
    private readonly container?: PrintsContainer | null,
  ) {
    super(list);
  }

  protected override change(order: Prints): void {
    const print = requireContainer(order, this.container).addPrintFromPicture(this.picture);
    this.list.trigger("printAdded", print, false);
  }
}

/** Prints keep their options, except for those that are handed over. Another format takes over no cut. */
export class MovePrintsCommand extends PrintsCommand {
  static {
    nuvel.register(this, "qem.prints.commands.MovePrintsCommand");
  }

  /** The prints may come from several containers. */
  constructor(
    list: PrintList,
    private readonly prints: readonly Print[],
    private readonly format: Format,
    private readonly optionValues?: OptionChoice | null,
  ) {
    super(list);
  }

  private findMoves() {
    return this.prints.flatMap((print) => {
      const source = print.getPrintsContainer();
      if (!source) throw new nuvel.IllegalStateError("No default prints container available");
      const options = { ...print.getOptionValues(), ...this.optionValues };
      const target = this.format.getPrintsContainer(options);
      return target === source ? [] : [{ print, source, target }];
    });
  }

  override hasEffect(): boolean {
    return this.findMoves().length > 0;
  }

  protected override change(order: Prints): void {
    const moves = this.findMoves();
    order.update(() => {
      for (const { print, source, target } of moves) {
        const moved =
          source.getFormat() === this.format
            ? new Print(print.getPhotoCartItem().clone())
            : Print.fromPrint(print, this.format, print.getOptionValues(), false, true);
        moved.setOptions(this.optionValues ?? {});
        target.addPrint(moved);
        source.removePrint(print);
      }
      // The user follows the prints when none is left to look at.
      const last = moves.findLast(({ source }) => source.isDefaultPrintsContainer());
      if (last?.source.getQuantity() === 0) order.setDefaultPrintsContainer(last.target);
    });
    this.list.onPrintsMoved().trigger(moves.length);
  }
}

export class RemovePrintsCommand extends PrintsCommand {
  static {
    nuvel.register(this, "qem.prints.commands.RemovePrintsCommand");
  }

  constructor(
    list: PrintList,
    private readonly prints: readonly Print[],
  ) {
    super(list);
  }

  override hasEffect(): boolean {
    return this.prints.length > 0;
  }

  protected override change(order: Prints): void {
    order.update(() => {
      for (const print of this.prints) print.getPrintsContainer()?.removePrint(print);
    });
  }
}

export class SetQuantityCommand extends PrintsCommand {
  static {
    nuvel.register(this, "qem.prints.commands.SetQuantityCommand");
  }

  constructor(
    list: PrintList,
    private readonly prints: readonly Print[],
    private readonly getQuantity: (print: Print) => number,
  ) {
    super(list);
  }

  override hasEffect(): boolean {
    return this.prints.some((print) => print.getQuantity() !== this.getQuantity(print));
  }

  protected override change(order: Prints): void {
    order.update(() => {
      for (const print of this.prints) print.setQuantity(this.getQuantity(print));
    });
  }
}
