import type { ResourceType } from "@/qem/resources/model/resource-info";
import type { CompositionPackages, ViewPage } from "../../composition";
import { ImageView } from "../../ui/image-view";
import type { Editor } from "../editor/editor";
import { EditorLink } from "../editor/editor-link";
import { isRecentlyUsedEnabled } from "../editor/recently-used";
import { distinct, mergePackages } from "./merge-packages";
import type { PackageSelector } from "./package-selector";
import { type BackgroundType, ResourceListItem } from "./resource-list-item";
import "./lists.css";

type Package = qem.resources.Package;

export interface ResourceKind {
  readonly type: ResourceType;
  /** Under which a drag carries the entry. */
  readonly contextKey: string;
  /** What a double tap does. */
  readonly mainAction: string;
  readonly recentlyUsedTextKey?: string;
  readonly backgroundType?: BackgroundType;
}

const DEFAULT_IMAGE_SIZE = 128;

/** The resources of one type that the selected package has for the editor's selected page. */
export abstract class ResourceList<
  Info extends qem.resources.ResourceInfo = qem.resources.ResourceInfo,
> extends nuvel.ui.List<Info> {
  static {
    nuvel.register(this, "qem.composer.ResourceList");
  }

  protected readonly actions = new Map<string, nuvel.ui.Action>();
  protected page: ViewPage | null = null;
  private packages: CompositionPackages | null = null;
  private selector: PackageSelector | null = null;
  private readonly link = new EditorLink(this, (editor) => [
    [editor.onPageSelectionChanged(), this.followPage],
    [editor.onSetComposition(), this.followComposition],
    [editor.onCustomLayoutSaved(), this.handleLayoutSaved],
    [editor.onElementSelectionChanged(), this.updateActions],
  ]);

  constructor(
    private readonly kind: ResourceKind,
    element?: HTMLElement | string | null,
  ) {
    super(element);
    this.setSelectionMode(nuvel.ui.SelectionMode.SINGLE);
    this.setDoubleTapEnabled(true);
    this.element.ariaLabel ??= nuvel.message(`qem.composer.resourceList.name.${kind.type}`);
    this.onItemDoubleTap().add((tap) => {
      this.setSelectedValues([tap.getItem()]);
      this.getAction(kind.mainAction).execute();
    });
    this.onDragDetect().add(this.startDrag, this);
    this.onSelectionChanged().add(this.updateActions, this);
    if (kind.recentlyUsedTextKey) {
      this.getOrCreateChild("div", "recently-used-empty-text").setText(
        nuvel.message(kind.recentlyUsedTextKey),
      );
      this.getOrCreateChild("div", "recently-used-empty-image");
    }
  }

  /** Reads the markup. Subclasses call it last, when they have their fields. */
  protected start(): void {
    this.setImageSize(Number(this.getData("imageSize", DEFAULT_IMAGE_SIZE)));
    this.setPackageSelector(nuvel.ui.get<PackageSelector>(this.getData("packageSelector")));
    this.setEditor(nuvel.ui.get<Editor>(this.getData("editor")));
    this.updateActions();
  }

  protected abstract requestImage(info: Info, size: number): nuvel.CachedImage;

  loadImage(info: Info): nuvel.CachedImage {
    return this.requestImage(info, this.getImageSize() * nuvel.ui.window.getDevicePixelRatio());
  }

  protected override createItemComponent(): ResourceListItem<Info> {
    return new ResourceListItem(this, this.kind.backgroundType);
  }

  getAction(name: string): nuvel.ui.Action {
    const action = this.actions.get(name);
    if (!action) throw new nuvel.IllegalArgumentError(`Unknown action: ${name}`);
    return action;
  }

  protected updateActions(): void {
    for (const action of this.actions.values()) action.update();
  }

  getEditor(): Editor | null {
    return this.link.get();
  }

  setEditor(editor: Editor | null): void {
    if (!this.link.set(editor)) return;
    this.followComposition();
    this.followPage();
  }

  private followPage(): void {
    const former = this.page;
    this.page = this.getEditor()?.getSelectedPage() ?? null;
    this.handlePageSelection(this.page, former);
    this.updateActions();
  }

  handlePageSelection(_page: ViewPage | null, _former: ViewPage | null): void {
    this.update();
  }

  private followComposition(): void {
    const composition = this.getEditor()?.getComposition();
    composition?.loadPackages().done(
      (packages) =>
        !this.isDestroyed() &&
        this.getEditor()?.getComposition() === composition &&
        this.setPackages(packages),
      (error) => console.warn("Unable to load the design resources:", error),
    );
  }

  getPackageSelector(): PackageSelector | null {
    return nuvel.isDestroyed(this.selector) ? null : this.selector;
  }

  setPackageSelector(selector: PackageSelector | null): void {
    this.getPackageSelector()?.onPackageSelectionChanged().remove(this.update, this);
    this.selector = selector;
    selector?.onPackageSelectionChanged().add(this.update, this);
    this.refresh();
  }

  getSelectedPackage(): Package | null {
    return this.getPackageSelector()?.getSelectedPackage() ?? null;
  }

  getPackages(): CompositionPackages | null {
    return this.packages;
  }

  setPackages(packages: CompositionPackages): void {
    const getLists = (each: CompositionPackages | null) =>
      each ? [each.getCustomPackage().onChanged(), each.getRecentlyUsedPackage().onChanged()] : [];
    const [formerCustom, formerRecent] = getLists(this.packages);
    formerCustom?.remove(this.refresh, this);
    formerRecent?.remove(this.update, this);
    this.packages = packages;
    const [custom, recent] = getLists(packages);
    custom.add(this.refresh, this);
    recent.add(this.update, this);
    this.refresh();
  }

  protected handleLayoutSaved(): void {
    this.refresh();
  }

  /** Fills the selector anew. */
  private refresh(): void {
    const { packages } = this;
    const selector = this.getPackageSelector();
    if (!packages || !selector) return;
    const offered = this.listPackages(packages);
    const wanted = [selector.getSelectedPackage(), packages.getSelectedPackage()];
    selector.setPackages(offered);
    selector.setSelectedPackage(
      wanted
        .map((each) => offered.find((other) => other.getUri() === each?.getUri()))
        .find(Boolean) ?? offered[0],
    );
    this.update();
  }

  private listPackages(packages: CompositionPackages): Package[] {
    const { type } = this.kind;
    const editor = this.getEditor();
    const hasResources = (each: Package) => each.getResources(type).length > 0;
    const offered = packages.getOptionalPackages().filter(hasResources);
    const custom = packages.getCustomPackage();
    const isForImports =
      type === qem.resources.ResourceType.PAGELAYOUT && editor?.isLayoutExportActive();
    if (editor?.isCustomLayoutAllowed() && (hasResources(custom) || isForImports))
      offered.push(custom);
    if (isRecentlyUsedEnabled()) offered.unshift(packages.getRecentlyUsedPackage());
    return [mergePackages(offered), ...offered];
  }

  update(): void {
    const selected = this.getSelectedPackage();
    const all = (this.page && selected?.getResources(this.kind.type)) ?? [];
    const resources = this.filterResources(all as readonly Info[]);
    const [shown, chosen] = [this.getValues(), this.getSelectedValue()];
    if (resources.length !== shown.length || resources.some((info, i) => info !== shown[i])) {
      this.setValues(resources);
      this.setSelectedValues(resources.filter((info) => info.getUri() === chosen?.getUri()));
    }
    this.toggleClass(
      "recently-used-empty",
      resources.length === 0 && selected instanceof qem.resources.RecentlyUsedPackage,
    );
    this.updateActions();
  }

  /** The entries to show, in their order. A resource may stand in several categories. */
  filterResources(resources: readonly Info[]): Info[] {
    return distinct(resources, (info) => info.getUri());
  }

  /** Pixels. */
  protected getDragSize(_info: Info, cell: nuvel.Dimension): nuvel.Dimension {
    return cell;
  }

  private startDrag(event: nuvel.ui.events.DragEvent): void {
    // By now the pointer may be on the next entry.
    const down = (
      event.getPointerEvent() as nuvel.ui.events.PointerMoveEvent
    ).getPointerDownEvent();
    const index = this.getIndexAtPointer(down ?? event);
    const info = this.getValue(index);
    if (!info) return;
    this.setSelectedIndex(index);
    const image = this.loadImage(info);
    const size = this.getDragSize(info, this.getIndexBounds(index).getSize());
    const visual = new nuvel.ui.Component()
      .addClass("qem-composer-layoutlist-drag-visual")
      .setSize(size.getWidth(), size.getHeight());
    new ImageView(visual).setImage(image);
    const drag = event.getDragContext() as nuvel.ui.NuvelDragContext;
    drag.setData(this.kind.contextKey, info).setData("qem.thumbnail.size", size);
    drag
      .setVisual(visual)
      .setVisualOffset(new nuvel.Point(-size.getWidth() / 2, -size.getHeight() / 2));
    drag
      .onChange()
      .add(() =>
        visual.toggleClass(
          "accepted",
          drag.getAcceptedTransferModes() !== nuvel.ui.TransferMode.NONE,
        ),
      );
    drag.start();
    nuvel.ui.events.Event.PREVENT_AND_STOP(event);
  }
}
