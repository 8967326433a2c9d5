/*
 * Fetches the definitions of backgrounds, cliparts, effects, page layouts, packages and effect
 * groups, turns them into model objects and keeps them in one store per kind. A load finds the
 * route for its URI or id and hands the request to the store, which shares it among callers. Where
 * the route leads to the content server, a failure is followed by a try at the platform server.
 * The getters read the same stores without waiting, so a load must have ended before they are
 * called. Clearing the cache exchanges all stores at once, and reloaded resources are new objects.
 */
import { register } from "@/nuvel/core/registry";
import { get, type RequestOptions } from "../core/ajax";
import { cloudResourceConfiguration } from "./cloud";
import { DecoEffect, DecoEffectGroup } from "./model/deco-effect";
import { Package } from "./model/package";
import { PageLayout } from "./model/page-layout";
import { Background, Clipart } from "./model/resource";
import { ResourceInfo } from "./model/resource-info";
import { ResourceStore } from "./resource-store";
import { decoEffectGroupRouter, jsonRouter, type Route, toServerPath } from "./routers";

/**
 * A function because `clearCache` needs a fresh set. The text names the subject in error messages,
 * as in "Unable to load resource qem:/resources/SMP/backgrounds/none".
 */
const createStores = () => ({
  decoEffects: new ResourceStore<DecoEffect>("resource"),
  cliparts: new ResourceStore<Clipart>("resource"),
  backgrounds: new ResourceStore<Background>("resource"),
  pageLayouts: new ResourceStore<PageLayout>("resource"),
  packages: new ResourceStore<Package>("resource"),
  decoEffectGroups: new ResourceStore<DecoEffectGroup>("deco effect group"),
});

/**
 * Met by a model class itself through its static `fromObject`, so the class is passed, not an
 * instance.
 */
interface ResourceClass<Resource, Definition> {
  fromObject(definition: Definition): Resource;
}

/** Loads the design content of the older editor and keeps it. */
export class Resources {
  static {
    register(this, "qem.resources.Resources");
  }

  /** Replaced as a whole, so that late answers find their way into the old ones only. */
  private stores = createStores();

  loadBackground(uri: string): Promise<Background> {
    return this.loadResourceDefinition(uri, this.stores.backgrounds, Background);
  }

  loadClipart(uri: string): Promise<Clipart> {
    return this.loadResourceDefinition(uri, this.stores.cliparts, Clipart);
  }

  loadDecoEffect(uri: string): Promise<DecoEffect> {
    return this.loadResourceDefinition(uri, this.stores.decoEffects, DecoEffect);
  }

  loadPageLayout(uri: string): Promise<PageLayout> {
    return this.loadResourceDefinition(uri, this.stores.pageLayouts, PageLayout);
  }

  loadPackage(uri: string): Promise<Package> {
    return this.loadResourceDefinition(uri, this.stores.packages, Package);
  }

  loadDecoEffectGroup(groupId: string): Promise<DecoEffectGroup> {
    // Groups are kept by id, not by URI. No check of the route is needed here, since `loadRouted`
    // makes it.
    return this.stores.decoEffectGroups.load(groupId, () =>
      loadRouted(
        decoEffectGroupRouter.route(groupId),
        decoEffectGroupRouter.fallbackRoute(groupId),
        DecoEffectGroup,
        "decoeffect group",
      ),
    );
  }

  /** Loads a resource by its definition, from wherever that is served, and keeps it in the store. */
  async loadResourceDefinition<Resource, Definition>(
    uri: string,
    store: ResourceStore<Resource>,
    type: ResourceClass<Resource, Definition>,
  ): Promise<Resource> {
    // As the method is async, an error thrown while routing reaches the caller as a rejection.
    const route = jsonRouter.route(uri);
    if (!cloudResourceConfiguration.isCloudUri(route.uri)) {
      // Only the credentials flag is taken from the route. The address comes from `toServerPath`
      // in `loadResource`, which for qem:/resources/SMP/backgrounds/pois ends in
      // /qem/vrx/resources/SMP/backgrounds/pois.
      const { withCredentials } = route;
      return this.loadResource(uri, store, { ...definitionOptions(type), withCredentials });
    }
    const fallback = { uri: toServerPath(uri), withCredentials: true };
    // The key is the resource's own URI, not the address asked, so the getters find it whichever
    // server answered.
    return store.load(uri, () => loadRouted(route, fallback, type, "resource"));
  }

  /** Loads a resource from the platform server, or from another URI, and keeps it in the store. */
  loadResource<Resource, Definition>(
    uri: string,
    store: ResourceStore<Resource>,
    options: RequestOptions<Definition, Resource>,
    overridePath = toServerPath(uri),
  ): Promise<Resource> {
    // The key stays `uri` even when `overridePath` leads elsewhere: of two callers with different
    // paths for one URI, the first decides what both get. `cache` stands after the spread and so
    // overrules the caller's options.
    return store.load(uri, () => get(overridePath, { ...options, cache: true }));
  }

  /** True also for what could not be loaded: getting it then raises the reason. */
  isBackgroundLoaded(uri: string): boolean {
    return this.stores.backgrounds.isLoaded(uri);
  }

  getBackground(uri: string): Background {
    return this.stores.backgrounds.get(uri);
  }

  isClipartLoaded(uri: string): boolean {
    return this.stores.cliparts.isLoaded(uri);
  }

  getClipart(uri: string): Clipart {
    return this.stores.cliparts.get(uri);
  }

  isDecoEffectGroupLoaded(groupId: string): boolean {
    return this.stores.decoEffectGroups.isLoaded(groupId);
  }

  getDecoEffectGroup(groupId: string): DecoEffectGroup {
    return this.stores.decoEffectGroups.get(groupId);
  }

  getPackage(uri: string): Package {
    return this.stores.packages.get(uri);
  }

  /** Loads everything anew but the groups of effects, which load when they are needed. */
  async clearCache(): Promise<void> {
    // Taken out before the exchange, because the new stores have no keys yet. From the exchange
    // until a reload ends, the getters don't have the resource.
    const { decoEffects, cliparts, backgrounds, pageLayouts, packages } = this.stores;
    this.stores = createStores();
    // One resource that fails neither stops the others nor makes `clearCache` reject.
    await Promise.allSettled([
      ...decoEffects.getKeys().map((uri) => this.loadDecoEffect(uri)),
      ...cliparts.getKeys().map((uri) => this.loadClipart(uri)),
      ...backgrounds.getKeys().map((uri) => this.loadBackground(uri)),
      ...pageLayouts.getKeys().map((uri) => this.loadPageLayout(uri)),
      ...packages.getKeys().map((uri) => this.loadPackage(uri)),
    ]);
  }
}

function definitionOptions<Resource, Definition>(
  type: ResourceClass<Resource, Definition>,
): RequestOptions<Definition, Resource> {
  // The arrow function keeps `fromObject` a call on its class; passed on bare, it would lose its
  // `this`.
  return { map: (definition) => type.fromObject(definition), local: true, cache: true };
}

/** What a content server lacks, the platform server may still have. */
async function loadRouted<Resource, Definition>(
  route: Route,
  fallback: Route,
  type: ResourceClass<Resource, Definition>,
  subject: string,
): Promise<Resource> {
  const load = ({ uri, withCredentials }: Route) =>
    get(uri, { ...definitionOptions(type), withCredentials });
  // With any other route there is no second try, and its error goes to the caller.
  if (!cloudResourceConfiguration.isCloudUri(route.uri)) return load(route);
  try {
    // The `await` matters: a promise returned without it would reject outside the `try`, and the
    // fallback would never be asked.
    return await load(route);
  } catch (error) {
    console.warn(`Did not find ${subject}: ${route.uri}.`, error);
    // Any error leads here, not only a missing resource. If this load fails too, the caller gets
    // its error, and the first one is found only in the console.
    return load(fallback);
  }
}

export const resources = new Resources();
// The model gets its loader through a static field, because this module already imports the model
// and an import the other way would close a circle. It is set when this module is first imported.
ResourceInfo.resources = resources;
