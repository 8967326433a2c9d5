import type { PageElement } from "../../composition/PageElement";
import type { ComposerConfig } from "../../rendering/ComposerConfig";
import { GuideNode } from "./GuideNode";

export class MoveGuideNode extends GuideNode {
  constructor(element: PageElement, config: ComposerConfig) {
    super(element, config);
    this.setCursor("move");
  }

  protected getLabel(): string {
    return `${this.element.getX().toFixed(1)}mm / ${this.element.getY().toFixed(1)}mm`;
  }
}
