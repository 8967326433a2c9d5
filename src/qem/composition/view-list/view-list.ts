/*
 * Keeps a list of previews in step with a composition and with the view that a provider shows. A
 * composition provider hands in the composition, whose views become the entries; its view and
 * validator events then schedule an update of them all. Selection runs both ways: the provider's
 * view is selected here, and an entry selected here is set as the provider's view, with guards
 * against echoes. Entries call back into the list for their images and to learn which problems
 * count.
 */
import { isIgnored, PageProblem, PictureProblem } from "../checks/problems";
import type { Composition } from "../model/composition";
import type { View } from "../model/view";
import { ViewImageLoader } from "./view-image-loader";
import { ViewListItem } from "./view-list-item";
import "./view-list.css";

export interface CompositionProvider {
  getComposition(): Composition | null;
  onSetComposition(): nuvel.ListenerList<Composition | null>;
}

export interface ViewProvider {
  getView(): View | null;
  setView(view: View): unknown;
  onSetView(): nuvel.ListenerList<View | null>;
}

const DEFAULT_IMAGE_SIZE = 128;
/** Milliseconds for which a gesture's changes gather before the previews follow. */
const UPDATE_DELAY = 150;

/** Small previews of all views of a composition, marked with their problems. */
export class ViewList extends nuvel.ui.List<View> {
  static {
    nuvel.register(this, "qem.composition.ViewList");
  }

  private readonly loader = new ViewImageLoader();
  /**
   * The image last handed out for each view, kept so that its picture can bridge the wait for the
   * next one.
   */
  private readonly images = new Map<View, nuvel.CachedImage>();
  private composition: Composition | null = null;
  private compositionProvider: CompositionProvider | null = null;
  private viewProvider: ViewProvider | null = null;
  private previewSize = Number(this.getData("imageSize", DEFAULT_IMAGE_SIZE));
  /**
   * Picture problems show unless the data says otherwise, while page problems show only if it says
   * "true".
   */
  private showPictureProblems = this.getData("showPictureProblems", "true") === "true";
  private showPageProblems = this.getData("showPageProblems") === "true";
  private isRebuilding = false;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setSelectionMode(nuvel.ui.SelectionMode.FORCED_SINGLE);
    this.loader.setImageType(this.getData("imageType"));
    this.loader.setImageQuality(Number(this.getData("imageQuality", 0)));
    this.loader.setImageBackground(this.getData("imageBackground", "#fff"));
    this.loader.setShowPlaceholders(this.getData("hidePlaceholders") !== "true");
    // One "provider" entry serves both roles and wins over the separate keys.
    const find = (key: string): unknown =>
      nuvel.ui.get(this.getData("provider") ?? this.getData(key));
    // Setting a composition may already make entries ask for images, so the loader has got its
    // settings above. The selection handler is added only after both providers are in place.
    this.setCompositionProvider(find("compositionProvider") as CompositionProvider | null);
    this.setViewProvider(find("viewProvider") as ViewProvider | null);
    this.onSelectionChanged().add(this.handleSelection, this);
    // The selected entry stays in sight when a tablet is turned.
    this.onResize().add(this.selectProvidedView, this);
    // Dragging over an entry selects it, and by way of handleSelection the provider turns to that
    // view during the drag.
    this.onDragOver().add((drag) => {
      const index = this.getIndexAtPointer(drag);
      if (index >= 0) this.setSelectedIndex(index);
    });
  }

  protected override createItemComponent(): ViewListItem {
    return new ViewListItem(this);
  }

  onSetComposition(): nuvel.ListenerList<Composition | null> {
    return nuvel.listOf(this, "onSetComposition");
  }

  getComposition(): Composition | null {
    return this.composition;
  }

  setComposition(composition: Composition | null): this {
    // Without this, a provider that reports the same composition again would have all entries
    // rebuilt.
    if (composition === this.composition) return this;
    this.composition?.onViewChanged().remove(this.scheduleUpdate, this);
    this.composition?.getValidator().onChanged().remove(this.scheduleUpdate, this);
    this.composition = composition;
    composition?.onViewChanged().add(this.scheduleUpdate, this);
    composition?.getValidator().onChanged().add(this.scheduleUpdate, this);
    const views = composition?.getViews() ?? [];
    // An empty list, or one without a composition, gets neither class.
    this.toggleClass("multi-view", views.length > 1).toggleClass("single-view", views.length === 1);
    this.images.clear();
    // The first entry selects itself, which must not turn the provider's pages.
    this.isRebuilding = true;
    this.setValues(views);
    this.isRebuilding = false;
    // If the provider has no view among the new entries, the selection stays as the rebuilding
    // left it, and the provider isn't told.
    this.selectProvidedView();
    nuvel.queue(this.fitItems, this);
    // The list offers the same two methods as a CompositionProvider, so it can serve as one; its
    // listeners hear of the composition when the entries are already there.
    this.onSetComposition().trigger(composition);
    return this;
  }

  setCompositionProvider(provider: CompositionProvider | null): void {
    const old = this.compositionProvider;
    if (old && !nuvel.isDestroyed(old)) old.onSetComposition().remove(this.setComposition, this);
    this.compositionProvider = provider;
    provider?.onSetComposition().add(this.setComposition, this);
    // The provider may have got its composition before the listener was added, so the present one
    // is fetched at once. Without a provider the list becomes empty.
    this.setComposition(provider?.getComposition() ?? null);
  }

  setViewProvider(provider: ViewProvider | null): void {
    const old = this.viewProvider;
    if (old && !nuvel.isDestroyed(old)) old.onSetView().remove(this.selectProvidedView, this);
    this.viewProvider = provider;
    provider?.onSetView().add(this.selectProvidedView, this);
    this.selectProvidedView();
  }

  private selectProvidedView(): void {
    const view = this.viewProvider?.getView();
    const index = view ? this.getValues().indexOf(view) : -1;
    // The provider may show no view, or one that isn't in this list; then the selection is left
    // alone.
    if (index < 0) return;
    this.setSelectedIndex(index);
    this.scrollIndexIntoView(index);
  }

  private handleSelection(): void {
    const view = this.getSelectedValue();
    // When the provider turns to a view, selectProvidedView selects its entry and this handler may
    // run; the view is then the provider's own already, and the circle ends here.
    if (view && !this.isRebuilding && view !== this.viewProvider?.getView()) {
      this.viewProvider?.setView(view);
    }
  }

  private scheduleUpdate(): void {
    nuvel.queueFor(UPDATE_DELAY, this.updateAll, this);
  }

  /** All entries get the box of the largest view, and room for what the style sheet puts around it. */
  private fitItems(): void {
    // The call was queued, and the composition may have been taken away since.
    if (!this.composition) return;
    // Border and padding come from the style sheet, so they are measured on a hidden entry that is
    // in the list just for that moment.
    const sample = this.createItemComponent();
    this.append(sample.hide());
    const around = sample.getBorderWidth().add(sample.getPadding());
    sample.remove().destroy();
    const box = this.composition.getMaxViewSize().contain(this.previewSize, this.previewSize);
    const frame = new nuvel.Dimension(around.getHorizontal(), around.getVertical());
    this.setMaxItemSize(box.getSize().add(frame));
    // Entries of another size lie elsewhere, so the selected one is scrolled into sight again, and
    // the update then asks for previews that suit the present size.
    this.selectProvidedView();
    this.updateAll();
  }

  override getImageSize(): number {
    return this.previewSize;
  }

  override setImageSize(size: number): void {
    this.previewSize = size;
    nuvel.queue(this.fitItems, this);
  }

  setShowPlaceholders(show: boolean): void {
    this.loader.setShowPlaceholders(show);
    // The setting is part of the image id, so the update gets other images and needn't clear any
    // cache.
    this.updateAll();
  }

  setShowPictureProblems(show: boolean): void {
    this.showPictureProblems = show;
    this.updateAll();
  }

  setShowPageProblems(show: boolean): void {
    this.showPageProblems = show;
    this.updateAll();
  }

  isProblemShown(problem: nuvel.validation.Problem): boolean {
    if (problem instanceof PictureProblem) return this.showPictureProblems;
    // Problems that belong to neither class are shown whatever the two switches say.
    if (!(problem instanceof PageProblem)) return true;
    return this.showPageProblems && !isIgnored(problem);
  }

  /** The view's former preview stands in until the new one is drawn. */
  loadImage(view: View): nuvel.CachedImage {
    // In device pixels: a preview size of 128 on a screen with a ratio of 2 asks for 256.
    const size = this.previewSize * nuvel.ui.window.getDevicePixelRatio();
    const image = this.loader.loadImage(view, size, qem.imageCache);
    // Read before the map takes the new image, which would otherwise be found here as its own
    // predecessor.
    const former = this.images.get(view)?.getImage();
    if (former && !image.isReady()) image.setAlternateImage(former);
    this.images.set(view, image);
    return image;
  }
}
