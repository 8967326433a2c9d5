import { IllegalArgumentError } from "@/zirca/errors";
import type { Equatable } from "@/zirca/protocols";
import type { URI } from "@/zirca/URI";
import type { BackgroundImage } from "./BackgroundImage";

/** The stored form; the type tells which kind of background reads it. */
export interface TypedBackgroundJSON {
  readonly type: string;
}

export interface BackgroundJSONOptions {
  /** Write the id of an image in place of its record, as page layouts do. */
  readonly referenceById?: boolean;
}

/** Where images that are stored by their id are found: the design elements. */
export interface BackgroundImages {
  getBackground(id: string): BackgroundImage;
}

interface BackgroundClass {
  fromJSON(
    json: TypedBackgroundJSON,
    baseURI?: URI | string | null,
    designElements?: BackgroundImages | null,
  ): AbstractBackground;
}

const kinds = new Map<string, BackgroundClass>();

/** Registers a kind of background under the type by which it is stored. */
export function background(type: string) {
  return (kind: BackgroundClass): void => {
    kinds.set(type, kind);
  };
}

export function getBackgroundKind(type: string): BackgroundClass {
  const kind = kinds.get(type);
  if (kind === undefined) throw new IllegalArgumentError(`Unknown background type: ${type}`);
  return kind;
}

/** What lies behind the elements of a page or a spread. Immutable, and shared by their copies. */
export abstract class AbstractBackground implements Equatable {
  abstract equals(other: unknown): boolean;

  abstract toJSON(options?: BackgroundJSONOptions): TypedBackgroundJSON;

  /** Whether drawing it needs files of the design content. */
  isUsingExternalResources(): boolean {
    return false;
  }
}
