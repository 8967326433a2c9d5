/*
 * Collects page factories and builds them into a group in the order they were added.
 */
import { PageGroup } from "../../composition/PageGroup";
import { PageFactory } from "./PageFactory";
import { add, type Init } from "./SizedFactory";

export class PageGroupFactory {
  innerPages = false;
  private readonly pages: PageFactory[] = [];

  addPage(init?: Init<PageFactory>): this {
    // The page is set up before it is appended, so if `init` throws, the group remains unchanged.
    add(this.pages, new PageFactory(), init);
    return this;
  }

  create(): PageGroup {
    const group = new PageGroup(this.innerPages);
    group.addPages(this.pages.map((page) => page.create()));
    return group;
  }
}
