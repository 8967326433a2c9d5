import { Element, type ElementRecord, ElementType } from "../elements/element";
import type { Formula, TemplateVariables } from "./template-variables";

/** As a stored element of its kind, with formulas for centre and size. */
export interface ElementTemplateRecord extends Omit<ElementRecord, "position" | "size"> {
  readonly x: Formula;
  readonly y: Formula;
  readonly width: Formula;
  readonly height: Formula;
  /** A fixed picture. */
  readonly pictureData?: object | null;
}

export class ElementTemplate {
  constructor(private readonly record: ElementTemplateRecord) {}

  static fromObject(record: ElementTemplateRecord): ElementTemplate {
    if (!Object.values(ElementType).includes(record.type)) {
      throw new nuvel.TypeError(`Unknown composition element type: ${record.type}`);
    }
    return new ElementTemplate(record);
  }

  createElement(variables: TemplateVariables): Element {
    const { record } = this;
    const stored = {
      ...record,
      position: variables.getPoint(record).toObject(),
      size: variables.getSize(record).toObject(),
      picture: record.pictureData,
    };
    const element = Element.fromObject(stored);
    element.setOwn(false);
    element.setPlacer("template");
    return element;
  }
}
