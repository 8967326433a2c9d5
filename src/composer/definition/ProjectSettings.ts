import { Locale } from "@/zirca/Locale";
import { clone, equals, filter } from "@/zirca/object";
import { type DefinitionModel, definitionFunctions, type Variables } from "./definitionFunctions";
import { getEntry, type Options } from "./optionMappings";

/** All that the values of a product definition may depend on. Immutable: the setters return new settings. */
export class ProjectSettings {
  private readonly options: Options;
  private readonly locale: Locale;
  private readonly variables: Variables;

  constructor(
    options?: Options | null,
    locale?: Locale | string | null,
    variables?: Variables | null,
  ) {
    this.options = { ...options };
    this.locale = typeof locale === "string" ? new Locale(locale) : (locale ?? Locale.getDefault());
    this.variables = clone(variables ?? {}, true);
  }

  equals(other: unknown): boolean {
    return (
      other instanceof ProjectSettings &&
      this.locale.equals(other.locale) &&
      equals(this.options, other.options) &&
      equals(this.variables, other.variables)
    );
  }

  getLocale(): Locale {
    return this.locale;
  }

  setLocale(locale: Locale | string): ProjectSettings {
    return this.unlessEqual(new ProjectSettings(this.options, locale, this.variables));
  }

  getOptions(): Record<string, string> {
    return { ...this.options };
  }

  setOptions(options: Options): ProjectSettings {
    return this.unlessEqual(new ProjectSettings(options, this.locale, this.variables));
  }

  getOption(name: string): string | null {
    return getEntry(this.options, name) ?? null;
  }

  getVariables(): Record<string, unknown> {
    return clone(this.variables, true);
  }

  setVariables(variables: Variables): ProjectSettings {
    return this.unlessEqual(new ProjectSettings(this.options, this.locale, variables));
  }

  getVariable(name: string): unknown {
    return getEntry(this.variables, name) ?? null;
  }

  /** Null removes the variable. */
  setVariable(name: string, value: unknown): ProjectSettings {
    const { variables } = this;
    return this.setVariables(
      value == null ? filter(variables, (key) => key !== name) : { ...variables, [name]: value },
    );
  }

  /** The one model of all projects, filled with these settings: use it at once and don't keep it. */
  getModel(): DefinitionModel {
    const { options, variables, locale } = this;
    return Object.assign(definitionFunctions, { options, variables, locale });
  }

  private unlessEqual(settings: ProjectSettings): ProjectSettings {
    return this.equals(settings) ? this : settings;
  }
}
