type Package = qem.resources.Package;

/** Chooses the package whose resources a list shows. */
export class PackageSelector extends nuvel.ui.SelectBox {
  static {
    nuvel.register(this, "qem.composer.PackageSelector");
  }

  private packages: readonly Package[] = [];
  private selected: Package | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.element.ariaLabel ??= nuvel.message("qem.composer.packageSelector");
    this.onChange().add((uri) =>
      this.setSelectedPackage(this.packages.find((each) => each.getUri() === uri) ?? null),
    );
  }

  onPackageSelectionChanged(): nuvel.ListenerList<Package | null> {
    return nuvel.listOf(this, "onPackageSelectionChanged");
  }

  getPackages(): readonly Package[] {
    return this.packages;
  }

  setPackages(packages: readonly Package[]): void {
    if (
      packages.length === this.packages.length &&
      packages.every((each, i) => each === this.packages[i])
    )
      return;
    for (const each of this.packages) each.onChanged().remove(this.handlePackageChange, this);
    this.packages = [...packages];
    this.empty();
    for (const each of packages) {
      each.onChanged().add(this.handlePackageChange, this);
      this.addOption(each.getUri(), each.getName());
    }
    this.setSelectedPackage(
      packages.find((each) => each.getUri() === this.selected?.getUri()) ?? packages[0] ?? null,
    );
  }

  /** A layout that was just saved shows at once. */
  private handlePackageChange(changed: unknown): void {
    if (changed instanceof qem.resources.CustomPackage) this.setSelectedPackage(changed);
  }

  getSelectedPackage(): Package | null {
    return this.selected;
  }

  setSelectedPackage(selected: Package | null): void {
    this.setValue(selected?.getUri() ?? "");
    if (selected === this.selected) return;
    this.selected = selected;
    this.onPackageSelectionChanged().trigger(selected);
  }

  /** Packages stay loaded and seldom change, so their listeners would hold the whole screen. */
  override destroy(): void {
    for (const each of this.packages) each.onChanged().remove(this.handlePackageChange, this);
    super.destroy();
  }
}
