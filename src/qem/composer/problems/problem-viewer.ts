import { ProblemList } from "../../ui";
import type { Editor } from "../editor/editor";
import { EditorLink } from "../editor/editor-link";
import { isProblemShown } from "./problem-filter";

/** The editor's problems by their kinds; choosing one turns the editor to it. */
export class ProblemViewer extends ProblemList {
  static {
    nuvel.register(this, "qem.composer.ProblemViewer");
  }

  private readonly link = new EditorLink(this, (editor) => [
    [editor.onProblemsChanged(), this.updateProblems],
  ]);

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.getPopup().setAutoClose(true);
    this.onSelected().add(this.focusProblem, this);
    this.onChanged().add(this.focusProblem, this);
    this.setEditor(nuvel.ui.get<Editor>(this.getData("editor")));
  }

  /** Triggered with the number of problems shown. */
  onProblemsChanged(): nuvel.ListenerList<number> {
    return nuvel.listOf(this, "onProblemsChanged");
  }

  setEditor(editor: Editor | null): void {
    if (this.link.set(editor)) this.updateProblems();
  }

  /** From now on also those that the markup hides. */
  showAllProblems(): void {
    this.setData("showPageProblems", "true")
      .setData("showPictureProblems", "true")
      .updateProblems();
  }

  updateProblems(): void {
    const problems =
      this.link
        .get()
        ?.getProblems()
        .filter((problem) => isProblemShown(this, problem))
        .reverse() ?? [];
    this.beginUpdate();
    this.empty();
    for (const problem of problems) this.add(problem);
    this.endUpdate();
    this.onProblemsChanged().trigger(problems.length);
  }

  private focusProblem(problem: nuvel.validation.Problem): void {
    this.link.get()?.focusProblem(problem);
  }
}
