/**
 * The request paths on which the platform client and a platform server agree. The folder `records` holds what
 * travels under them: wire values and records, which the server imports as well.
 *
 * A path function given ":name" returns the route pattern of that path.
 */
export const paths = {
  session: {
    state: "qem/session/state",
    locale: (locale: string) => `qem/session/locale?locale=${locale}`,
    clientId: "qem/cart/clientId",
    clientCheck: "qem/client/check",
    cloudResources: "cloudresources",
    webFonts: "qem/webFonts",
    webFontsCss: "qem/webFonts/css",
    track: (pageName: string) => `qem/tracker/track?pageName=${encodeURIComponent(pageName)}`,
    errors: "errors",
  },

  portfolio: {
    catalogue: "qem/portfolio",
    products: "qem/portfolio/products",
    product: (id: number | string) => `qem/portfolio/products/${id}`,
    tagProductIds: "qem/portfolio/tagProductIds",
    prices: "qem/priceportfolio",
    pricesVersion: "qem/priceportfolio/version",
    shop: "qem/shopportfolio",
  },

  presentation: {
    model: (type: string) => `qem/presentationResources/model/${type}`,
    image: (id: string) => `qem/presentationResources/image/${id}`,
  },

  design: {
    /** `id` may hold slashes. */
    productDefinition: (id: string) => `qem/productDefinition/${id}/definition.json`,
    olderDefinition: (id: string) => `qem/products/definition/${id}`,
    resources: "qem/vrx/resources",
    decoEffectGroup: (id: string) => `qem/vrx/resources/decoEffectGroup/${id}`,
    workflows: "qem/vrx/resources/workflows",
    resourceImage: (uri: string, size: number | string) =>
      `qem/vrx/resourceImage?uri=${encodeURIComponent(uri)}&size=${size}`,
  },

  pictures: {
    pictures: "qem/pictures",
    register: "qem/upload/register",
    upload: "qem/upload",
    uploadedPicture: (token: string) => `qem/upload/${token}/picture`,
    uploadedTextImage: (token: string) => `qem/upload/${token}/textImage`,
    picture: (id: string) => `qem/picture/${id}`,
    renderTextImage: (size: number) => `qem/composition/textimage?size=${size}`,
    textImage: (id: string) => `qem/composition/textimage/${id}`,
    validate: "qem/pictures/validate",
  },

  cart: {
    cart: "qem/cart",
    add: "qem/cart/item",
    item: (id: number | string) => `qem/cart/items/${id}`,
    project: (id: number | string) => `qem/cart/items/${id}/project`,
    itemPrice: (id: number | string) => `qem/cart/items/${id}/price`,
    priceOfItem: "qem/cart/items/price",
    create: "qem/cart/items/create",
    createForProduct: (productId: number | string) => `qem/cart/items/create/${productId}`,
    price: "qem/cart/price",
    validate: "qem/cart/validate",
    reservePictures: "qem/cart/pictures/reserve",
    reservationStatus: "qem/cart/pictures/status",
    options: "qem/cart/options",
    shipping: "qem/cart/shipping",
    payment: "qem/cart/payment",
    coupons: "qem/cart/coupons",
    tagItems: (tag: string) => `qem/cart/tagItems?tag=${encodeURIComponent(tag)}`,
  },

  checkout: {
    shippings: "qem/checkout/shippings",
    payments: "qem/checkout/payments",
    startOrder: "qem/checkout/startOrder",
    finishOrder: "qem/checkout/finishOrder",
    paymentUrl: (orderId: string) => `qem/checkout/paymentUrl?orderId=${orderId}`,
    orderState: (orderId: string, key: string) =>
      `qem/checkout/orderState?orderId=${orderId}&key=${key}`,
    orderNumber: "qem/checkout/orderNumber",
    cartOrderNumber: (itemIds: readonly number[] | "", clientId: string) =>
      `qem/checkout/cartOrderNumber?itemIds=${itemIds}&clientId=${clientId}`,
    cartOrdered: (itemIds: readonly number[] | "", clientId: string) =>
      `qem/checkout/cartOrdered?itemIds=${itemIds}&clientId=${clientId}`,
    options: "qem/checkout/options",
    shopLocation: "qem/checkout/shopLocation",
    shopLocations: (search: string) =>
      `qem/checkout/shopLocations?search=${encodeURIComponent(search)}`,
    orderedCart: (id: number | string) => `qem/checkout/orderedCart/${id}`,
    orderHistoryDetails: (orderId: number | string) => `qem/user/orderHistoryDetails/${orderId}`,
    orderHistoryItems: (orderId: number | string) => `qem/user/orderHistoryItems/${orderId}`,
    validateCountryUsage: (shippingId: number | string | null) =>
      `qem/user/validateCountryUsage?shippingId=${shippingId}`,
    storeExternalCart: "qem/externalcartclient/storecart",
  },

  user: {
    login: "qem/user/login",
    logout: "qem/user/logout",
    current: "qem/user/current",
    lostPassword: "qem/user/lostPassword",
    syncSsoUser: "qem/user/syncSsoUser",
    countries: "qem/user/countries",
    salutations: "qem/user/salutations",
    addresses: "/qem/user/addresses",
    saveAddress: "/qem/user/saveAddress",
    deleteAddress: (id: number | string) => `/qem/user/deleteAddress/${id}`,
    shippingAddress: "qem/user/shippingAddress",
    billingAddress: "qem/user/billingAddress",
    deviatingShippingAddress: "qem/user/deviatingShippingAddress",
    preferences: "qem/user/preferences",
  },

  projects: {
    projects: "qem/projects",
    project: (id: string) => `qem/projects/${id}`,
    name: (id: string) => `qem/projects/${id}/name`,
    description: (id: string) => `qem/projects/${id}/description`,
    resources: (id: string) => `qem/projects/${id}/resources`,
    preview: (id: string) => `qem/projects/${id}/preview`,
    tenzo: (id: string) => `qem/projects/tenzo/${id}`,
  },

  storage: {
    rootNodes: "qem/storageservice/nodes",
    nodes: (itemId: string) => `qem/storageservice/${itemId}/nodes`,
    activeContent: "qem/storageservice/activeContent",
    performFunction: (registryKey: string) =>
      `qem/storageservice/performFunction?function=${registryKey}`,
  },
} as const;
