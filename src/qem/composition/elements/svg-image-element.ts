import { readText } from "../model/stored-values";
import {
  Element,
  type ElementProperties,
  type ElementRecord,
  ElementType,
  readProperties,
} from "./element";

export interface SvgImageElementRecord extends ElementRecord {
  readonly location: string;
}

/** A drawing that belongs to the product. */
export class SvgImageElement extends Element {
  static {
    Element.kinds.set(ElementType.SVG, this);
  }

  private readonly location: string;

  constructor(properties: ElementProperties & { readonly location: string }) {
    super(ElementType.SVG, properties);
    this.location = properties.location;
  }

  static override fromObject(record: SvgImageElementRecord): SvgImageElement {
    const location = readText("location", record.location);
    return new SvgImageElement({ ...readProperties(record), location });
  }

  /** With %SIZE% to be filled in. */
  getLocation(): string {
    return this.location;
  }

  override isSelectable(): boolean {
    return false;
  }

  override clone(): SvgImageElement {
    return new SvgImageElement({ ...this.getProperties(), location: this.location });
  }

  override toObject(): SvgImageElementRecord {
    return { ...super.toObject(), location: this.location };
  }
}
