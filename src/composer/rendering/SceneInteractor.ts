import type { SceneTapEvent, SceneTransformStartEvent } from "@/duvane/scene/events";
import { type Signal, signal } from "@/zirca/Signal";
import type { PageElement } from "../composition/PageElement";
import type { PictureElement } from "../composition/PictureElement";
import type { TextElement } from "../composition/TextElement";
import type { ComposerConfig } from "./ComposerConfig";
import type { PageElementNode } from "./page/PageElementNode";
import type { PictureElementNode } from "./picture/PictureElementNode";

/** What the nodes of a scene need of the editor that shows them. */
export interface SceneEditor {
  readonly onPrintResolutionChange: Signal<number>;
  readonly onElementWarningTap: Signal<SceneTapEvent>;
  getConfig(): ComposerConfig;
  isBleedShown(): boolean;
  getZoom(): number;
  /** In pixels a millimetre. */
  getPrintResolution(): number;
  getElementNode(element: PageElement): PageElementNode | null;
  isElementSelected(element: PageElement): boolean;
  setSelectedElement(element: PageElement): void;
}

export interface ElementErrorEvent {
  /** The node whose image failed. */
  readonly element: PictureElementNode;
  readonly error: string;
}

/** How nodes tell the editor of the user's gestures. A scene without one shows no editing aids. */
export class SceneInteractor {
  @signal readonly onWorkspaceNodeTap!: Signal<SceneTapEvent>;
  @signal readonly onWorkspaceNodeDoubleTap!: Signal<SceneTapEvent>;
  @signal readonly onWorkspaceNodeHold!: Signal<SceneTapEvent>;
  /** Pages report gestures in previews too. */
  @signal readonly onPageNodeTap!: Signal<SceneTapEvent>;
  @signal readonly onPageNodeDoubleTap!: Signal<SceneTapEvent>;
  @signal readonly onPageNodeHold!: Signal<SceneTapEvent>;
  /** Elements report gestures only while their view is interactive. */
  @signal readonly onPageElementNodeTap!: Signal<SceneTapEvent>;
  @signal readonly onPageElementNodeDoubleTap!: Signal<SceneTapEvent>;
  @signal readonly onPageElementNodeHold!: Signal<SceneTapEvent>;
  /** A gesture that may crop; its node is the picture area. */
  @signal readonly onPictureElementTransformStart!: Signal<SceneTransformStartEvent>;
  @signal readonly onSelectPicture!: Signal<PictureElement>;
  @signal readonly onEditText!: Signal<TextElement>;
  /** The user has tapped the icon of a failed picture. */
  @signal readonly onElementError!: Signal<ElementErrorEvent>;

  constructor(private readonly editor: SceneEditor | null = null) {}

  getEditor(): SceneEditor | null {
    return this.editor;
  }

  isBleedShown(): boolean {
    return this.editor?.isBleedShown() ?? false;
  }
}
