import { Component, inject, input, output } from "@angular/core";
import type { Composition } from "@/composer/composition/Composition";
import type { Frame } from "@/composer/composition/frame/Frame";
import { UniformFrame } from "@/composer/composition/frame/UniformFrame";
import { PictureElement } from "@/composer/composition/PictureElement";
import type { Editor } from "@/composer/editor/Editor";
import { View2D } from "@/composer/model/View2D";
import { FramePreviewImageLoader } from "@/composer/rendering/image/FramePreviewImageLoader";
import { ComposerModule } from "@/composer/screen/ComposerModule";
import { ButtonComponent } from "@/vrx-ui/button/ButtonComponent";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import type { Point } from "@/zirca/math/Point";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import type { ContentTile } from "../leftMenu/ContentTiles";
import { findOverviewItemAt } from "../leftMenu/dropTargets";
import { observe } from "../leftMenu/editorState";
import {
  contentMenuImports,
  createPseudoCategories,
  OnlineDesignContentMenu,
} from "../leftMenu/OnlineDesignContentMenu";
import { scrollToSelected } from "../leftMenu/scrollToSelected";
import { FramesService } from "./FramesService";

/** Frames the selected pictures at a tap, and those under the pointer at a drop. The host commits. */
@Component({
  selector: "frames-menu",
  imports: [
    contentMenuImports,
    AssetUrlPipe,
    ButtonComponent,
    ComposerModule,
    MessagePipe,
    SvgIconComponent,
  ],
  templateUrl: "./FramesMenuComponent.html",
  styleUrl: "../leftMenu/leftMenu.css",
})
export class FramesMenuComponent extends OnlineDesignContentMenu<Frame> {
  private readonly service = inject(FramesService);

  readonly pictureElement = input<PictureElement | null>();
  readonly onFrameApplied = output<PictureElement[]>();

  protected readonly pseudoCategories = createPseudoCategories(
    "app.tenzo.frames.category.allFrames",
    "app.tenzo.frames.category.currentlyUsed",
  );

  protected readonly selectedFrameId = observe(
    () => [this.editor()?.onElementSelectionChange, this.composition()?.onChange],
    () => {
      const selected = this.editor()?.getSelectedElements() ?? [];
      if (!selected.every((element) => element instanceof PictureElement)) return null;
      return this.service.getSharedSelectedFrame(selected)?.getId() ?? null;
    },
  );

  constructor() {
    super(inject(FramesService));
    scrollToSelected(() => [this.selectedFrameId(), this.list.items(), this.pictureElement()]);
  }

  addFrame(frame: Frame, position?: Point): void {
    const editor = this.editor();
    if (!editor) return;
    if (!position) {
      const selected = editor
        .getSelectedElements()
        .filter((each) => each instanceof PictureElement);
      this.applyFrameToPictureElements(selected, frame);
    } else if (editor.getView() instanceof View2D) {
      const element = findPictureElementAt(editor, position);
      if (!element || !this.isFrameApplicable(element, frame)) return;
      if (!editor.isElementSelected(element)) editor.setSelectedElement(element);
      this.applyFrameToPictureElements([element], frame);
    } else {
      const item = findOverviewItemAt(this.composition(), position);
      this.applyFrameToPictureElements(item?.pageGroup.getPictureElements() ?? [], frame);
    }
  }

  addFrameToAllVisiblePictures(frame: Frame): void {
    const view = this.editor()?.getView();
    const pages = (view instanceof View2D ? view : this.composition())?.getPages() ?? [];
    this.applyFrameToPictureElements(
      pages.flatMap((page) => page.getPictureElements()),
      frame,
    );
  }

  /** A uniform frame has a shape of its own, which the element must be able to take. */
  isFrameApplicable(element: PictureElement, frame: Frame): boolean {
    if (!(frame instanceof UniformFrame) || element.isAllowed("resize")) return true;
    const page = element.isOnPage() ? element.getPage() : null;
    const isOnlyPicture =
      page?.getPictureElements().length === 1 && page.isRestricted("add-pictures");
    return isOnlyPicture || element.getSize().equals(frame.getValidSize(element));
  }

  applyFrameToPictureElements(elements: readonly PictureElement[], frame: Frame): void {
    const targets = elements.filter((element) => this.isFrameApplicable(element, frame));
    for (const element of targets) element.setFrame(frame);
    if (targets.length > 0) this.onFrameApplied.emit(targets);
  }

  protected getAllItems(): Promise<Frame[]> {
    return this.service.getFrames();
  }

  protected getUsedItems(composition: Composition): Frame[] {
    return this.service.getCurrentlyUsedFrames(composition);
  }

  protected getCategoryItems(categoryId: string): Promise<Frame[]> {
    return this.service.getFramesFromCategory(categoryId);
  }

  protected createTile(item: Frame): ContentTile<Frame> {
    const options = {
      size: this.itemPreviewSize,
      noImageBitmap: true,
      keepContents: false,
    } as const;
    return {
      item,
      id: item.getId(),
      image: async () => (await FramePreviewImageLoader.loadImage(item, null, options)).src,
    };
  }
}

/** The topmost one. */
function findPictureElementAt(editor: Editor, position: Point): PictureElement | undefined {
  return editor
    .getViewPageGroups()
    .flatMap((group) => group.getPictureElements())
    .findLast((element) => editor.getElementBounds(element, "window").contains(position));
}
