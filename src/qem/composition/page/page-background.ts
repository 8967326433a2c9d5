import { readText } from "../model/stored-values";

export interface PageBackgroundRecord {
  readonly uri: string;
  readonly tags?: readonly string[];
}

/** Names the background resource of a page. */
export class PageBackground {
  static {
    nuvel.register(this, "qem.composition.PageBackground");
  }

  constructor(
    private readonly uri: string,
    private readonly tags: readonly string[] = [],
  ) {}

  static fromObject({ uri, tags }: PageBackgroundRecord): PageBackground {
    return new PageBackground(readText("background", uri), tags ?? []);
  }

  getBackgroundUri(): string {
    return this.uri;
  }

  getTags(): readonly string[] {
    return this.tags;
  }

  equals(other: unknown): boolean {
    return other instanceof PageBackground && other.uri === this.uri;
  }

  clone(): this {
    return this;
  }

  toObject(): PageBackgroundRecord {
    return { uri: this.uri, tags: this.tags };
  }
}
