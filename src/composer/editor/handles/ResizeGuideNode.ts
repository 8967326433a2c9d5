import { GuideNode } from "./GuideNode";

export class ResizeGuideNode extends GuideNode {
  protected getLabel(): string {
    return `${this.element.getWidth().toFixed(1)}mm × ${this.element.getHeight().toFixed(1)}mm`;
  }
}
