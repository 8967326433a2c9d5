import { SizedNode } from "@/duvane/scene/SizedNode";

/**
 * Tells how the loading of an image goes. Images report that in the middle of a frame, when nodes
 * are placed already, so an indicator stays hidden until the next update has placed it too.
 */
export abstract class IndicatorNode extends SizedNode {
  constructor(width: number, height: number) {
    super(width, height);
    this.hide();
  }

  override update(): void {
    this.show();
  }
}
