import { register } from "@/nuvel/core/registry";
import { LocalizedString } from "@/nuvel/core/text/localized-string";
import type { LocalizedPresentationRecord } from "../records/presentation";
import { PresentationResource } from "./resource";

/** One resource a locale; the entry "c" holds for every locale without one of its own. */
export class LocalizedPresentationResources {
  static {
    register(this, "qem.presentation.LocalizedPresentationResources");
  }

  private readonly resources: Readonly<Record<string, PresentationResource>>;
  /** The resources' own keys as localised texts: so both choose by the same rules. */
  private readonly keys: LocalizedString;

  constructor(private readonly records: LocalizedPresentationRecord) {
    const entries = Object.entries(records);
    this.resources = Object.fromEntries(
      entries.map(([locale, record]) => [locale, PresentationResource.fromObject(record)]),
    );
    this.keys = new LocalizedString(
      Object.fromEntries(entries.map(([locale]) => [locale, locale])),
    );
  }

  /** That of the current locale when none is given. */
  getResource(locale?: string | null): PresentationResource | null {
    return this.resources[this.keys.get(locale)] ?? null;
  }

  /** The entry for all locales decides. */
  isGlobal(): boolean {
    return this.resources["c"]?.isGlobal() ?? false;
  }

  toObject(): LocalizedPresentationRecord {
    return this.records;
  }

  static fromObject(records: LocalizedPresentationRecord): LocalizedPresentationResources {
    return new LocalizedPresentationResources(records);
  }
}
