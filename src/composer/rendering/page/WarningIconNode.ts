/*
 * Shows a warning icon for a page element and reports taps on it to the editor. The icon is built
 * from the settings by sync, which runs in the constructor and at each change of the settings
 * while the node is active. The node takes presses and taps for itself, so they do not go on to
 * what lies below.
 */
import type { ScenePointerDownEvent, SceneTapEvent } from "@/duvane/scene/events";
import { Layer } from "@/duvane/scene/Layer";
import type { SceneNode } from "@/duvane/scene/SceneNode";
import { SizedNode } from "@/duvane/scene/SizedNode";
import { ImageNode } from "@/duvane/shape/ImageNode";
import { UrlImageLoader } from "@/imagecache/UrlImageLoader";
import { SimpleUrlImage } from "../../composition/background/SimpleUrlImage";
import type { PageElement } from "../../composition/PageElement";
import type { ComposerConfig } from "../ComposerConfig";
import { createIconNode } from "../drawing";
import type { SceneEditor } from "../SceneInteractor";

/** The icon on an element that has failed a check. It keeps its size on the screen. */
export class WarningIconNode extends SizedNode {
  private icon: SceneNode | null = null;

  constructor(
    private readonly config: ComposerConfig,
    private readonly pageElement: PageElement,
    private readonly editor: SceneEditor | null,
  ) {
    super(config.warningIconSize);
    this.sync();
    this.setBillboard(true);
    this.setLayers(Layer.WARNING);
    this.setCursor("pointer");
    this.onTap.connect(this.handleTap, this);
    this.onPointerDown.connect(this.handlePointerDown, this);
  }

  getPageElement(): PageElement {
    return this.pageElement;
  }

  sync(): void {
    const { warningIcon, warningIconSize: size } = this.config;
    this.setSize(size);
    // Icon and size may both have changed, so the old node is replaced and not adapted. At the
    // first call, from the constructor, there is none to remove.
    this.icon?.remove();
    this.icon =
      typeof warningIcon === "string"
        ? new ImageNode(
            size,
            size,
            new UrlImageLoader(),
            new SimpleUrlImage(size, size, warningIcon),
          )
        : createIconNode(warningIcon, size);
    this.icon.setLayers(Layer.WARNING);
    this.appendChild(this.icon);
  }

  override activate(): void {
    super.activate();
    this.config.onChange.connect(this.sync, this);
  }

  override deactivate(): void {
    this.config.onChange.disconnect(this.sync, this);
    super.deactivate();
  }

  private handleTap(event: SceneTapEvent): void {
    const { editor } = this;
    // Goes out before the element is selected, so listeners run while the earlier selection still
    // stands.
    editor?.onElementWarningTap.emit(event);
    // Selects only if the editor's settings allow selection. Without an editor, nothing happens
    // here, but the tap is stopped all the same.
    if (editor?.getConfig().selection) editor.setSelectedElement(this.pageElement);
    event.stopPropagation();
  }

  /** A press on the icon starts no gesture on the element below. */
  private handlePointerDown(event: ScenePointerDownEvent): void {
    event.stopPropagation();
  }
}
