/*
 * Lists a service's projects and finds a preview for each. `setProjectService` moves the listeners
 * to the new service and starts `updateList`, which also runs at each of the service's events.
 * Tiles ask for their preview through `getImageUrl`; the first request starts a search in the
 * background, and `updateAll` makes the tiles ask again when it ends. The previews found are kept
 * by project id until the next successful listing.
 */
import { ProjectListItem } from "./project-list-item";
import "./project-list.css";

type Descriptor = qem.project.ProjectDescriptor;
type Service = qem.project.ProjectService;

/** The projects of one service, the latest first. It follows the service's changes. */
export class ProjectList extends nuvel.ui.List<Descriptor> {
  static {
    nuvel.register(this, "qem.project.ProjectList");
  }

  private projectService: Service | null = null;
  /**
   * No entry means that nobody has asked yet; null means that the search is running or found
   * nothing.
   */
  private readonly imageUrls = new Map<string, string | null>();
  /** Counts the listings, so that a late answer can't replace a newer one. */
  private listing = 0;

  onProjectsLoaded(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onProjectsLoaded");
  }

  onLoadFailed(): nuvel.ListenerList<unknown> {
    return nuvel.listOf(this, "onLoadFailed");
  }

  setProjectService(service: Service | null): void {
    if (service === this.projectService) return;
    this.follow(service);
    this.updateList();
  }

  async updateList(): Promise<void> {
    const listing = ++this.listing;
    const isWanted = () => !this.isDestroyed() && listing === this.listing;
    try {
      // Without a service the list becomes empty, and `onProjectsLoaded` is still triggered.
      const descriptors = (await this.projectService?.findProjects()) ?? [];
      if (!isWanted()) return;
      // A project that was saved again has another preview.
      this.imageUrls.clear();
      // The greater time comes first: 300 against 100 gives -200. The previews are cleared before
      // this, so that the tiles search anew.
      this.setValues(descriptors.sort((a, b) => b.getLastModified() - a.getLastModified()));
      this.onProjectsLoaded().trigger(null);
    } catch (error) {
      console.warn("The projects could not be listed:", error);
      // The failure of an outdated listing is logged but not reported.
      if (isWanted()) this.onLoadFailed().trigger(error);
    }
  }

  override destroy(): void {
    this.follow(null);
    super.destroy();
  }

  protected override createItemComponent(): ProjectListItem {
    return new ProjectListItem(this, (descriptor) => this.getImageUrl(descriptor));
  }

  private follow(service: Service | null): void {
    // The old service is still in the field here; it must lose its listeners before the field
    // changes.
    for (const event of getEvents(this.projectService)) event.remove(this.updateList, this);
    for (const event of getEvents(service)) event.add(this.updateList, this);
    this.projectService = service;
  }

  /** The first request starts the search, which refreshes the tile when it is over. */
  private getImageUrl(descriptor: Descriptor): string | null {
    if (!this.imageUrls.has(descriptor.getId())) this.loadImage(descriptor);
    return this.imageUrls.get(descriptor.getId()) ?? null;
  }

  private async loadImage(descriptor: Descriptor): Promise<void> {
    const id = descriptor.getId();
    // Set before the first `await`, so that further requests for the same project find an entry
    // and start no second search. After a failure the null stays, and there is no new attempt
    // until the entries are cleared.
    this.imageUrls.set(id, null);
    try {
      // The product's image is tried only when the service's search fails, not when it answers
      // without a url. With no service the whole chain, `catch` included, is skipped and the entry
      // stays null.
      const url = await this.projectService?.findPreviewImageUrl(descriptor).catch(() => {
        console.warn(
          `Could not load project preview URL for project '${id}' via project service. Falling back to presentation resources...`,
        );
        return this.findProductImageUrl(descriptor);
      });
      if (this.isDestroyed()) return;
      this.imageUrls.set(id, url ?? null);
      this.updateAll();
    } catch (error) {
      console.warn(`Could not determine project preview URL for project '${id}'.`, error);
    }
  }

  private async findProductImageUrl(descriptor: Descriptor): Promise<string | null> {
    await qem.portfolio.portfolio.load();
    const product = descriptor.findProduct();
    // Ends up in the `catch` of `loadImage`, which logs it and leaves the tile without a preview.
    if (!product) throw new Error(`The product ${descriptor.getProductId()} is no longer sold`);
    const { presentationService, getImageUrl } = qem.presentation;
    const model = await presentationService.loadPresentationModel(product.getType());
    const url = model.getMasterPresentationImage()?.getUrl();
    // Screen pixels: an image size of 100 at a ratio of 1.5 asks for 150.
    const size = Math.round(this.getImageSize() * nuvel.ui.window.getDevicePixelRatio());
    return url ? getImageUrl(url, size) : null;
  }
}

function getEvents(service: Service | null) {
  return service
    ? [service.onProjectSaved(), service.onProjectDeleted(), service.onProjectsUpdated()]
    : [];
}
