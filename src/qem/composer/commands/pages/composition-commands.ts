import type { Composition, View } from "../../../composition";
import { changeOrRestore, isSameDesign, PAGE_COUNT } from "../../../composition/model/page-count";

type CartItem = qem.cart.CompositionCartItem;
type Options = Readonly<Record<string, string>>;

interface Design {
  readonly options: Options;
  readonly composition: Composition | null;
}

const toast = (text: string) => qem.notification.showSimpleToast(text).done();

/** Gives the cart item another composition. Undo brings the very same one back, whose elements older commands hold. */
abstract class CompositionCommand extends nuvel.Command {
  protected before: Design | null = null;
  private after: Design | null = null;

  constructor(protected readonly item: CartItem) {
    super("", true);
  }

  /** Must leave the given composition as it is. */
  protected abstract change(composition: Composition): Promise<Composition>;

  override doCommand(): Promise<Composition> | undefined {
    if (this.after) {
      this.restore(this.after);
      return undefined;
    }
    const composition = this.item.getComposition();
    if (!composition) throw new nuvel.IllegalStateError("The cart item has no composition");
    this.before = this.remember();
    return changeOrRestore(this.item, () => this.change(composition));
  }

  override undoCommand(): void {
    this.after = this.remember();
    if (this.before) this.restore(this.before);
  }

  private remember(): Design {
    return { options: this.item.getOptions(), composition: this.item.getComposition() };
  }

  private restore({ options, composition }: Design): void {
    const { item } = this;
    item.restoreOptions(options);
    if (composition && composition !== item.getComposition()) item.setComposition(composition);
  }
}

const getPageKind = (view: View) => (view.countPages() === 2 ? "doublePage" : "page");

export class InsertViewCommand extends CompositionCommand {
  constructor(
    item: CartItem,
    private readonly view: View,
  ) {
    super(item);
  }

  protected override async change(composition: Composition): Promise<Composition> {
    const copy = composition.clone();
    this.item.setComposition(copy);
    try {
      const result = await copy.insertView(this.view.getIndex());
      const growth = result.getPageCount() > composition.getPageCount() ? "WithGrow" : "";
      const pageCount = this.item.getOptions()[PAGE_COUNT];
      toast(nuvel.message(`qem.composer.${getPageKind(this.view)}Inserted${growth}`, pageCount));
      return result;
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error);
      qem.notification.showFailureToast(reason).done();
      return copy;
    }
  }
}

export class DeleteViewCommand extends CompositionCommand {
  constructor(
    item: CartItem,
    private readonly view: View,
  ) {
    super(item);
  }

  protected override async change(composition: Composition): Promise<Composition> {
    const result = await composition.removeView(this.view.getIndex());
    toast(nuvel.message(`qem.composer.${getPageKind(this.view)}Deleted`));
    return result;
  }
}

const countFilledPages = (composition: Composition) =>
  composition.getPages().filter((page) => !page.isCover() && !page.isEmpty()).length;

function tellOfLoss(before: Composition, after: Composition): void {
  if (countFilledPages(after) < countFilledPages(before))
    toast(nuvel.message("qem.composer.filledPagesRemoved"));
}

export class ChangeOptionsCommand extends CompositionCommand {
  constructor(
    item: CartItem,
    private readonly options: Options,
    /** The step before, which is the last change of the design. */
    private readonly previous: nuvel.Command | null = null,
  ) {
    super(item);
  }

  override hasEffect(): boolean {
    const current = this.item.getOptions();
    return Object.entries(this.options).some(([id, value]) => value !== current[id]);
  }

  protected override async change(composition: Composition): Promise<Composition> {
    const { item } = this;
    const former = item.getOptions();
    const known = await this.findKnown();
    if (known && known !== composition) {
      item.setOptions(this.options);
      item.setComposition(known);
      tellOfLoss(composition, known);
      return known;
    }
    const copy = composition.clone();
    const result = await copy.changeOptions(this.options);
    if (result === copy) return composition;
    tellOfLoss(composition, result);
    const isPageCountOnly = nuvel.equals(
      { ...former, [PAGE_COUNT]: "" },
      { ...item.getOptions(), [PAGE_COUNT]: "" },
    );
    const needsLayout =
      item.getProduct().hasTag(qem.portfolio.ProductTag.APPLY_FIRST_LAYOUT) &&
      !result.isCompatibleTo(composition);
    return needsLayout && !isPageCountOnly ? result.applyFirstLayout() : result;
  }

  /**
   * The design as it was with such options, when only options have changed since. Each conversion fits the whole
   * content into the new pages: there and back, it would come out smaller, and without the pages that fell away.
   */
  private async findKnown(): Promise<Composition | null> {
    const target = this.item.getPriceCartItem();
    target.setOptions(this.options);
    const [product, wanted] = [target.getProduct(), target.getOptions()];
    const id = product.getDefinitionId(wanted);
    const definition = await qem.composition.compositionService.loadProductDefinition(id);
    for (let step = this.previous; step instanceof ChangeOptionsCommand; step = step.previous) {
      const { before } = step;
      if (!before || product.getDefinitionId(before.options) !== id) continue;
      if (isSameDesign(definition, wanted, before.options)) return before.composition;
    }
    return null;
  }
}
