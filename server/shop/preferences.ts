import { categories } from "./catalogueRecord";
import { cancellationTerms, imprint, termsOfUse } from "./legal";

export const operatorId = "99600055";

const field = (mandatory: boolean, more: Readonly<Record<string, unknown>> = {}) => ({
  mandatory,
  showInBilling: true,
  showInShipping: true,
  showInRegister: true,
  ...more,
});

/** Posters stand with the other things for the wall, not on the start page. */
const productCategories = categories
  .filter(({ name }) => name !== "posters")
  .map(({ name }) => ({
    id: name,
    ...(name === "canvas" && { subCategories: [{ id: "posters" }] }),
  }));

/** How the application is set up for this shop. `baseUrl` ends with a slash. */
export const preferencesFor = (baseUrl: string) => ({
  runtime: "browser",
  platform: "browser",
  device: "universal",
  buildType: "release",
  operationMode: "online",
  locales: ["fr_FR"],
  operator: { id: operatorId, locale: "fr_FR", country: "FR" },
  app: { name: "Mervale Photo", defaultLocale: "fr" },
  qem: { baseUrl, localBaseUrl: baseUrl },
  crashReporter: {
    enabled: false,
    baseUrl,
    sendErrorsEnabled: true,
    sendErrorsDefaultValue: false,
  },
  branding: {
    colors: {
      "primary-color": "#1f6f5c",
      "secondary-color": "#397af2",
      "selection-color": "#397af2",
      "alert-color": "#b3261e",
    },
    body: {
      "body-bg": "#f6f4f0",
      "body-bg-lighter": "#fff",
      "body-font-color": "#24302c",
      "body-font-color-alt": "#fff",
      "body-font-family": "'Roboto UI', Roboto, system-ui, sans-serif",
      "content-font-color": "#5a6661",
      "content-font-size-tiny-phone": "12",
      "content-font-size-small": "14",
    },
    buttons: {
      "button-bg-color": "#1f6f5c",
      "button-continue-bg-color": "#1f6f5c",
      "button-radius": "999px",
    },
    controls: {
      "box-bg-color": "#fff",
      "box-border-color": "#e3dfd7",
      "box-head-bg-color": "#f6f4f0",
      "box-radius": "12px",
    },
    "global-styles": { "global-radius": "6px" },
    fonts: { defaultFontName: "Roboto" },
    products: {
      "max-products-per-row": "3",
      "max-products-per-row-start": "3",
      "show-prices-start": true,
      "price-original-font-color": "#5a6661",
      "price-highlight-font-color": "#b3261e",
      "product-bg-color": "#fff",
      "product-border-width": "0",
      "product-radius": "12px",
    },
    "start-page": { "show-carousel": false },
    productCategories,
    addressFormFields: {
      salutation: field(false, { list: "salutations" }),
      firstName: field(true),
      lastName: field(true),
      // Customers who register only to keep a design give their address later, when they order.
      street: field(true, { showInRegister: false }),
      zip: field(true, { showInRegister: false }),
      city: field(true, { showInRegister: false }),
      billingCountry: field(true, { list: "billingCountries", showInShipping: false }),
      shippingCountry: field(true, {
        list: "shippingCountries",
        showInBilling: false,
        showInRegister: false,
      }),
    },
    legal: {
      showLegalInfoOnStartPage: true,
      termsOfUse,
      cancellationTerms,
      imprint,
      deliveryInfoUrl: `${baseUrl}legal/livraison`,
      paymentInfoUrl: `${baseUrl}legal/paiement`,
      privacyPolicyUrl: `${baseUrl}legal/confidentialite`,
      orderConfirmLinks: ["termsOfUse", "privacyPolicyUrl", "cancellationTerms"],
    },
    editor: { helpUri: `${baseUrl}legal/aide`, autoSave: true, saveReminderTimeout: 600 },
    isAvailable: { socialNetworks: false },
    checkout: {
      externalCheckoutSuccessTrigger: "success",
      externalCheckoutFailureTrigger: "failure",
    },
    payment: {
      successTriggerUrl: `${baseUrl}checkout/paymentFormbasedSuccessPopup.html`,
      failureTriggerUrl: `${baseUrl}checkout/paymentFormbasedFailurePopup.html`,
    },
    nuvelConfig: {
      "qem.upload.picture.resize.keepColorProfile": true,
      // Their transparency is kept and printed, so the older editors must show it.
      "qem.pngSupport.enable": true,
    },
    featureToggles: {
      imagingWorker: true,
      preview3D: true,
      tenzoStickers: true,
      tenzoFrames: true,
      tenzoDesignedBackgrounds: true,
      tenzoDesignedLayouts: true,
      zoduRazer: { bleedPartiallyCoveredWarning: true },
    },
    tenzoConfig: {
      "designContent.serviceUrl": `${baseUrl}designContent`,
      // Unset, each photo's quality is searched for, which takes seconds.
      "picture.upload.optimize.compressionQuality": 98,
    },
  },
});
