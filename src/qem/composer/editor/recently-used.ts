import type { UsedResource } from "@/qem/resources/model/recently-used-package";
import { type Composition, ElementType, Page, type PictureElement } from "../../composition";
import { createLayoutUri } from "../layouts/exchange/layout-uri";

type PageLayout = qem.resources.PageLayout;

export const isRecentlyUsedEnabled = () =>
  nuvel.config.getBoolean("qem.composer.recentlyUsedPackageEnabled", true);

/** Fills a composition's package of recently used resources. What fails to load is left out: it is only a convenience. */
export class RecentlyUsed {
  constructor(private readonly composition: Composition) {}

  mark(resource: UsedResource): void {
    this.attempt(async () => {
      const packages = await this.composition.loadPackages();
      // The offered entry knows more of a layout than the layout itself: its preview and the pages that it suits.
      const offered =
        resource instanceof qem.resources.PageLayout
          ? packages
              .getAllPackages()
              .flatMap((each) => each.getResources())
              .find((info) => info.getUri() === resource.getUri())
          : null;
      packages.getRecentlyUsedPackage().addResource(offered ?? resource);
    });
  }

  markPictureElement(element: PictureElement): void {
    const id = element.getDecoEffectGroupId();
    if (!id) return;
    this.attempt(async () => {
      for (const effect of (await qem.resources.resources.loadDecoEffectGroup(id)).getEffects())
        this.mark(effect);
    });
  }

  markContent(source: Page | PageLayout): void {
    this.attempt(async () => {
      const isAtHand = source instanceof Page || source.isCustom();
      const content = isAtHand
        ? source
        : await qem.resources.resources.loadPageLayout(source.getUri());
      const background = content.getBackground();
      if (background) this.mark(background);
      for (const clipart of content.getElementsByType(ElementType.CLIPART)) {
        this.mark(new qem.resources.ClipartInfo(clipart.getClipartUri(), clipart.getTags()));
      }
      for (const element of content.getElementsByType(ElementType.PICTURE))
        this.markPictureElement(element);
    });
  }

  markAll(): void {
    const withLayouts = nuvel.config.getBoolean(
      "qem.composer.recentlyUsedImplicitLayoutLoadingEnabled",
      false,
    );
    for (const page of this.composition.getPages()) {
      if (withLayouts) this.mark(page.convertToLayout(createLayoutUri("temporary/")));
      this.markContent(page);
    }
  }

  private attempt(mark: () => Promise<void>): void {
    if (!isRecentlyUsedEnabled()) return;
    mark().catch((error) => console.warn("Unable to mark a resource as recently used:", error));
  }
}
