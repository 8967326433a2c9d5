import type { Page } from "../../composition";
import { DecoEffectImageLoader, resourceImageLoader } from "../../resources/loaders";
import {
  AddClipartCommand,
  SetBackgroundCommand,
  SetBackgroundToAllPagesCommand,
  SpreadOutDecoEffectCommand,
} from "../commands";
import type { Editor } from "../editor/editor";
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

function getShape(image: nuvel.CachedImage): nuvel.Dimension | null {
  const decoded = image.getImage();
  return decoded?.width ? new nuvel.Dimension(decoded.width, decoded.height) : null;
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
    this.addApplyAction(
      "setBackground",
      (_, page) => page.isSetBackgroundAllowed(),
      (info, editor, page) =>
        editor.doCommand(new SetBackgroundCommand(editor, page, info.getUri())),
    );
    this.addApplyAction(
      "setBackgroundToAllPages",
      (editor) => editor.isSetBackgroundAllowed(),
      (info, editor) => editor.doCommand(new SetBackgroundToAllPagesCommand(editor, info.getUri())),
    );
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
    this.addApplyAction(
      "addClipart",
      (_, page) => page.isAddClipartAllowed(),
      (info, editor, page) => {
        // Only its image tells a clipart's shape.
        const side = page.getSize().getMinimum() / 4;
        const size = getShape(this.loadImage(info))?.contain(side, side).getSize();
        editor.doCommand(new AddClipartCommand(editor, info.getUri(), page, null, size));
      },
    );
    this.start();
  }

  protected override requestImage(
    info: qem.resources.ClipartInfo,
    size: number,
  ): nuvel.CachedImage {
    return requestResourceImage(info, size);
  }

  protected override getDragSize(image: nuvel.CachedImage, cell: nuvel.Dimension): nuvel.Dimension {
    return getShape(image)?.contain(cell).getSize() ?? cell;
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
    const mayApply = (editor: Editor, page: Page) => {
      const selection = editor.getSelectedElements();
      return selection.length > 0
        ? editor.isApplyDecoEffectAllowed(selection)
        : page.isAddPictureAllowed();
    };
    this.addApplyAction("applyDecoEffect", mayApply, (info, editor, page) =>
      // The selection may be another one by then.
      editor.afterLoading(
        info.loadResource(),
        page,
        (group) =>
          mayApply(editor, editor.getSelectedPage()?.getPage() ?? page) &&
          editor.applyDecoEffect(group),
      ),
    );
    this.addApplyAction(
      "applyDecoEffectToAllElements",
      (editor) => editor.isApplyDecoEffectsAllowed(),
      (info, editor, page) =>
        editor.afterLoading(info.loadResource(), page, (group) => {
          editor.doCommand(new SpreadOutDecoEffectCommand(editor, group));
          editor.markResourceAsRecentlyUsed(info);
        }),
    );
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
