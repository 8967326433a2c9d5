import { ImageView } from "../../ui/image-view";
import type { ResourceList } from "./resource-list";

/** What lies behind an entry's image, as the class that draws it. */
const BackgroundType = {
  NONE: "",
  CHECKERBOARD: "checkerboard",
  ROUND_GRADIENT: "round-gradient",
} as const;
export type BackgroundType = (typeof BackgroundType)[keyof typeof BackgroundType];

export class ResourceListItem<Info extends qem.resources.ResourceInfo> extends nuvel.ui
  .ListItem<Info> {
  static {
    nuvel.register(this, "qem.composer.ResourceListItem");
  }

  static readonly BackgroundType = BackgroundType;

  private readonly view = new ImageView(this);

  constructor(
    private readonly resourceList: ResourceList<Info>,
    backgroundType: BackgroundType = BackgroundType.NONE,
  ) {
    super(resourceList);
    if (backgroundType) this.addClass(backgroundType);
    if (backgroundType !== BackgroundType.ROUND_GRADIENT) return;
    ["#f5f5f5", "#d3d3d3"].forEach((color, i) => {
      const key = `qem.composer.decoEffectListItem.roundGradientColor${i + 1}`;
      this.element.style.setProperty(`--color${i + 1}`, nuvel.config.getString(key, color));
    });
  }

  protected override update(info: Info): void {
    const list = this.resourceList;
    this.element.ariaLabel = nuvel.message(
      `qem.composer.resourceList.entry.${info.getType()}`,
      this.getIndex() + 1,
    );
    const isForAllPages = info instanceof qem.resources.PageLayoutInfo && info.isChained();
    if (isForAllPages) {
      const scope = nuvel.message("qem.composer.resourceList.entry.allPages");
      this.element.dataset["scope"] = scope;
      this.element.ariaLabel += `, ${scope}`;
    } else {
      delete this.element.dataset["scope"];
    }
    const image = list.loadImage(info);
    image.setPriority(list.getIndexPriority(this.getIndex()));
    this.view.setImage(image);
  }

  updateImage(): void {
    this.view.update();
  }
}
