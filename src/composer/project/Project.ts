import { Observable } from "rxjs";
import { EditablePicture } from "@/picture/EditablePicture";
import { QemPicture } from "@/picture/QemPicture";
import { expose } from "@/zirca/expose";
import type { Locale } from "@/zirca/Locale";
import { clone, equals } from "@/zirca/object";
import { type Signal, signal } from "@/zirca/Signal";
import { URI } from "@/zirca/URI";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import {
  recordChangeIndexedPropertyAction,
  recordChangePropertyAction,
} from "@/zirca/undo/undoActions";
import { Composition, type CompositionJSON } from "../composition/Composition";
import type { AutomaticCompositionChange } from "../composition/conversion";
import type { ProductType } from "../composition/ProductType";
import { correctProductDefinition } from "../definition/correctProductDefinition";
import type { Variables } from "../definition/definitionFunctions";
import type { Options } from "../definition/optionMappings";
import { ProjectSettings } from "../definition/ProjectSettings";
import type { ProductDefinition, ResolvedDefinition } from "../definition/productDefinition";
import { resolveExpressionJSON } from "../definition/resolveExpressionJSON";
import type { ViewModels } from "../model/ViewModels";
import { getProductTemplate } from "../template/registry";
import { findSource, keepSources } from "./conversionSource";

/** Free entries by key; a text alone is the title. */
export type ProjectData = Readonly<Record<string, unknown>> | string;

/** The one stored form of a design, on the server and on devices. */
export interface ProjectJSON {
  readonly productDefinition: ProductDefinition;
  readonly options?: Options;
  readonly locale?: string | null;
  readonly variables?: Variables;
  readonly composition: CompositionJSON;
  readonly lastModified?: number | null;
  readonly data?: ProjectData;
  /** In older files only. */
  readonly title?: string | null;
}

export interface ProjectState {
  readonly productDefinition: ProductDefinition;
  readonly settings: ProjectSettings;
  readonly composition: Composition;
}

/** Tells where a picture of the platform is to be loaded from instead, if anywhere. */
export type PictureCheck = (
  pictureId: string,
  enhance: boolean,
) => { readonly url: string; readonly enhance: boolean } | null | undefined;

/** A copy of the definition with the values that its expressions have for the settings. */
export function resolveProductDefinition(
  definition: ProductDefinition,
  settings: ProjectSettings,
): ResolvedDefinition {
  return resolveExpressionJSON(definition, settings.getModel()) as ResolvedDefinition;
}

/** One design: the definition of its product, the settings chosen for it, and its pages. */
@expose("composer.Project")
export class Project extends AbstractTransactionable {
  /** The product or its page groups have changed. Edits within pages are reported by the composition. */
  @signal readonly onChange!: Signal<Project>;

  /** With its expressions, which are evaluated anew for each use. */
  private productDefinition: ProductDefinition;
  private composition!: Composition;
  private readonly data: Map<string, unknown>;
  private viewModels: ViewModels | null = null;
  private isAwaitingReplay = false;

  constructor(
    productDefinition: ProductDefinition,
    private settings: ProjectSettings,
    composition: Composition,
    data?: ProjectData | null,
    private lastModified = 0,
  ) {
    super();
    this.productDefinition = clone(productDefinition, true);
    this.data = new Map(Object.entries(toRecord(data)));
    this.setComposition(composition);
  }

  static create(productDefinition: ProductDefinition, settings = new ProjectSettings()): Project {
    const resolved = resolveProductDefinition(
      correctProductDefinition(productDefinition),
      settings,
    );
    const template = getProductTemplate(resolved.template);
    const composition = template.createComposition(resolved, settings);
    composition.autoLayout();
    template.convertComposition(composition, resolved, settings);
    return new Project(productDefinition, settings, composition);
  }

  /** The base URI is that of the stored project's own files. */
  static fromJSON(json: ProjectJSON, checkPictureOrBaseURI?: PictureCheck | URI | null): Project {
    const baseURI = checkPictureOrBaseURI instanceof URI ? checkPictureOrBaseURI : null;
    const definition = correctProductDefinition(json.productDefinition);
    const settings = new ProjectSettings(json.options, json.locale, json.variables);
    const productType =
      json.composition.productType ??
      (resolveProductDefinition(definition, settings).template as ProductType);
    const composition = Composition.fromJSON({ ...json.composition, productType }, baseURI);
    if (typeof checkPictureOrBaseURI === "function")
      checkPictures(composition, checkPictureOrBaseURI);
    if (baseURI) definition.baseURI ??= baseURI.toString();
    const data = { ...toRecord(json.data), ...toRecord(json.title) };
    return new Project(definition, settings, composition, data, json.lastModified ?? 0);
  }

  toJSON(): ProjectJSON {
    return {
      productDefinition: this.getProductDefinition(),
      options: this.getOptions(),
      locale: this.getLocale().toJSON(),
      variables: this.getVariables(),
      composition: this.composition.toJSON(),
      lastModified: this.lastModified,
      ...(this.data.size > 0 && { data: Object.fromEntries(this.data) }),
    };
  }

  clone(deep = false): Project {
    return new Project(
      this.productDefinition,
      this.settings,
      this.composition.clone(deep),
      Object.fromEntries(this.data),
    );
  }

  getProductDefinition(): ProductDefinition {
    return clone(this.productDefinition, true);
  }

  getProductType(): ProductType {
    return resolveProductDefinition(this.productDefinition, this.settings).template as ProductType;
  }

  getSettings(): ProjectSettings {
    return this.settings;
  }

  getOptions(): Record<string, string> {
    return this.settings.getOptions();
  }

  getOption(name: string): string | null {
    return this.settings.getOption(name);
  }

  getLocale(): Locale {
    return this.settings.getLocale();
  }

  setLocale(locale: Locale | string): this {
    this.convert(this.productDefinition, this.settings.setLocale(locale));
    return this;
  }

  getVariables(): Record<string, unknown> {
    return this.settings.getVariables();
  }

  setVariables(variables: Variables): this {
    this.convert(this.productDefinition, this.settings.setVariables(variables));
    return this;
  }

  getVariable(name: string): unknown {
    return this.settings.getVariable(name);
  }

  setVariable(name: string, value: unknown): this {
    this.convert(this.productDefinition, this.settings.setVariable(name, value));
    return this;
  }

  /** Makes the design that of another product or other settings. Returns what that has cost it. */
  convert(
    productDefinition: ProductDefinition,
    settings: ProjectSettings,
  ): AutomaticCompositionChange[] {
    correctProductDefinition(productDefinition);
    if (equals(productDefinition, this.productDefinition) && settings.equals(this.settings))
      return [];

    const resolved = resolveProductDefinition(productDefinition, settings);
    const template = getProductTemplate(resolved.template);
    const made = template.createComposition(resolved, settings);
    const { source, isBuilt } = findSource(this.composition, made);
    // A cover that an earlier option has taken was told of then.
    const hadCover = this.composition.hasCoverSpread();
    const wasModified = this.getLastModified() > 0;
    let changes: AutomaticCompositionChange[] = [];
    if (!isBuilt) {
      changes = made.convertTo(source);
      made.reapplyAutoLayout();
      template.convertComposition(made, resolved, settings);
      keepSources(this.composition, made);
    }
    const composition = isBuilt ? source : made;
    this.setState({ productDefinition: clone(productDefinition, true), settings, composition });
    // A design that comes back stands in the history, which hears of its changes only now.
    if (isBuilt) template.convertComposition(source, resolved, settings);
    if (!wasModified) this.resetLastModified();
    return hadCover ? changes : [];
  }

  private getState(): ProjectState {
    const { productDefinition, settings, composition } = this;
    return { productDefinition, settings, composition };
  }

  setState(state: ProjectState): void {
    const previous = this.getState();
    this.productDefinition = state.productDefinition;
    this.settings = state.settings;
    this.setComposition(state.composition);
    recordChangePropertyAction(this, this.setState, previous, state);
    this.change();
  }

  getComposition(): Composition {
    return this.composition;
  }

  /** The current composition, at once and after each change of the project. */
  observeComposition(): Observable<Composition> {
    return new Observable((subscriber) => {
      const emit = () => subscriber.next(this.composition);
      emit();
      return this.onChange.subscribe(emit);
    });
  }

  private setComposition(composition: Composition): void {
    const old: Composition | undefined = this.composition;
    if (composition === old) return;
    old?.setTransactionManager(null);
    old?.onAddPageGroup.disconnect(this.pageGroupsChange, this);
    old?.onRemovePageGroup.disconnect(this.pageGroupsChange, this);
    this.composition = composition;
    composition.onAddPageGroup.connect(this.pageGroupsChange, this);
    composition.onRemovePageGroup.connect(this.pageGroupsChange, this);
    composition.setTransactionManager(this.getTransactionManager());
  }

  getViewModels(): ViewModels {
    if (!this.viewModels) {
      const resolved = resolveProductDefinition(this.productDefinition, this.settings);
      this.viewModels = getProductTemplate(resolved.template).createViewModels(
        resolved,
        this.settings,
        this.composition,
      );
    }
    return this.viewModels;
  }

  isUsingExternalResources(): boolean {
    return this.composition.isUsingExternalResources();
  }

  getData(key: string): unknown {
    return this.data.get(key) ?? null;
  }

  /** Can be undone, but doesn't count as a change of the design. Null removes the entry. */
  setData(key: string, value: unknown): void {
    const oldValue = this.getData(key);
    if ((value ?? null) === oldValue) return;
    if (value == null) this.data.delete(key);
    else this.data.set(key, value);
    recordChangeIndexedPropertyAction(this, this.setData, key, oldValue, value ?? null);
  }

  removeData(key: string): void {
    this.setData(key, null);
  }

  getTitle(): string | null {
    return this.getData("title") as string | null;
  }

  setTitle(title: string | null): void {
    this.setData("title", title);
  }

  /** Milliseconds since the epoch; 0 until the design is changed. */
  getLastModified(): number {
    return Math.max(this.lastModified, this.composition.getLastModified());
  }

  resetLastModified(): void {
    this.lastModified = 0;
    this.composition.resetLastModified();
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    this.composition.setTransactionManager(manager);
  }

  /**
   * Undo and redo of a new order take out and put back the groups one by one. No views can be built in
   * between, so the listeners hear of it once, when the manager is done.
   */
  private pageGroupsChange(): void {
    const manager = this.getTransactionManager();
    if (!manager?.isProcessing()) {
      this.change();
    } else if (!this.isAwaitingReplay) {
      this.isAwaitingReplay = true;
      const finish = () => {
        if (!manager.onChange.isConnected(finish)) return;
        manager.onChange.disconnect(finish);
        this.isAwaitingReplay = false;
        this.change();
      };
      manager.onChange.connect(finish);
      // A failed operation is rolled back without a signal.
      queueMicrotask(finish);
    }
  }

  private change(): void {
    this.viewModels = null;
    this.lastModified = Date.now();
    this.onChange.emit(this);
  }
}

function toRecord(data: ProjectData | null | undefined): Readonly<Record<string, unknown>> {
  return typeof data === "string" ? { title: data } : (data ?? {});
}

function checkPictures(composition: Composition, check: PictureCheck): void {
  for (const element of composition.getPictureElements()) {
    const editable = element.getEditablePicture();
    const picture = element.getPicture();
    if (!editable || !(picture instanceof QemPicture)) continue;
    const result = check(picture.getId(), element.isEnhance());
    if (!result) continue;
    const suffix = result.enhance ? "-enhanced" : "";
    const remote = picture.toRemotePicture(
      picture.getId() + suffix,
      result.url,
      picture.getLocalId() + suffix,
    );
    element.setEnhance(result.enhance);
    element.setEditablePicture(
      new EditablePicture(remote, editable.getCropping(), editable.getFilters()),
    );
  }
}
