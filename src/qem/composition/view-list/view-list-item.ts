/*
 * Shows one view of a list as a caption, a preview and marks for its problems. Each update asks
 * the list for the view's image, and if that is another one than before, the entry drops the old
 * image, follows the new one while it loads and draws what there is so far.
 */
import type { View } from "../model/view";
import type { ViewList } from "./view-list";

export class ViewListItem extends nuvel.ui.ListItem<View> {
  static {
    nuvel.register(this, "qem.composition.ViewListItem");
  }

  private readonly imageElement = this.getOrCreateChild("div", "image").element;
  private readonly label = this.getOrCreateChild("div", "label");
  private image: nuvel.CachedImage | null = null;

  constructor(private readonly viewList: ViewList) {
    super(viewList);
  }

  override update(view: View, selected: boolean): void {
    this.label.setText(view.getCaption());
    const { hasErrors, hasWarnings } = this.checkProblems(view);
    this.toggleClass("warning", hasWarnings).toggleClass("error", hasErrors);
    this.toggleClass("selected", selected);

    const image = this.viewList.loadImage(view);
    if (image !== this.image) {
      // The listener goes before the cancelling, so that nothing the old image still reports can
      // be drawn over the new one.
      this.image?.onUpdate().remove(this.drawImage, this);
      // A preview of a state that is gone needn't be drawn any more.
      this.image?.cancel();
      this.image = image;
      if (image.isLoading()) image.onUpdate().add(this.drawImage, this);
      this.drawImage(image);
    }
    // A priority above zero stays as it is, so repeated updates don't rank the image anew.
    if (image.getPriority() <= 0)
      image.setPriority(this.viewList.getIndexPriority(this.getIndex()));
  }

  /** A copy, since two lists may show the same cached image. */
  private drawImage(cached: nuvel.CachedImage): void {
    const image = cached.getImage() as HTMLImageElement | null;
    const copy = image && Object.assign(new Image(), { src: image.src, alt: "", draggable: false });
    this.imageElement.replaceChildren(copy ?? "");
    this.toggleClass("loading", !image && cached.isLoading());
  }

  checkProblems(view: View): { hasErrors: boolean; hasWarnings: boolean } {
    const problems = view
      .getPages()
      .flatMap((page) => page.getValidator().getProblems(true))
      .filter((problem) => this.viewList.isProblemShown(problem));
    const hasErrors = problems.some((problem) => problem.isError());
    // Errors hide warnings: one error and two warnings give hasErrors alone, so the entry never
    // bears both marks.
    return { hasErrors, hasWarnings: !hasErrors && problems.length > 0 };
  }
}
