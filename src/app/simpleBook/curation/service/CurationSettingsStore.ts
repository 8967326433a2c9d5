import { Injectable } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import { clone } from "@/zirca/object";
import { keepText } from "../../../utils/keepText";
import { type CurationSettings, defaultCurationSettings } from "./curationSettings";

const STORAGE_KEY = "curationSettings";

/** The settings of the analysis, kept in the local storage. */
@Injectable({ providedIn: "root" })
export class CurationSettingsStore {
  private readonly current = new BehaviorSubject(defaultCurationSettings);
  readonly settings$ = this.current.asObservable();

  constructor() {
    this.load();
    this.settings$.subscribe((settings) => this.persist(settings));
  }

  /** A copy. */
  get settings(): CurationSettings {
    return clone(this.current.value, true);
  }

  set settings(settings: CurationSettings) {
    this.current.next(clone(settings, true));
  }

  load(): void {
    try {
      this.settings = fillUp(
        defaultCurationSettings,
        JSON.parse(localStorage.getItem(STORAGE_KEY) ?? "null"),
      );
    } catch (error) {
      console.warn("The stored curation settings are damaged:", error);
      this.settings = defaultCurationSettings;
    }
  }

  persist(settings: CurationSettings): void {
    keepText(localStorage, STORAGE_KEY, JSON.stringify(settings));
  }

  resetSettingsToDefault(): void {
    console.log("RESET");
    this.settings = defaultCurationSettings;
  }
}

/** Takes from the stored value what has the type of its default. */
function fillUp<Value>(defaults: Value, stored: unknown): Value {
  if (stored === null || typeof stored !== typeof defaults) return defaults;
  if (typeof defaults !== "object" || defaults === null) return stored as Value;
  const entries = Object.entries(defaults).map(([key, value]) => [
    key,
    fillUp(value, Reflect.get(stored as object, key)),
  ]);
  return Object.fromEntries(entries);
}
