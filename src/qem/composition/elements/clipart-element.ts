import { readText } from "../model/stored-values";
import {
  Element,
  type ElementProperties,
  type ElementRecord,
  ElementType,
  readProperties,
} from "./element";

export interface ClipartElementRecord extends ElementRecord {
  readonly clipartUri: string;
}

export class ClipartElement extends Element {
  static {
    Element.kinds.set(ElementType.CLIPART, this);
  }

  private readonly clipartUri: string;

  constructor(properties: ElementProperties & { readonly clipartUri: string }) {
    super(ElementType.CLIPART, properties);
    this.clipartUri = properties.clipartUri;
  }

  static override fromObject(record: ClipartElementRecord): ClipartElement {
    const clipartUri = readText("clipart", record.clipartUri);
    return new ClipartElement({ ...readProperties(record), clipartUri });
  }

  getClipartUri(): string {
    return this.clipartUri;
  }

  override clone(): ClipartElement {
    return new ClipartElement({ ...this.getProperties(), clipartUri: this.clipartUri });
  }

  override toObject(): ClipartElementRecord {
    return { ...super.toObject(), clipartUri: this.clipartUri };
  }
}
