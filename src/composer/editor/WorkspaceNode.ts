import { SizedNode } from "@/duvane/scene/SizedNode";
import type { Time } from "@/duvane/scene/Time";
import type { SceneInteractor } from "../rendering/SceneInteractor";

/** Fills the scene behind the view, so that gestures on empty space reach the editor. */
export class WorkspaceNode extends SizedNode {
  constructor(interactor: SceneInteractor | null = null) {
    super(0, 0);
    if (interactor === null) return;
    this.onTap.connect((event) => interactor.onWorkspaceNodeTap.emit(event));
    this.onDoubleTap.connect((event) => interactor.onWorkspaceNodeDoubleTap.emit(event));
    this.onHold.connect((event) => interactor.onWorkspaceNodeHold.emit(event));
  }

  override update(_time: Time, width: number, height: number): void {
    this.setSize(width, height);
  }
}
