import { IllegalArgumentError } from "@/zirca/errors";
import { fetch } from "@/zirca/fetch";
import { isRecord } from "@/zirca/object";
import type { PageLayoutProviderJSON } from "../composition/layout/PageLayoutProvider";
import type { Mapped } from "./optionMappings";

/** The file "definition.json" of a product, as it is stored: any value may be an expression object. */
export type ProductDefinition = Record<string, unknown>;

/** A null member switches that part of the drawing off; a missing one keeps the default. */
export interface BleedStyle {
  readonly fillColor?: Mapped<string>;
  readonly strokeColor?: Mapped<string>;
  readonly hachures?: Mapped<number>;
}

export interface SceneMaterial {
  readonly baseColor?: Mapped<string>;
  readonly baseTexture?: Mapped<string>;
}

/** A definition whose expressions have been evaluated, with the keys that all templates share. */
export interface ResolvedDefinition {
  readonly template: string;
  /** What the relative URLs of the definition start from. */
  readonly baseURI?: string;
  readonly pageLayoutProviders?: readonly PageLayoutProviderJSON[] | null;
  /** Each view ends a print file. */
  readonly separateFiles?: boolean;
  readonly sceneOptions?: { readonly materials?: Readonly<Record<string, SceneMaterial>> };
  readonly bleedStyle?: BleedStyle | null;
  readonly [key: string]: unknown;
}

export function isCanvasDefinition(definition: { readonly template?: unknown }): boolean {
  return definition.template === "canvas";
}

const cache = new Map<string, ProductDefinition>();
let definitionsUrl: string | undefined;

/** Sets where definitions are loaded from; without it they come from the platform. */
export function setProductDefinitionsUrl(url?: string): void {
  definitionsUrl = url;
}

/** Forgets the loaded definitions. Projects are not affected, since each has its own copy. */
export function clearProductDefinitions(): void {
  cache.clear();
}

export function getProductDefinition(idOrURL: string): Promise<ProductDefinition> {
  if (idOrURL.indexOf("://") > 0) return loadProductDefinition(idOrURL);
  return loadProductDefinition(
    definitionsUrl
      ? `${definitionsUrl}/${idOrURL}/definition.json`
      : qem.getAbsoluteUrl(qem.core.paths.design.productDefinition(idOrURL), true),
  );
}

/** Every caller gets the cached record itself. */
export async function loadProductDefinition(url: string): Promise<ProductDefinition> {
  const cached = cache.get(url);
  if (cached) return cached;

  const host = globalThis.location?.host;
  const query = host ? `${url.indexOf("?") > 0 ? "&" : "?"}referringHost=${host}` : "";
  const definition = await fetch(url + query, "json");
  if (!isRecord(definition)) throw new IllegalArgumentError(`Not a product definition: ${url}`);
  definition.baseURI ??= url;
  cache.set(url, definition);
  return definition;
}
