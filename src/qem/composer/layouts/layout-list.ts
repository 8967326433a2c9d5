import deleteIcon from "lucide-static/icons/trash.svg?raw";
import type { ViewPage } from "../../composition";
import { PageLayoutImageLoader } from "../../composition/rendering/preview-image-loaders";
import { ApplyLayoutAction, DeleteLayoutAction } from "../actions/list-actions";
import { OneTimeDialog } from "../dialogs";
import { createIconButton } from "../icon-button";
import { ResourceList } from "../lists/resource-list";
import { ExportLayoutsAction } from "./exchange/export-actions";
import { ImportLayoutsAction } from "./exchange/import-layouts-action";
import {
  ALL,
  type CountRange,
  computeRanges,
  findBestRange,
  getRangeLabel,
} from "./picture-count-ranges";

type LayoutInfo = qem.resources.PageLayoutInfo;

export interface Grouping {
  readonly ranges: readonly string[];
  /** Of the range to show as chosen. */
  readonly index: number;
}

const DELETE_KEY = "qem.composer.deleteLayoutDialog";
/** Millimetres by which a layout may differ from its page. */
const SIZE_TOLERANCE = 1;

/** Whether the same layouts suit both pages. */
function areAlike(a: ViewPage, b: ViewPage): boolean {
  const describe = (viewPage: ViewPage) => {
    const page = viewPage.getPage();
    return [page.getOriginalSize(), page.getTags(), viewPage.getBleedInsets(), viewPage.isLeft()];
  };
  return nuvel.deepEquals(describe(a), describe(b));
}

function suits(info: LayoutInfo, viewPage: ViewPage): boolean {
  const page = viewPage.getPage();
  if (info.isChained()) return info.isChainHead() && viewPage.isApplyLayoutAllowed(info);
  const [own, wanted] = [info.getSize(), page.getOriginalSize()];
  // Custom layouts are kept across products. A cover's width goes with its spine, to which a layout is fitted.
  const hasSize =
    !(info instanceof qem.resources.CustomPageLayoutInfo) ||
    (nuvel.math.equals(SIZE_TOLERANCE, own.getHeight(), wanted.getHeight()) &&
      (page.isCover() || nuvel.math.equals(SIZE_TOLERANCE, own.getWidth(), wanted.getWidth())));
  return (
    hasSize &&
    viewPage.isApplyLayoutAllowed(info) &&
    info.getTags().includes("cover") === page.isCover()
  );
}

/** The layouts that suit the selected page, with a filter by their number of pictures. */
export class LayoutList extends ResourceList<LayoutInfo> {
  static {
    nuvel.register(this, "qem.composer.LayoutList");
  }

  static readonly computeRanges = computeRanges;

  private readonly loader = new PageLayoutImageLoader();
  private readonly deleteButton = createIconButton(
    deleteIcon,
    "qem-composer-layoutlist-deletebutton",
    nuvel.message("qem.composer.actions.deleteLayout"),
  );
  private resourcesBeforeCountFiltering: readonly LayoutInfo[] = [];
  private ranges: readonly CountRange[] = [];
  /** As chosen. Another page may have no layouts for it. */
  private currentRange = ALL;

  constructor(element?: HTMLElement | string | null) {
    super(
      {
        type: qem.resources.ResourceType.PAGELAYOUT,
        contextKey: "qem.pageLayoutInfo",
        mainAction: "applyLayout",
        recentlyUsedTextKey: "qem.composer.layoutList.recentlyUsedEmptyText",
      },
      element,
    );
    this.loader.setImageType(this.getData("imageType"));
    this.loader.setImageQuality(Number(this.getData("imageQuality", 0)));
    this.actions.set("applyLayout", new ApplyLayoutAction(this));
    this.actions.set("deleteLayout", new DeleteLayoutAction(this));
    this.actions.set("exportLayouts", new ExportLayoutsAction(this));
    this.actions.set("importLayouts", new ImportLayoutsAction(this));
    this.append(this.deleteButton);
    this.deleteButton.onPointerDown().add((down) => down.stopPropagation());
    this.deleteButton.onTrigger().add(this.confirmDeletion, this);
    this.start();
  }

  onGroupingChange(): nuvel.ListenerList<Grouping> {
    return nuvel.listOf(this, "onGroupingChange");
  }

  onEditorPageChange(): nuvel.ListenerList<this> {
    return nuvel.listOf(this, "onEditorPageChange");
  }

  protected override requestImage(info: LayoutInfo, size: number): nuvel.CachedImage {
    return this.loader.loadImage(info, size, qem.imageCache);
  }

  /** Null unless it is the selected package. */
  getCustomPackage(): qem.resources.CustomPackage | null {
    const selected = this.getSelectedPackage();
    return selected instanceof qem.resources.CustomPackage ? selected : null;
  }

  protected override handleLayoutSaved(): void {
    super.handleLayoutSaved();
    const selector = this.getPackageSelector();
    const custom = selector
      ?.getPackages()
      .find((each) => each instanceof qem.resources.CustomPackage);
    if (custom) selector?.setSelectedPackage(custom);
  }

  override handlePageSelection(page: ViewPage | null, former: ViewPage | null): void {
    this.onEditorPageChange().trigger(this);
    if (page && former && areAlike(page, former)) return;
    this.fitItems();
    this.update();
  }

  override setImageSize(size: number): void {
    super.setImageSize(size);
    this.fitItems();
  }

  private fitItems(): void {
    const size = this.getImageSize();
    if (this.page)
      this.setMaxItemSize(this.page.getPage().getOriginalSize().contain(size, size).getSize());
  }

  override filterResources(resources: readonly LayoutInfo[]): LayoutInfo[] {
    const { page } = this;
    const suitable = super.filterResources(resources).filter((info) => page && suits(info, page));
    this.resourcesBeforeCountFiltering = suitable;
    const { ranges, index } = this.groupByCount();
    const [low, high] = ranges[index];
    const getRank = (info: LayoutInfo) => (info.isChained() ? -1 : info.getPictureAreaCount());
    return suitable
      .filter((info) => info.getPictureAreaCount() >= low && info.getPictureAreaCount() <= high)
      .sort((a, b) => getRank(a) - getRank(b));
  }

  override update(): void {
    super.update();
    this.updatePictureCounts();
  }

  /** The ranges to offer, and the index of the one that filters. */
  private groupByCount(): { ranges: readonly CountRange[]; index: number } {
    const counts = this.resourcesBeforeCountFiltering.map((info) => info.getPictureAreaCount());
    const histogram = new Array<number>(Math.max(-1, ...counts) + 1).fill(0);
    for (const count of counts) histogram[count]++;
    const ranges = computeRanges(histogram);
    return { ranges, index: findBestRange(ranges, this.currentRange) };
  }

  updatePictureCounts(): void {
    const { ranges, index } = this.groupByCount();
    if (ranges === this.ranges) return;
    this.ranges = ranges;
    this.onGroupingChange().trigger({ ranges: ranges.map(getRangeLabel), index });
  }

  setCurrentPictureCountRangeIndex(index: number): void {
    const range = this.ranges[index];
    if (!range || nuvel.equals(range, this.currentRange)) return;
    this.currentRange = range;
    this.update();
  }

  /** The delete button lies in the corner of the selected entry. */
  protected override updateActions(): void {
    super.updateActions();
    const isShown = this.getAction("deleteLayout").isEnabled();
    this.deleteButton.element.style.display = isShown ? "" : "none";
    if (!isShown) return;
    const { x, y, width } = this.getIndexBounds(this.getSelectedIndex()).toObject();
    this.deleteButton.setXY(x + width, y);
  }

  private confirmDeletion(): void {
    const count = this.getSelectionCount();
    new OneTimeDialog(`${DELETE_KEY}.title`)
      .addClass("qem-composer-layoutlist-deleteconfirm")
      .addText(
        nuvel.message(count === 1 ? `${DELETE_KEY}.text` : `${DELETE_KEY}.text.multiple`, count),
      )
      .addChoice(`${DELETE_KEY}.button.cancel`, "")
      .addChoice(
        `${DELETE_KEY}.button.ok`,
        "qem-composer-layoutlist-deleteconfirm-deletebutton main",
        () => this.getAction("deleteLayout").execute(),
      )
      .closeWith(this)
      .open();
  }
}
