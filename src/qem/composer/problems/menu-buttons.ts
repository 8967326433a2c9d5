import { PAGE_COUNT } from "../../composition/model/page-count";
import type { Editor } from "../editor/editor";
import { EditorLink } from "../editor/editor-link";
import { isProblemShown } from "./problem-filter";

type Source = HTMLElement | string | null;

class EditorMenuButton extends nuvel.ui.MenuButton {
  constructor(popupClass: string, element?: Source) {
    super(element);
    this.getMenu().getPopup().addClass(popupClass).onScroll().add(this.redrawMenu, this);
  }

  protected addEntry(label: string, choose: () => void): nuvel.ui.MenuItem {
    const item = new nuvel.ui.MenuItem().setLabelText(label);
    this.getMenu().append(item);
    // Later, since the choice may rebuild the menu that is still reporting it.
    return item.on("trigger", () => nuvel.queue(choose, this));
  }
}

/** A menu of all the composition's problems, also those that the shop ignores. */
export class ProblemButton extends EditorMenuButton {
  static {
    nuvel.register(this, "qem.composer.ProblemButton");
  }

  private readonly link = new EditorLink(this, (editor) => [
    [editor.onProblemsChanged(), this.updateProblems],
  ]);

  constructor(element?: Source) {
    super("qem-composer-problem-button-popup", element);
    this.setEditor(nuvel.ui.get<Editor>(this.getData("editor")));
  }

  /** Triggered with the number of entries. */
  onProblemsChanged(): nuvel.ListenerList<number> {
    return nuvel.listOf(this, "onProblemsChanged");
  }

  setEditor(editor: Editor | null): void {
    this.link.set(editor);
    this.updateProblems();
  }

  updateProblems(): void {
    const all = this.link.get()?.getComposition()?.getValidator().getProblems(true) ?? [];
    const problems = all.filter((problem) => isProblemShown(this, problem));
    this.getMenu().empty();
    for (const problem of problems)
      this.addEntry(problem.getMessage(), () => this.link.get()?.focusProblem(problem));
    this.setEnabled(problems.length > 0)
      .onProblemsChanged()
      .trigger(problems.length);
  }
}

/** Shows the product's page count and offers the others. */
export class PageCountButton extends EditorMenuButton {
  static {
    nuvel.register(this, "qem.composer.PageCountButton");
  }

  private readonly count = this.getOrCreateChild("span", "count");
  private readonly link = new EditorLink(this, (editor) => [
    [editor.onSetComposition(), this.updatePageCountButton],
  ]);
  private currentEntry: nuvel.ui.MenuItem | null = null;

  constructor(element?: Source) {
    super("qem-composer-page-count-popup", element);
    this.setEditor(nuvel.ui.get<Editor>(this.getData("editor")));
  }

  setEditor(editor: Editor | null): void {
    this.link.set(editor);
    this.updatePageCountButton();
  }

  updatePageCountButton(): void {
    const item = this.link.get()?.getCartItem();
    const values = item?.hasOption(PAGE_COUNT) ? item.getValidOptionValues(PAGE_COUNT) : [];
    const current = item?.getOptions()[PAGE_COUNT];
    this.getMenu().empty();
    this.currentEntry = null;
    for (const value of values) {
      const entry = this.addEntry(value.getName(), () =>
        this.link.get()?.changeOptions({ [PAGE_COUNT]: value.getId() }),
      );
      if (value.getId() === current) this.currentEntry = entry.focus();
    }
    this.count.setText(current ?? "1");
    this.setEnabled(values.length > 0);
  }

  /** A menu forgets its focused entry when it closes. */
  override openMenu(): void {
    super.openMenu();
    this.currentEntry?.focus().scrollIntoView();
  }
}
