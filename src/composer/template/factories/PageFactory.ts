/*
 * Collects the geometry and restrictions of one page and creates it on demand. Restrictions behave
 * like a set, changed by restrict() and allow().
 */
import { Insets } from "@/zirca/math/Insets";
import { Page, type PageRestriction } from "../../composition/Page";
import { PlacedFactory } from "./SizedFactory";

/** The size includes the bleed; the position is the top left corner within the page group. */
export class PageFactory extends PlacedFactory {
  bleedSize = Insets.NONE;
  restrictions: readonly PageRestriction[] = [];

  constructor() {
    super(100, 100);
  }

  /**
   * Adding one twice has no effect. The list is replaced, not changed, so an array assigned from
   * outside stays as it was.
   */
  restrict(operation: PageRestriction): this {
    if (!this.restrictions.includes(operation))
      this.restrictions = [...this.restrictions, operation];
    return this;
  }

  allow(operation: PageRestriction): this {
    // Does nothing for an operation that wasn't restricted.
    this.restrictions = this.restrictions.filter((restriction) => restriction !== operation);
    return this;
  }

  create(): Page {
    const page = new Page(this.width, this.height, {
      x: this.x,
      y: this.y,
      bleedSize: this.bleedSize,
    });
    page.setRestrictions(this.restrictions);
    return page;
  }
}
