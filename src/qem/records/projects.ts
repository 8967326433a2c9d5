/*
 * Plain data about a project, such as its product, chosen options and size, and separately the
 * resources it uses: backgrounds and cliparts by URI, effects by the id of their group.
 */
import type { OptionChoice } from "./values";

export interface ProjectDescriptorRecord {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly productId: number;
  readonly productGroupId: number | null;
  readonly available: boolean;
  readonly options: OptionChoice;
  /** Milliseconds since 1970. */
  readonly lastModified: number;
  /** Milliseconds since 1970; -1 for none. */
  readonly expiration: number;
  readonly sizeInBytes: number;
}

export interface ProjectResourcesRecord {
  readonly backgroundUris: readonly string[];
  readonly clipartUris: readonly string[];
  readonly decoEffectGroupIds: readonly string[];
}
