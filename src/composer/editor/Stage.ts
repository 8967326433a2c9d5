import { Scene } from "@/duvane/scene/Scene";
import type { SceneElement } from "@/duvane/scene/SceneElement";
import { OpacityTransition } from "@/duvane/scene/transitions";
import type { Dimension } from "@/zirca/math/Dimension";
import type { View2D } from "../model/View2D";
import type { View3D } from "../model/View3D";
import type { ViewModel2D } from "../model/ViewModel2D";
import { ViewNode } from "../rendering/view/ViewNode";
import { coverParent, EditorSceneElement, releaseCanvas } from "./canvases";
import type { Editor } from "./Editor";
import { Scene3DElement } from "./preview3D/Scene3DElement";
import { WorkspaceNode } from "./WorkspaceNode";

// In milliseconds.
const FADE_DURATION = 250;
const FADE_IN_DELAY = 300;

/** The two canvases of an editor, and what they show of its view. */
export class Stage {
  readonly scene = new Scene();
  readonly sceneElement: SceneElement;
  viewNode: ViewNode | null = null;
  /** The 3D view could not be built, and is tried again when it is chosen again. */
  hasFailed = false;

  private readonly workspaceNode: WorkspaceNode;
  private scene3DElement: Scene3DElement;
  /** Of both canvases. */
  private size: Dimension | null = null;
  /** Counts the views shown, so that only the latest one ends the loading state. */
  private request = 0;

  constructor(private readonly editor: Editor) {
    this.sceneElement = coverParent(new EditorSceneElement(editor.context));
    editor.append(this.sceneElement);
    this.sceneElement.hide().setScene(this.scene);
    this.scene3DElement = this.createScene3DElement().hide();
    this.workspaceNode = new WorkspaceNode(editor.sceneInteractor);
    this.scene.getRootNode().appendChild(this.workspaceNode);
  }

  setSize(size: Dimension): void {
    if (this.size?.equals(size)) return;
    this.size = size;
    this.sceneElement.setSize(size);
    this.scene3DElement.setSize(size);
  }

  /** Lets the 2D view fade out, and stops the 3D view. */
  clear(): void {
    this.request++;
    this.hasFailed = false;
    this.editor.removeClass("loading");
    const node = this.viewNode;
    if (node === null) return;
    this.viewNode = null;
    this.editor.hideHud();
    node.setInteractive(false);
    for (const animation of node.getAnimations()) {
      if (animation instanceof OpacityTransition) node.removeAnimation(animation);
    }
    // One that was never seen would only fetch its pictures for nothing.
    if (node.getOpacity() === 0) {
      node.remove();
      return;
    }
    node.addAnimation(
      new OpacityTransition(FADE_DURATION).setToValue(0).setOnDone(() => node.remove()),
    );
  }

  hide3D(): void {
    this.scene3DElement.clearScene();
    this.scene3DElement.hide();
  }

  show2D(view: View2D): void {
    const { editor } = this;
    this.hide3D();
    const node = new ViewNode(view, editor.getConfig(), editor.sceneInteractor);
    this.viewNode = node;
    node.setInteractive(!editor.isPreview());
    node.setTransparent(editor.isTransparent());
    node.setOpacity(0);
    this.workspaceNode.appendChild(node);
    editor.updateViewTransform();
    const fade = new OpacityTransition(FADE_DURATION).setToValue(1).setDelay(FADE_IN_DELAY);
    node.addAnimation(
      fade.setOnDone(() => {
        if (!editor.isPreview()) editor.gestures.showHudWhenIdle();
      }),
    );
    this.sceneElement.show().invalidate();
  }

  show3D(view: View3D, printModel: ViewModel2D): void {
    this.workspaceNode.clear();
    this.sceneElement.hide();
    this.scene3DElement.show();
    this.editor.addClass("loading");
    this.editor.context.runUnnoticed(() => void this.load3D(view, printModel));
  }

  resetScene3DElement(): void {
    console.warn("Re-creating 3D scene because of webgl context loss");
    this.scene3DElement.dispose();
    this.scene3DElement = this.editor.context.runUnnoticed(() => this.createScene3DElement());
    this.size = null;
    this.editor.updateLayout();
    this.editor.updateScene();
  }

  dispose(): void {
    this.request++;
    this.viewNode = null;
    this.sceneElement.setScene(null);
    this.workspaceNode.clear();
    this.scene.getImageCache().clear();
    releaseCanvas(this.sceneElement);
    this.scene3DElement.dispose();
  }

  private async load3D(view: View3D, printModel: ViewModel2D): Promise<void> {
    const { request } = this;
    try {
      await this.scene3DElement.setScene(view, printModel);
    } catch (error) {
      console.error("Unable to show the 3D preview", error);
      if (request === this.request) this.hasFailed = true;
    }
    if (request === this.request) this.editor.removeClass("loading");
  }

  private createScene3DElement(): Scene3DElement {
    const element = coverParent(new Scene3DElement()).addClass("preview3D");
    element.onContextLost.connect(this.resetScene3DElement, this);
    this.editor.append(element);
    return element;
  }
}
