import { IllegalArgumentError } from "@/zirca/errors";
import type { Page } from "../Page";
import type { PageLayoutGroup } from "./PageLayoutGroup";

export interface PageLayoutProviderJSON {
  readonly type: string;
}

interface ProviderClass {
  fromJSON(json: never): PageLayoutProvider;
}

const providerClasses = new Map<string, ProviderClass>();

/** Registers a kind of provider under the type by which definitions and designs name it. */
export function pageLayoutProvider(type: string) {
  return (providerClass: ProviderClass): void => {
    providerClasses.set(type, providerClass);
  };
}

/** A source of layout groups. The kinds register themselves; `pageLayoutProviders` imports them all. */
export abstract class PageLayoutProvider {
  /** Its layouts span whole spreads. */
  readonly multipage: boolean = false;
  /** Its layouts suit any single page, so they can serve a page whose spread has lost its layout. */
  readonly isSinglePage: boolean = false;

  static fromJSON(json: PageLayoutProviderJSON): PageLayoutProvider {
    const providerClass = providerClasses.get(json.type);
    if (!providerClass)
      throw new IllegalArgumentError(`Unknown page layout provider type: ${json.type}`);
    return providerClass.fromJSON(json as never);
  }

  /** Appends to `result` and returns it. */
  abstract getPageLayoutGroups(page: Page, result?: PageLayoutGroup[]): PageLayoutGroup[];
  abstract toJSON(): PageLayoutProviderJSON;
  abstract clone(): PageLayoutProvider;
}
