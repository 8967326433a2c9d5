import { defer, mergeMap, Observable, switchMap } from "rxjs";
import { HybridPicture } from "@/picture/HybridPicture";
import { LegacyPicture, toOlderDimension } from "@/picture/LegacyPicture";
import type { Picture } from "@/picture/Picture";
import { QemPicture } from "@/picture/QemPicture";
import { IllegalStateError } from "@/zirca/errors";
import { KeptResult } from "@/zirca/KeptResult";
import { type Signal, signal } from "@/zirca/Signal";
import { commit } from "@/zirca/undo/TransactionManager";
import { waitForFrame } from "@/zirca-ui/waitForFrame";
import type { Composition } from "../composition/Composition";
import { AutomaticCompositionChange } from "../composition/conversion";
import { loadDefaultFont, loadFonts } from "../composition/fonts";
import type { PictureElement } from "../composition/PictureElement";
import type { Options } from "../definition/optionMappings";
import { ProjectSettings } from "../definition/ProjectSettings";
import { clearProductDefinitions, getProductDefinition } from "../definition/productDefinition";
import { pointToLocalFiles, pointToPublishedFiles } from "./definitionLocation";
import { Project, type ProjectJSON } from "./Project";

/** Which versions of a picture the production needs. */
export const ImageEnhancement = {
  ORIGINAL: "ORIGINAL",
  ENHANCE: "ENHANCE",
  ENHANCE_AND_KEEP_ORIGINAL: "ENHANCE_AND_KEEP_ORIGINAL",
} as const;
export type ImageEnhancement = keyof typeof ImageEnhancement;

type CartItemRecord = ReturnType<qem.cart.CartItem["toObject"]>;

export interface CompositionCartItemJSON extends CartItemRecord {
  readonly project?: ProjectJSON;
  readonly pictureIds?: readonly string[];
  readonly imageEnhancementByPictureId?: Readonly<Record<string, ImageEnhancement>>;
  readonly thumbnailDataUrl?: string | null;
  readonly storageProjectName?: string | null;
  /** The server keeps the project under the item's id. */
  readonly loadable?: boolean;
}

type Option = qem.portfolio.ProductOption | string;
type OptionValue = qem.portfolio.ProductOptionValue | string;

/** Pixels of the longer side. */
const THUMBNAIL_SIZE = 256;
/** Earlier than any modification time, even that of an untouched design. */
const OUTDATED = -1;

/** The cart item of the newer editors' products. It keeps its options and its design in step. */
export class CompositionCartItem extends qem.cart.CartItem {
  @signal readonly onOptionChange!: Signal<CompositionCartItem>;
  /** The new options have no designable cover, and the old one wasn't empty. */
  @signal readonly onCoverContentRemoved!: Signal<CompositionCartItem>;

  private project: Project | null = null;
  private readonly projectLoad = new KeptResult(() => this.enqueue(() => this.loadProject()));
  private readonly fontLoad = new KeptResult(() => this.loadFonts());
  /** Settles when the last load or change of options that was asked for is over; null while none runs. */
  private queue: Promise<void> | null = null;
  /** The time of the last change that the thumbnail shows. */
  private thumbnailLastModified = 0;
  private thumbnailSize = THUMBNAIL_SIZE;

  constructor(
    id: number,
    product: qem.portfolio.Product,
    quantity = 1,
    options?: Options | null,
    project?: Project | null,
    private thumbnailDataUrl: string | null = null,
    private readonly loadable = false,
    private storageProjectName: string | null = null,
    private storageProject: qem.project.Project | null = null,
  ) {
    super(id, product, quantity, options);
    if (project) this.setProject(project);
    this.on("optionChanged", () => this.onOptionChange.emit(this));
  }

  static fromJSON(json: CompositionCartItemJSON): CompositionCartItem {
    const { id, productId, groupId, quantity, options, project } = json;
    const product = qem.portfolio.portfolio.getProductWithFallbackToGroupIdAndOptions(
      productId,
      groupId ?? null,
      options,
    );
    if (project) pointToLocalFiles(project.productDefinition);
    return new CompositionCartItem(
      id,
      product,
      quantity,
      options,
      project && Project.fromJSON(project),
      json.thumbnailDataUrl,
      json.loadable,
      json.storageProjectName,
    );
  }

  toJSON(): CompositionCartItemJSON {
    const { thumbnailDataUrl, storageProjectName } = this;
    const project = this.project?.toJSON();
    if (project) pointToPublishedFiles(project.productDefinition);
    return {
      ...super.toObject(),
      ...(project && {
        project,
        pictureIds: this.getPictureIds(),
        imageEnhancementByPictureId: this.getImageEnhancements(),
      }),
      ...(thumbnailDataUrl && { thumbnailDataUrl }),
      ...(storageProjectName && { storageProjectName }),
    };
  }

  override toObject(): CompositionCartItemJSON {
    return this.toJSON();
  }

  override clone(): CompositionCartItem {
    const copy = new CompositionCartItem(
      this.getId(),
      this.product,
      this.getQuantity(),
      this.options,
      this.project?.clone(true),
      this.thumbnailDataUrl,
      this.loadable,
      this.storageProjectName,
    );
    if (this.thumbnailLastModified === OUTDATED) copy.thumbnailLastModified = OUTDATED;
    if (this.storageProject) copy.setStorageProject(this.storageProject.copyFor(copy));
    return copy;
  }

  setProject(project: Project): void {
    if (this.project) throw new IllegalStateError("Project already set");
    this.project = project;
    project.onChange.connect(() => {
      // The conversion of an untouched design leaves its modification time at 0, but it looks different.
      this.thumbnailLastModified = OUTDATED;
      this.restoreOptions(project.getOptions());
    });
  }

  /** Loads or creates the project on first use, with its fonts: without them it can't be laid out. */
  async getProject(): Promise<Project> {
    // The design follows new options late, and must not be ordered with them before.
    while (this.queue) await this.queue;
    const [project] = await Promise.all([
      this.project ?? this.projectLoad.get(),
      this.fontLoad.get(),
    ]);
    return project;
  }

  private async loadFonts(): Promise<void> {
    const defaultFont = loadDefaultFont();
    const project = this.project ?? (await this.projectLoad.get());
    await Promise.all([defaultFont, loadFonts(project.getComposition())]);
  }

  private async loadProject(): Promise<Project> {
    const project = this.loadable
      ? Project.fromJSON(await qem.get<ProjectJSON>(qem.core.paths.cart.project(this.getId())))
      : Project.create(
          await getProductDefinition(this.getProductDefinitionId()),
          new ProjectSettings(this.options),
        );
    this.setProject(project);
    project.resetLastModified();
    return project;
  }

  override getProductDefinitionId(): string {
    const id = super.getProductDefinitionId();
    return this.product.hasTag(qem.portfolio.ProductTag.TENZO_PRODUCT) ? id : `dev/${id}`;
  }

  override setOptions(options: Options): Promise<void> {
    return this.changeOptions(() => super.setOptions(options), true);
  }

  override setOptionValue(option: Option, value: OptionValue): Promise<void> {
    return this.setOptionValueAndCommitIfRequested(option, value, true);
  }

  /** The conversion stays in the open transaction, from which it can be rolled back. */
  setOptionValueWithoutCommit(option: Option, value: OptionValue): Promise<void> {
    return this.setOptionValueAndCommitIfRequested(option, value, false);
  }

  setOptionValueAndCommitIfRequested(
    option: Option,
    value: OptionValue,
    shouldCommit: boolean,
  ): Promise<void> {
    return this.changeOptions(() => super.setOptionValue(option, value), shouldCommit);
  }

  /** Rebuilds the project for the current options. */
  convertProject(shouldCommit = true): Promise<void> {
    return this.enqueue(() => this.convert(shouldCommit));
  }

  private changeOptions(change: () => void, shouldCommit: boolean): Promise<void> {
    const run = async () => {
      const before = this.getOptions();
      try {
        change();
        await this.convert(shouldCommit);
      } catch (error) {
        this.restoreOptions(before);
        throw error;
      }
    };
    // An item without a design has nothing to wait for: its options are set before the call returns.
    return this.project || this.queue ? this.enqueue(run) : run();
  }

  private async convert(shouldCommit: boolean): Promise<void> {
    const { project } = this;
    if (!project) return;
    // Taken together with the definition's id, since an undo may change the options meanwhile.
    const options = this.getOptions();
    const definition = await getProductDefinition(this.getProductDefinitionId());
    await loadFonts(project.getComposition());
    // All pages of a large book are laid out anew, and the press must show its effect before.
    await waitForFrame();
    const changes = project.convert(definition, project.getSettings().setOptions(options));
    if (shouldCommit) commit(project);
    if (changes.includes(AutomaticCompositionChange.COVER_CONTENT_REMOVED))
      this.onCoverContentRemoved.emit(this);
  }

  /** One job at a time, so that a late answer can't undo a later choice. An idle item starts at once. */
  private async enqueue<T>(job: () => Promise<T>): Promise<T> {
    const earlier = this.queue;
    let finish = () => {};
    const own = new Promise<void>((resolve) => {
      finish = resolve;
    });
    this.queue = own;
    try {
      if (earlier) await earlier;
      return await job();
    } finally {
      if (this.queue === own) this.queue = null;
      finish();
    }
  }

  override getPictures(): LegacyPicture[] {
    const pictures = this.project?.getComposition().getPictures() ?? [];
    return pictures.map((picture) => new LegacyPicture(picture));
  }

  override getUploadedCopies(): ReturnType<qem.cart.CartItem["getUploadedCopies"]> {
    return this.getPictureElements().flatMap((element) => {
      const picture = element.getPicture();
      if (!(picture instanceof HybridPicture)) return [];
      return [{ id: picture.getId(), forget: () => picture.replace(picture.getLocalPicture()) }];
    });
  }

  /** Copies of one item hold its uploaded photos as objects of their own. */
  override sharePictures(known: Map<string, unknown>): void {
    for (const element of this.getPictureElements()) {
      const picture = element.getPicture();
      if (!(picture instanceof HybridPicture)) continue;
      const first = known.get(picture.getId());
      if (!first) known.set(picture.getId(), picture);
      else if (first !== picture && first instanceof HybridPicture) picture.replace(first);
    }
  }

  /** Photos of which only the server's copy was left, which may be too small, are shown and sent from these files again. */
  takeFiles(files: readonly Picture[]): void {
    for (const element of this.getPictureElements()) {
      const copy = element.getPicture();
      const file = files.find((each) => each.getId() === copy?.getLocalId());
      if (file && copy instanceof QemPicture) copy.replace(new HybridPicture(file, copy));
    }
  }

  getPictureElements(): PictureElement[] {
    return this.project?.getComposition().getPictureElements() ?? [];
  }

  getPictureIds(): string[] {
    return this.getPictures().map((picture) => picture.getId());
  }

  getPictureById(id: string): LegacyPicture | null {
    const picture = this.project?.getComposition().getPictureById(id);
    return picture ? new LegacyPicture(picture) : null;
  }

  getImageEnhancements(): Record<string, ImageEnhancement> {
    const enhancements = new Map<string, ImageEnhancement>();
    for (const element of this.getPictureElements()) {
      const id = element.getPicture()?.getId();
      if (id === undefined) continue;
      const wanted = element.isEnhanceEffective()
        ? ImageEnhancement.ENHANCE
        : ImageEnhancement.ORIGINAL;
      const known = enhancements.get(id) ?? wanted;
      enhancements.set(id, known === wanted ? wanted : ImageEnhancement.ENHANCE_AND_KEEP_ORIGINAL);
    }
    return Object.fromEntries(enhancements);
  }

  /** Any format is offered: before the order the editor's own check tells of photos that are too small for it. */
  override getMaxScale(): number {
    return Number.POSITIVE_INFINITY;
  }

  protected override getPrintedPictures(): ReturnType<qem.cart.CartItem["getPrintedPictures"]> {
    return this.getPictureElements().flatMap((element) => {
      const picture = element.getPicture();
      if (!picture) return [];
      return {
        picture: new LegacyPicture(picture),
        part: toOlderDimension(element.getEffectiveCroppingInPixels().getSize()),
        area: toOlderDimension(element.getPictureArea()),
        page: toOlderDimension(element.getPage()),
      };
    });
  }

  /** Pixels per millimetre. */
  getPrintResolution(): number {
    return (this.getProductResolution() * this.getProductCoefficient()) / 1000;
  }

  observePrintResolution(): Observable<number> {
    return new Observable((subscriber) => {
      const emit = () => subscriber.next(this.getPrintResolution());
      emit();
      return this.onOptionChange.subscribe(emit);
    });
  }

  observeProject(): Observable<Project> {
    return defer(() => this.getProject());
  }

  observeComposition(): Observable<Composition> {
    return this.observeProject().pipe(switchMap((project) => project.observeComposition()));
  }

  observeCompositionContent(): Observable<Composition> {
    return this.observeComposition().pipe(mergeMap((composition) => composition.observeContent()));
  }

  /** Draws the thumbnail unless it is up to date and at least this many pixels long. */
  async updateThumbnail(size = THUMBNAIL_SIZE): Promise<void> {
    const { project } = this;
    if (!project) return;
    const isCurrent = this.thumbnailLastModified >= project.getLastModified();
    if (this.thumbnailDataUrl && isCurrent && this.thumbnailSize >= size) return;

    this.thumbnailDataUrl = null;
    const viewModels = project.getViewModels();
    if (!viewModels.has("preview")) return;
    // Before the drawing, which may miss what is changed meanwhile.
    this.thumbnailLastModified = project.getLastModified();
    const [view] = viewModels.getFirst("preview").getViews();
    const { ViewImageLoader } = await import("../rendering/image/ViewImageLoader");
    const image = await ViewImageLoader.loadImage(view, {
      size,
      type: "image/png",
      noImageBitmap: true,
    });
    this.thumbnailDataUrl = image.src;
    this.thumbnailSize = size;
    if (ViewImageLoader.isFlawed(image)) this.thumbnailLastModified = OUTDATED;
  }

  getThumbnailDataUrl(): string | null {
    return this.thumbnailDataUrl;
  }

  getStorageProject(): qem.project.Project | null {
    return this.storageProject;
  }

  setStorageProject(storageProject: qem.project.Project | null): void {
    this.storageProject = storageProject;
    this.storageProjectName = storageProject?.getName() ?? null;
  }

  getProjectName(): string | null {
    return this.storageProjectName;
  }

  setProjectName(name: string | null): void {
    this.storageProjectName = name;
  }
}

qem.cart.CartItem.register((record, product) =>
  product.hasTag(qem.portfolio.ProductTag.TENZO_PRODUCT)
    ? CompositionCartItem.fromJSON({ ...record, loadable: true })
    : null,
);
qem.update.onDataRenewed.add(clearProductDefinitions);
