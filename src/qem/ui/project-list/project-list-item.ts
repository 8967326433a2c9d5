/**
 * Builds the elements of a tile once and fills them from a descriptor in `update`. The preview
 * comes from a function given by the list, which may answer null at first; the tile shows it as
 * loading until a later `update` gets a url. Since `update` can run many times on one tile, it
 * sets or clears each class, title and image anew.
 */
type Descriptor = qem.project.ProjectDescriptor;

/** Null while no preview is known. */
export type PreviewSource = (descriptor: Descriptor) => string | null;

/** A project's tile: its preview, its name, its date, and a warning where one is due. */
export class ProjectListItem extends nuvel.ui.ListItem<Descriptor> {
  static {
    nuvel.register(this, "qem.project.ProjectListItem");
  }

  private readonly image = append(this.element, "image loading");
  private readonly details = append(this.element, "ProjectListItem-details");
  private readonly name = append(this.details, "label name");
  private readonly date: HTMLElement;

  constructor(
    list: nuvel.ui.List<Descriptor>,
    private readonly getPreview: PreviewSource,
  ) {
    super(list);
    const dateContainer = append(this.details, "ProjectListItem-dateContainer");
    this.date = append(dateContainer, "label date");
    append(dateContainer, "ProjectListItem-warningIcon");
    this.element.setAttribute("test-role", "project-list list-item");
    this.name.setAttribute("test-role", "project-list list-item name");
  }

  protected override update(descriptor: Descriptor): void {
    const isAvailable = descriptor.isAvailable();
    // Only an available project can have the expiry warning, so the two tooltips never compete.
    const expires =
      isAvailable && (descriptor.hasExpiredProduct() || descriptor.willBeDeletedSoon());
    this.element.setAttribute("test-id", descriptor.getId());
    this.toggleClass("unavailable", !isAvailable);
    this.toggleClass("ProjectListItem--expirationWarning", expires);
    if (!isAvailable) this.element.title = nuvel.message("qem.project.unavailableProduct.tooltip");
    else if (expires) this.element.title = nuvel.message("qem.project.expiredProject.tooltip");
    else this.element.removeAttribute("title");

    const url = this.getPreview(descriptor);
    this.image.className = url ? "image" : "image loading";
    // `JSON.stringify` puts the url in quotes and escapes quotes within it, so a bracket in the
    // url doesn't end `url(` early.
    this.image.style.backgroundImage = url ? `url(${JSON.stringify(url)})` : "";
    this.name.textContent = this.name.title = descriptor.getName();
    // Language tags need a hyphen: `de_DE` becomes `de-DE`, as `toLocaleString` throws a
    // RangeError for the underscore. Without a locale the browser's own is used.
    this.date.textContent = new Date(descriptor.getLastModified()).toLocaleString(
      nuvel.getLocale()?.replace("_", "-"),
      { dateStyle: "medium", timeStyle: "short" },
    );
  }
}

function append(parent: HTMLElement, className: string): HTMLElement {
  return parent.appendChild(Object.assign(document.createElement("div"), { className }));
}
