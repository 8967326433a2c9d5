import { Locale } from "@/zirca/Locale";
import { type Equatable, isEqual } from "@/zirca/protocols";

export interface DesignElementJSON {
  readonly id: string;
  readonly type: string;
  readonly locales: readonly string[];
  readonly tags?: readonly string[];
}

/**
 * A resource of the operator's design content: a sticker, a background image or a frame. Immutable,
 * so that pages, layouts and the content share one object.
 */
export class DesignElement implements Equatable {
  private readonly id: string;
  private readonly type: string;
  private readonly tags: readonly string[];
  /** Where the resource is offered; none means everywhere. */
  private readonly locales: readonly Locale[];

  constructor(json: DesignElementJSON) {
    this.id = json.id;
    this.type = json.type;
    this.tags = [...(json.tags ?? [])];
    this.locales = json.locales.map((tag) => Locale.fromJSON(tag));
  }

  toJSON(): DesignElementJSON {
    return {
      id: this.id,
      type: this.type,
      locales: this.locales.map((locale) => locale.toJSON()),
      ...(this.tags.length > 0 && { tags: this.getTags() }),
    };
  }

  equals(other: unknown): boolean {
    return isEqual<DesignElement>(this, other, (element) => this.id === element.id);
  }

  getId(): string {
    return this.id;
  }

  getType(): string {
    return this.type;
  }

  getTags(): string[] {
    return [...this.tags];
  }

  hasTag(tag: string): boolean {
    return this.tags.includes(tag);
  }

  getLocales(): Locale[] {
    return [...this.locales];
  }

  /** A resource for "de-DE" is offered in the range "de", but not the reverse. */
  hasLocale(range: Locale | string): boolean {
    return this.locales.length === 0 || this.locales.some((locale) => locale.matches(range));
  }
}
