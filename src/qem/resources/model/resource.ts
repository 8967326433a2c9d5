/*
 * Models design content that is known by its URI and built from plain records through fromObject.
 * Both kinds hand URI and tags to the shared base; a background also carries a size, which falls
 * back to one shared square when none is given.
 */
import { Dimension, type DimensionRecord } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";

export interface ResourceRecord {
  readonly uri: string;
  readonly tags?: readonly string[] | null;
}

/** Design content that compositions name by its URI. */
export class Resource {
  static {
    register(this, "qem.resources.Resource");
  }

  private readonly tags: string[];

  constructor(
    private readonly uri: string,
    tags: readonly string[] | null = null,
  ) {
    // A copy, so later changes to the caller's array don't reach the resource; null becomes an
    // empty list.
    this.tags = [...(tags ?? [])];
  }

  getUri(): string {
    return this.uri;
  }

  getTags(): string[] {
    return this.tags;
  }
}

export class Clipart extends Resource {
  static {
    register(this, "qem.resources.Clipart");
  }

  static fromObject({ uri, tags }: ResourceRecord): Clipart {
    return new Clipart(uri, tags);
  }
}

export interface BackgroundRecord extends ResourceRecord {
  readonly size?: DimensionRecord | null;
}

const SQUARE = new Dimension(1, 1);

export class Background extends Resource {
  static {
    register(this, "qem.resources.Background");
  }

  constructor(
    uri: string,
    tags?: readonly string[] | null,
    private readonly size = SQUARE,
  ) {
    super(uri, tags);
  }

  /** Only its proportions matter: a background covers the page. */
  getSize(): Dimension {
    return this.size;
  }

  static fromObject({ uri, tags, size }: BackgroundRecord): Background {
    // A default parameter replaces undefined only, so a null size must become the square here.
    return new Background(uri, tags, size ? Dimension.fromObject(size) : SQUARE);
  }
}
