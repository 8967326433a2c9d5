import { validation } from "../../composition";
import type { Editor } from "../editor/editor";
import { EditorLink } from "../editor/editor-link";
import "./problems-summary.css";

const { ERROR, WARNING } = nuvel.validation.ProblemType;

/** What is wrong with the design, counted by kind. */
export class ProblemsSummary extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.composer.ProblemsSummary");
  }

  private readonly link = new EditorLink(this, (editor) => [
    [editor.onProblemsChanged(), this.updateProblems],
  ]);

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setEditor(nuvel.ui.get<Editor>(this.getData("editor")));
  }

  setEditor(editor: Editor | null): void {
    this.link.set(editor);
    this.updateProblems();
  }

  calculateProblems() {
    const editor = this.link.get();
    const problems = editor?.getProblems() ?? [];
    const count = (kind: abstract new (...args: never[]) => object) =>
      problems.filter((problem) => problem instanceof kind).length;
    const emptyPages = count(validation.EmptyPageProblem);
    return {
      ALL_PAGES_EMPTY: Number(editor?.getComposition()?.getPageCount() === emptyPages),
      ELEMENT_ERROR: count(validation.ElementErrorProblem),
      EMPTY_PAGES: emptyPages,
      EMPTY_PICTURES: count(validation.PageWithEmptyPicturesProblem),
      PICTURE_CONNECTIVITY: count(validation.PictureConnectivityProblem),
      PICTURE_QUALITY: count(validation.PictureQualityProblem),
      TEXT_CROPPED: count(validation.TextOverflowProblem),
      WITHOUT_PICTURES: count(validation.PageWithoutPicturesProblem),
    };
  }

  updateProblems(): void {
    this.empty().removeClass("has-errors has-warnings");
    const counts = this.calculateProblems();
    const isMulti = (this.link.get()?.getComposition()?.countViews() ?? 0) > 1;
    this.appendProblem("elementError", counts.ELEMENT_ERROR, ERROR);
    if (counts.ALL_PAGES_EMPTY) {
      this.appendProblem(isMulti ? "allPagesEmpty" : "productEmpty", 1, WARNING);
      return;
    }
    const subject = isMulti ? "pages" : "product";
    this.appendProblem("pictureConnectivity", counts.PICTURE_CONNECTIVITY, ERROR);
    this.appendProblem("pictureQuality", counts.PICTURE_QUALITY, WARNING);
    this.appendProblem("emptyPages", counts.EMPTY_PAGES, WARNING);
    this.appendProblem(`${subject}WithoutPictures`, counts.WITHOUT_PICTURES, WARNING);
    this.appendProblem(`${subject}WithEmptyPictures`, counts.EMPTY_PICTURES, WARNING);
    this.appendProblem("textCropped", counts.TEXT_CROPPED, WARNING);
  }

  appendProblem(kind: string, count: number, type: nuvel.validation.ProblemType): void {
    if (count === 0) return;
    const name = type.toLowerCase();
    const line = new nuvel.ui.Component()
      .addClass(`problem problem-${kind} ${name}`)
      .setHTML(nuvel.message(`qem.composer.problemsSummary.${kind}`, count));
    this.addClass(`has-${name}s`)
      .getOrCreateChild("div", `${name}s`)
      .addClass("problem-container")
      .append(line);
  }
}
