/*
 * Derives the preferences of each named variant from the ones that preferencesFor gives for the
 * same base url. A name is looked up in the table, its row is called with that url, and the
 * outcome is laid over the common preferences by merge. Merging copies each record it descends
 * into, so neither the base nor constants shared between rows are changed.
 */
import { isRecord } from "../http/Call";
import { preferencesFor } from "./preferences";

type Settings = Readonly<Record<string, unknown>>;

/**
 * Shared by two rows below, which is possible because merge never writes into its arguments.
 */
const withCloudAlbums = { isAvailable: { socialNetworks: true } };

/** The container tells where its offline data lie. */
const inContainer = (runtime: string, platform: string, baseUrl: string): Settings => ({
  runtime,
  platform,
  operationMode: "offline",
  qem: { localBaseUrl: "" },
  kelo: { baseUrl: `${baseUrl}kelo/` },
  branding: {
    featureToggles: {
      exportSavedProjects: true,
      tenzoProjectOfflineStorageEnabled: true,
      allowCloudToLocalProjectSaving: true,
    },
  },
});

/**
 * The same build under "/as/NAME/", set up as another retailer would. Each row says in what its preferences
 * differ from the sample shop's: records are merged key by key, anything else replaces. `baseUrl` is the
 * server's root, with a slash at its end.
 */
const variants: Readonly<Record<string, (baseUrl: string) => Settings>> = {
  navigation: () => ({ branding: { featureToggles: { enableShopNavigation: true } } }),
  carousel: () => ({
    branding: {
      "start-page": { "show-carousel": true },
      products: { "show-product-list-button": true },
      legal: { enableCookieConsentMiniFooter: true },
      featureToggles: { showProductPriceExpiration: true },
      productCategories: [
        { id: "books", overviewLayout: "large" },
        { id: "canvas", subCategories: [{ id: "posters" }] },
        { id: "prints" },
        { id: "cards", itemsPerLine: 2 },
        { id: "calendars" },
        { id: "gifts" },
      ],
    },
  }),
  cloud: () => ({ branding: withCloudAlbums }),
  booklet: () => ({ branding: { simpleUpselling: { active: true, productId: 1033 } } }),
  // The toggle is itself a record here; merge descends into it, so its other keys, if the base has
  // any, remain.
  collage: () => ({
    branding: { featureToggles: { zoduRazer: { multipleElementsPerPageAllowed: true } } },
  }),
  "external-checkout": () => ({ branding: { checkout: { "use-external-checkout": true } } }),
  "shadow-cart": (baseUrl) => ({
    branding: {
      checkout: {
        shadowCartUrl: `${baseUrl}external/shadowCart`,
        shadowCartSuccessUrl: `${baseUrl}external/result?state=success`,
        shadowCartFailureUrl: `${baseUrl}external/result?state=failure`,
      },
    },
  }),
  // Only phones and tablets of the two mobile platforms register this way.
  "embedded-registration": (baseUrl) => ({
    platform: "android",
    branding: {
      registration: {
        "use-embedded-registration": true,
        embeddedRegistrationUrl: `${baseUrl}external/registration`,
        embeddedRegistrationSuccessTrigger: "registered",
        embeddedRegistrationFailureTrigger: "abandoned",
      },
    },
  }),
  "long-forms": () => ({
    branding: {
      addressFormFields: {
        salutation: { mandatory: true },
        street: { showInRegister: true },
        zip: { showInRegister: true },
        city: { showInRegister: true },
        province: {
          list: "provinces",
          showInBilling: true,
          showInShipping: true,
          showInRegister: true,
        },
        phoneNumber: { showInBilling: true },
      },
      checkout: { showCheckoutOptions: { acceptNewsletters: true, imageEnhancement: true } },
      legal: { paymentInfoUrl: "" },
      nuvelConfig: { "qem.tracking.enabled": true },
    },
  }),
  phone: (baseUrl) => inContainer("phone", "android", baseUrl),
  // Merged rather than spread, because both sides have a "branding": a spread would drop the
  // feature toggles that inContainer sets.
  osx: (baseUrl) =>
    merge(inContainer("osx", "osx", baseUrl), {
      device: "desktop",
      // Here a wider window has no more tiles in a line, up to the widest ones.
      branding: { products: { "min-products-per-row": "3", "min-products-per-row-start": "3" } },
    }),
  // A spread is enough here, as only a key of the top level changes. The local base urls and the
  // feature toggles of the container stay, although the mode is "online".
  ios: (baseUrl) => ({ ...inContainer("osx", "ios", baseUrl), operationMode: "online" }),
  // As with osx, merging keeps the container's feature toggles beside the cloud albums in
  // "branding".
  windows: (baseUrl) =>
    merge(inContainer("windows", "windows", baseUrl), {
      device: "desktop",
      branding: withCloudAlbums,
    }),
  // Changes looks only, and just the keys named here; neighbouring colours and sizes come from the
  // base.
  plum: () => ({
    branding: {
      colors: { "primary-color": "#7a2e62", "secondary-color": "#b4530f" },
      body: { "body-bg": "#f7f3f6", "body-font-color": "#2e2430" },
      buttons: {
        "button-bg-color": "#7a2e62",
        "button-continue-bg-color": "#7a2e62",
        "button-radius": "4px",
      },
      controls: { "box-border-color": "#e2d9e0", "box-radius": "4px" },
      products: { "product-radius": "4px" },
    },
  }),
};

/** Undefined when there is no variant of that name. */
export function variantPreferences(name: string, baseUrl: string): Settings | undefined {
  // The name comes first through isVariant, since plain indexing would also find inherited members
  // such as "constructor" and call them.
  const variant = isVariant(name) ? variants[name] : undefined;
  return variant && merge(preferencesFor(baseUrl), variant(baseUrl));
}

/**
 * Counts only the table's own keys, so names that every object inherits are no variants.
 */
export function isVariant(name: string): boolean {
  return Object.hasOwn(variants, name);
}

/**
 * Lays changes over base and returns a new record. Keys can be added or replaced but not removed:
 * { a: { x: 1, y: 2 } } with { a: { y: 3 } } gives { a: { x: 1, y: 3 } }.
 */
function merge(base: Settings, changes: Settings): Settings {
  // A shallow copy: values that no change touches are the same objects as in base, so callers
  // should treat the result as read-only.
  const merged = { ...base };
  for (const [key, change] of Object.entries(changes)) {
    const value = base[key];
    // Descends only when both sides are records. Where the base has no such key, or a plain value,
    // the change is taken whole.
    merged[key] = isRecord(value) && isRecord(change) ? merge(value, change) : change;
  }
  return merged;
}
