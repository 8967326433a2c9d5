import type { Page } from "../../composition/page/page";
import { PageLayoutImageLoader } from "../../composition/rendering/preview-image-loaders";
import { BookWizard } from "../book-wizard";
import type { ThemePicture } from "../settings";
import { fillWithSamples } from "./sample-pictures";
import "./widgets.css";

const DEFAULT_IMAGE_SIZE = 160;

/** Draws a layout with pictures in its frames, unless the theme brings a preview of its own. */
class SampleImageLoader extends PageLayoutImageLoader {
  protected override getImageId(info: qem.resources.PageLayoutInfo): string {
    return `sample ${super.getImageId(info)}`;
  }

  protected override renderPage(page: Page, size: number, priority: number) {
    fillWithSamples([page]);
    return super.renderPage(page, size, priority);
  }
}

const loader = new SampleImageLoader();

/** Shows a theme by its first inner layout. */
export class ThemeListItem extends nuvel.ui.ListItem<ThemePicture> {
  static {
    nuvel.register(this, "qem.arvix.ThemeListItem");
  }

  private readonly image = this.getOrCreateChild("div", "image");
  private readonly label = this.getOrCreateChild("div", "label");

  protected override update(value: ThemePicture): void {
    this.label.setText(value.getPackage().getName());
    const infos = BookWizard.getLayoutInfos(null, value.getPackage());
    const info = infos.find((each) => !each.getTags().includes("cover")) ?? infos[0];
    const size = this.getList().getImageSize() * nuvel.ui.window.getDevicePixelRatio();
    const cached = info && loader.loadImage(info, size, qem.imageCache);
    const source = (cached?.getImage() as HTMLImageElement | null)?.src;
    this.image.element.style.backgroundImage = source ? `url(${JSON.stringify(source)})` : "";
    if (cached?.isLoading())
      cached.onUpdate().remove(this.refresh, this).addOnce(this.refresh, this);
  }

  private refresh(): void {
    this.updateItem(this.hasClass("selected"));
  }
}

export class ThemeList extends nuvel.ui.List<ThemePicture> {
  static {
    nuvel.register(this, "qem.arvix.ThemeList");
  }

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setImageSize(Number(this.getData("imageSize", DEFAULT_IMAGE_SIZE)));
  }

  protected override getDefaultSelectionMode(): nuvel.ui.SelectionMode {
    return nuvel.ui.SelectionMode.SINGLE;
  }

  protected override createItemComponent(): ThemeListItem {
    return new ThemeListItem(this);
  }
}
