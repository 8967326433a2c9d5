import { DecoEffectImageLoader } from "../../composition/rendering/preview-image-loaders";
import { resourceImageLoader } from "../../loaders/routed-image-loaders";
import {
  AddClipartAction,
  ApplyDecoEffectAction,
  ApplyDecoEffectToAllElementsAction,
  SetBackgroundAction,
  SetBackgroundToAllPagesAction,
} from "../actions/list-actions";
import { distinct } from "./merge-packages";
import { ResourceList } from "./resource-list";
import { ResourceListItem } from "./resource-list-item";

type Source = HTMLElement | string | null;

const { ResourceType } = qem.resources;
const { CHECKERBOARD, ROUND_GRADIENT } = ResourceListItem.BackgroundType;

function requestResourceImage(info: qem.resources.ResourceInfo, size: number): nuvel.CachedImage {
  return resourceImageLoader.loadImage(
    new qem.resources.Resource(info.getUri()),
    size,
    qem.imageCache,
  );
}

export class BackgroundList extends ResourceList<qem.resources.BackgroundInfo> {
  static {
    nuvel.register(this, "qem.composer.BackgroundList");
  }

  constructor(element?: Source) {
    super(
      {
        type: ResourceType.BACKGROUND,
        contextKey: "qem.backgroundInfo",
        mainAction: "setBackground",
        recentlyUsedTextKey: "qem.composer.backgroundList.recentlyUsedEmptyText",
      },
      element,
    );
    this.actions.set("setBackground", new SetBackgroundAction(this));
    this.actions.set("setBackgroundToAllPages", new SetBackgroundToAllPagesAction(this));
    this.start();
  }

  protected override requestImage(
    info: qem.resources.BackgroundInfo,
    size: number,
  ): nuvel.CachedImage {
    return requestResourceImage(info, size);
  }
}

export class ClipartList extends ResourceList<qem.resources.ClipartInfo> {
  static {
    nuvel.register(this, "qem.composer.ClipartList");
  }

  constructor(element?: Source) {
    super(
      {
        type: ResourceType.CLIPART,
        contextKey: "qem.clipartInfo",
        mainAction: "addClipart",
        backgroundType: CHECKERBOARD,
      },
      element,
    );
    this.actions.set("addClipart", new AddClipartAction(this));
    this.start();
  }

  /** Only its image tells a clipart's shape; null until that has loaded. */
  getShape(info: qem.resources.ClipartInfo): nuvel.Dimension | null {
    const image = this.loadImage(info).getImage();
    return image?.width ? new nuvel.Dimension(image.width, image.height) : null;
  }

  protected override requestImage(
    info: qem.resources.ClipartInfo,
    size: number,
  ): nuvel.CachedImage {
    return requestResourceImage(info, size);
  }

  protected override getDragSize(
    info: qem.resources.ClipartInfo,
    cell: nuvel.Dimension,
  ): nuvel.Dimension {
    return this.getShape(info)?.contain(cell).getSize() ?? cell;
  }
}

export class DecoEffectList extends ResourceList<qem.resources.DecoEffectInfo> {
  static {
    nuvel.register(this, "qem.composer.DecoEffectList");
  }

  private readonly loader = new DecoEffectImageLoader();

  constructor(element?: Source) {
    super(
      {
        type: ResourceType.DECOEFFECT,
        contextKey: "qem.decoEffectGroupInfo",
        mainAction: "applyDecoEffect",
        recentlyUsedTextKey: "qem.composer.decoEffectList.recentlyUsedEmptyText",
        backgroundType: ROUND_GRADIENT,
      },
      element,
    );
    this.actions.set("applyDecoEffect", new ApplyDecoEffectAction(this));
    this.actions.set("applyDecoEffectToAllElements", new ApplyDecoEffectToAllElementsAction(this));
    this.start();
  }

  protected override requestImage(
    info: qem.resources.DecoEffectInfo,
    size: number,
  ): nuvel.CachedImage {
    return this.loader.loadImage(info, size, qem.imageCache);
  }

  /** One entry a group, however many of its effects were used. */
  override filterResources(
    resources: readonly qem.resources.DecoEffectInfo[],
  ): qem.resources.DecoEffectInfo[] {
    return distinct(resources, (info) => info.getId());
  }
}
