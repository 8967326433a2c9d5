/**
 * What the platform client and a platform server agree on: request paths, wire values and records.
 * Plain constants and types without imports, so that a server can load the module too.
 *
 * A path function given ":name" answers the route pattern of that path.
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
    paymentUrl: "qem/checkout/paymentUrl",
    orderNumber: "qem/checkout/orderNumber",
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

/** Statuses by which the server switches a client version off or asks for a newer one. */
export const HttpStatus = { CLIENT_DISABLED: 490, CLIENT_NEED_UPDATE: 426 } as const;

/** The `type` of a failed answer's error record. Other types are plain server exceptions. */
export const ServerErrorType = {
  VALIDATION: "VALIDATION",
  NOT_FOUND: "NOT_FOUND",
  UNEXPECTED: "UNEXPECTED",
  UNAUTHORIZED: "UNAUTHORIZED",
  UNSUPPORTED_FILE_FORMAT: "uploadFileUnsupportedFormat",
} as const;

export const PictureLocation = { SERVER: 1, REMOTE: 2 } as const;

/** The client takes an uploaded text image for a server's own by this start of its id. */
export const SERVER_TEXT_IMAGE_PREFIX = "server_";

/** The `type` of elements in the older editor's designs, layouts and definitions. */
export const ElementKind = {
  PICTURE: "picture",
  TEXT: "text",
  CLIPART: "clipart",
  SVG: "svg",
} as const;

/** The `type` of the entries that a package lists. */
export const ResourceKind = {
  PAGELAYOUT: "PAGELAYOUT",
  DECOEFFECT: "DECOEFFECT",
  CLIPART: "CLIPART",
  BACKGROUND: "BACKGROUND",
} as const;

const WORKFLOW = "option_tag.tagproductcreationworkflow:";

export const ProductTag = {
  PRINT: "product_type.print",
  POSTER: "product_type.poster",
  PHOTOBOOK: "product_type.photobook",
  CALENDAR: "product_type.calendar",
  COMPOSITION_PRODUCT: "qem_metadata.composition_product",
  PHOTO_PRODUCT: "qem_metadata.photo_product",
  /** Prints whose length follows the photo; the product's size is the longest. */
  VARIABLE_FORMAT: "qem_metadata.variable_format",
  TENZO_PRODUCT: "qem_metadata.tenzo_product",
  APPLY_FIRST_LAYOUT: `${WORKFLOW}applyfirstlayout`,
  COMPOSER_MULTI_PAGE_SIMPLE: `${WORKFLOW}composermultipagesimple`,
  COMPOSER_WALL_DECOR: `${WORKFLOW}composerwalldecor`,
} as const;

export interface SizeRecord {
  readonly width: number;
  readonly height: number;
}

export interface InsetsRecord {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
}

/** Texts by locale; "c" holds for every locale without a text of its own. */
export type LocalizedText = Readonly<Record<string, string>>;

/** Option id to value id. */
export type OptionChoice = Readonly<Record<string, string>>;

/** What a failed answer holds under "error". */
export interface ServerErrorRecord {
  readonly type: string;
  readonly message: string;
  readonly stacktrace?: string;
  readonly metaData?: {
    readonly validationErrors?: readonly { readonly field: string; readonly message: string }[];
  };
  readonly code?: string | number;
}

export interface SessionStateRecord {
  readonly id: string;
  readonly clientId: string;
  readonly authenticated: boolean;
  readonly oneOrderUser: boolean;
  /** Seconds. */
  readonly maxInactiveInterval: number;
  readonly opId: string;
  readonly csrfHeaderName: string | null;
  readonly csrfToken: string | null;
}

export interface ClientCheckRecord {
  readonly status: "OK" | "OPTIONAL_UPDATE" | "CRITICAL_UPDATE" | "DISABLED";
  readonly message: string;
}

// Catalogue and prices

export type ProductOptionTypeName =
  | "ADAPTIVE"
  | "COMBOBOX"
  | "RADIO"
  | "LIST"
  | "LIVE_LIST"
  | "SIZE_LIST"
  | "LIVE_SIZE_LIST"
  | "HIDDEN";

export interface ProductOptionValueRecord {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  /** Values are kept and shown in ascending order of this. */
  readonly sortIndex: number;
  readonly presentationImage: LocalizedPresentationRecord | null;
  readonly presentationStencils: readonly LocalizedPresentationRecord[] | null;
}

export interface ProductOptionRecord {
  readonly id: string;
  readonly name: string;
  readonly description: string | null;
  readonly type: ProductOptionTypeName;
  readonly extendedType: ProductOptionTypeName | null;
  readonly values: readonly ProductOptionValueRecord[];
  readonly defaultValue: string;
  readonly upselling: boolean;
  readonly hideOnCreation: boolean;
  readonly hiddenInCart: boolean;
  readonly viewBackground: LocalizedPresentationRecord | null;
  readonly presentationImage: LocalizedPresentationRecord | null;
  /** "title", "description", "title_upselling", "description_upselling". */
  readonly messages: Readonly<Record<string, LocalizedText>>;
  readonly presentationModelMetaData: Readonly<Record<string, unknown>>;
}

export interface QuantityRestrictionRecord {
  readonly type: "NONE" | "STEP" | "FIXED_VALUES";
  readonly minimum: number;
  readonly maximum: number;
  readonly stepSize: number;
  readonly allowedValues: readonly number[];
}

/** Working days. */
export interface DeliveryPeriodRecord {
  readonly minimum: number;
  readonly maximum: number;
}

export type ProductState = "ACTIVE" | "EXPIRED";

export interface DependentOptionRecord {
  readonly id: string;
  readonly values: readonly DependentOptionValueRecord[];
  readonly dependentOption: DependentOptionRecord | null;
}

export interface DependentOptionValueRecord {
  readonly id: string;
  readonly dependentOption: DependentOptionRecord | null;
  readonly productName: string | null;
  readonly productDescription: string | null;
  readonly size: SizeRecord | null;
  readonly resolution: number | null;
  readonly coefficient: number | null;
  readonly quantityRestriction: QuantityRestrictionRecord | null;
  readonly deliveryPeriod: DeliveryPeriodRecord | null;
  readonly productDefinitionId: string | null;
  readonly productId: number | null;
  readonly productState: ProductState | null;
}

export interface ProductPriceRecord {
  readonly price: number;
  /** The price before a reduction; equal to `price` without one. */
  readonly originalPrice: number;
  /** False: the lowest of several prices, shown as a "from" price. */
  readonly fixed: boolean;
  /** "BLOCK": all prints of one format are priced together, by their total number. */
  readonly displayType: "SINGLE" | "BLOCK";
}

export interface PriceFormulaRecord {
  readonly minQuantity: number;
  readonly addonStep: number;
  readonly basePrice: number;
  readonly addonPrice: number;
  readonly origBasePrice: number | null;
  readonly origAddonPrice: number | null;
}

export interface PriceCalculationRecord {
  readonly productId: number;
  /** Surcharge for one piece by option id and value id. */
  readonly optionPrices: Readonly<Record<string, Readonly<Record<string, number>>>>;
  /** Options whose chosen value multiplies the price. */
  readonly multiplicatorOptions: readonly string[];
  readonly dependsOnOptions: readonly string[];
  /**
   * Surcharge of an option for one piece, by option id and by the chosen values of
   * `dependsOnOptions` joined with ",".
   */
  readonly dependentOptionPrices: Readonly<Record<string, Readonly<Record<string, number>>>>;
  readonly productPrice: ProductPriceRecord | null;
  readonly priceFormulas: { readonly formulas: readonly PriceFormulaRecord[] } | null;
  readonly basePrice: number | null;
}

export interface ProductRecord {
  readonly id: number;
  readonly groupId: number | null;
  readonly name: string;
  readonly orderMixId: number;
  /** Millimetres. */
  readonly size: SizeRecord;
  /** Dots per metre. */
  readonly resolution: number;
  readonly coefficient: number;
  readonly options: readonly ProductOptionRecord[];
  readonly tags: readonly string[];
  readonly dependentOption: DependentOptionRecord | null;
  readonly quantityRestriction: QuantityRestrictionRecord;
  readonly deliveryPeriod: DeliveryPeriodRecord;
  readonly definitionId: string;
  readonly editable: boolean;
  /** Names the presentation model. */
  readonly type: string;
  readonly description: string;
  /** By the product id of the variant that the options choose. */
  readonly priceCalculationInfo: Readonly<Record<string, PriceCalculationRecord>>;
  readonly conversionTargets: unknown;
  readonly productPrice: ProductPriceRecord;
  readonly state: ProductState;
  readonly productSelectionOptions: readonly ProductOptionRecord[] | null;
  readonly productSelectionDependentOption: DependentOptionRecord | null;
  readonly priceExpirationTime: Readonly<Record<string, number>>;
}

export interface CategoryRecord {
  /** Without a dot: the branding matches categories by it. */
  readonly name: string;
  readonly title: string;
  readonly description: string;
  readonly productIds: readonly number[];
}

export interface CatalogueRecord {
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly products: readonly ProductRecord[];
  readonly tagProductIds?: Readonly<Record<string, readonly number[]>>;
  readonly categories: readonly CategoryRecord[];
}

/** Replaces the members of the same names in the catalogue's product. */
export interface PriceRecord {
  readonly id: number;
  readonly state: ProductState;
  /** Option ids. */
  readonly options: readonly string[];
  readonly dependentOption: DependentOptionRecord | null;
  readonly deliveryPeriod: DeliveryPeriodRecord;
  readonly priceCalculationInfo: Readonly<Record<string, PriceCalculationRecord>>;
  readonly productPrice: ProductPriceRecord | null;
  readonly priceExpirationTime: Readonly<Record<string, number>>;
}

export interface PricePortfolioRecord {
  readonly version: string;
  /** Milliseconds since 1970; absent when the prices hold until the next version. */
  readonly expirationTime?: number;
  readonly products: readonly PriceRecord[];
}

// Presentation and shop navigation

export interface PresentationImageRecord {
  readonly type: "IMAGE";
  readonly id: string;
  readonly global: boolean;
  /** Relative, without a leading slash, with %WIDTH%, %HEIGHT% and %SCALE% to be filled in. */
  readonly url: string;
  readonly maxWidth: number;
  readonly maxHeight: number;
}

export type PresentationResourceRecord =
  | PresentationImageRecord
  | {
      readonly type: "VAR_IMAGE";
      readonly global: boolean;
      readonly smallUrl: string | null;
      readonly mediumUrl: string | null;
      readonly largeUrl: string | null;
    }
  | {
      readonly type: "DEVICE_SPECIFIC_IMAGE";
      readonly global: boolean;
      readonly phoneUrl: string;
      readonly desktopUrl: string;
    }
  | { readonly type: "YOUTUBE_VIDEO"; readonly global: boolean; readonly videoId: string }
  | {
      readonly type: "STENCIL";
      readonly global: boolean;
      readonly backgroundUrl: string | null;
      readonly cutmaskUrl: string | null;
      readonly overlayUrl: string | null;
      /** Pixels, as are the centre and the size of the design area. */
      readonly viewportSize: SizeRecord;
      readonly position: { readonly x: number; readonly y: number };
      readonly size: SizeRecord;
      /** Radians. */
      readonly rotation: number;
    }
  | { readonly type: "VIEW_BACKGROUND"; readonly global: boolean; readonly url: string };

/** Resources by locale; "c" holds for every locale without one of its own. */
export type LocalizedPresentationRecord = Readonly<Record<string, PresentationResourceRecord>>;

export interface PresentationNodeRecord {
  /** Option and value that lead to this node; absent at the root. */
  readonly productOptionName?: string;
  readonly productOptionValue?: string;
  readonly resources: readonly LocalizedPresentationRecord[];
  readonly children: readonly PresentationNodeRecord[];
}

export interface PresentationModelRecord {
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly rootNode: PresentationNodeRecord;
}

export type NavPathItemRecord =
  | { readonly type: "PAGE"; readonly title: string; readonly pageId: string }
  | {
      readonly type: "PRODUCT";
      readonly title: string;
      readonly productId: number;
      readonly options: string;
    };

export interface ShopProductRecord {
  readonly productId: number;
  readonly title: string;
  readonly tags: readonly string[];
  readonly preselectedOptions: OptionChoice;
  readonly presentationModelImage: PresentationImageRecord;
  /** The preselected options as JSON text in double quotes. */
  readonly urlParameters: string;
  readonly productPrice: ProductPriceRecord;
  readonly breadCrumbItems: readonly NavPathItemRecord[] | null;
}

export interface NavPageItemRecord {
  readonly type: "NAV_PAGE" | "PRODUCT" | "TAG_PRODUCTS" | "TAG_PRINTS";
  readonly grid12Width: number;
  readonly title: string;
  readonly presentationResource: PresentationResourceRecord | null;
  readonly price: ProductPriceRecord | null;
  readonly pageId: string | null;
  readonly tag: string | null;
  readonly shopProducts: readonly ShopProductRecord[] | null;
  readonly url: string | null;
}

export interface NavPageRecord {
  readonly pageId: string;
  readonly title: string;
  readonly pageItems: readonly NavPageItemRecord[];
  readonly headImagePresentationResource: PresentationResourceRecord | null;
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly breadCrumbItems: readonly NavPathItemRecord[];
}

export interface ShopPortfolioRecord {
  readonly metaData: Readonly<Record<string, unknown>>;
  readonly items: readonly ShopProductRecord[];
  readonly tagProductIds: Readonly<Record<string, readonly number[]>>;
  readonly optionValues: Readonly<Record<string, readonly string[]>>;
  readonly shopNavigation: {
    readonly menuPageId: string;
    readonly pages: readonly NavPageRecord[];
  } | null;
}

// Pictures

export interface UploadRegistrationRecord {
  readonly token: string;
  /** Null: the server's own upload path. */
  readonly uploadUrl: string | null;
}

export interface ServerPictureRecord {
  readonly id: string;
  readonly location: (typeof PictureLocation)[keyof typeof PictureLocation];
  readonly title: string;
  readonly fileSize: number;
  readonly lastModified: number;
  /** Stored pixels, not turned by the orientation. */
  readonly logicalSize: SizeRecord;
  readonly mimeType: string;
  readonly url: string;
  readonly exifDate?: number;
  readonly transformations?: {
    readonly imageOperation: string;
    readonly physicalSize: SizeRecord;
  };
  readonly groupId?: string;
  readonly recommended?: boolean;
  readonly thumbnails?: unknown;
  /** EXIF orientation, 1 to 8; absent when unknown. */
  readonly orientation?: number;
}

export interface RenderedTextRecord {
  readonly overflow: boolean;
  readonly unrenderableCharacters: readonly string[];
  /** PNG, Base64. */
  readonly image: string;
}

// Cart and checkout

/** Every kind of cart item; further members belong to the kind and are kept as they are. */
export interface CartItemRecord {
  readonly id: number;
  readonly productId: number;
  readonly groupId?: number;
  readonly quantity: number;
  readonly options: OptionChoice;
  readonly [member: string]: unknown;
}

export interface PriceCartItemRecord {
  readonly id: number;
  readonly productId: number;
  readonly quantity: number;
  readonly options: OptionChoice;
}

export interface PriceCartRecord {
  readonly items: readonly PriceCartItemRecord[];
  readonly options: Readonly<Record<string, unknown>>;
  readonly couponCodes: readonly string[];
  readonly shipping: { readonly id: number } | null;
  readonly payment: { readonly id: number } | null;
}

export interface CartItemPriceRecord {
  readonly price: number;
  readonly unitPrice: number | null;
  readonly originalPrice: number | null;
  readonly promotion: boolean;
  readonly reductionInPercent: number;
}

export interface RejectedCouponRecord {
  readonly couponCode: string;
  readonly message: string;
}

export interface CartPriceRecord {
  readonly totalPrice: number;
  readonly price: number;
  readonly baseFee: number;
  readonly shippingFee: number;
  readonly paymentFee: number;
  /** By the ids of the posted items. */
  readonly itemPrices: Readonly<Record<string, CartItemPriceRecord>>;
  readonly productPrices: Readonly<Record<string, number>>;
  readonly netTotalPrice: number;
  readonly netPrice: number;
  readonly couponValue: number;
  readonly totalTax: number;
  /** Rates in percent. */
  readonly taxComponents: readonly { readonly rate: number; readonly amount: number }[];
  readonly reductionValue: number;
  readonly deliveryPeriod: DeliveryPeriodRecord;
  readonly rejectedCoupons: readonly RejectedCouponRecord[];
}

export interface ReservationStatusRecord {
  readonly error: boolean;
  /** Pictures that the server still fetches. */
  readonly pending: number;
}

export interface ShippingRecord {
  readonly id: number;
  /** Ends the key of the message that describes the method. */
  readonly name: string;
  readonly title: string;
  readonly fee: number;
  /** Working days added to the products' own. */
  readonly deliveryPeriod: number;
}

export interface PaymentRecord {
  readonly id: number;
  readonly name: string;
  readonly title: string;
  readonly fee: number;
  readonly checkoutType: "NONE" | "BEFORE_UPLOAD" | "AFTER_UPLOAD" | "AFTER_FINISHING";
}

export interface OrderResultRecord {
  readonly successful: boolean;
  /** Decimal digits without leading zeros. */
  readonly orderId: string | null;
  readonly error: string | null;
}

export interface CheckoutOptionsRecord {
  readonly acceptNewsletters: boolean;
  readonly acceptPromotion: boolean;
  readonly imageEnhancement: boolean;
  readonly intoAlbum: boolean;
}

export interface ShopLocationRecord {
  readonly id: string;
  readonly summary: string;
}

/** Amounts are decimal texts; exactly "0" hides a row. */
export interface OrderHistoryDetailsRecord {
  readonly order: {
    readonly paymentUrl?: string;
    readonly productTotalGross: string;
    readonly shippingFeeGross: string;
    readonly paymentFeeGross: string;
    readonly baseFeeGross: string;
    readonly discountGross: string;
    readonly portfolioPriceReductionGross: string;
    readonly total: string;
  };
}

export interface OrderHistoryItemRecord {
  readonly id: number;
  readonly productId: number;
  /** Option name to value name, not ids. */
  readonly options: Readonly<Record<string, string>>;
  readonly quantity: number;
  readonly unitPrice: string;
  readonly productPrice: string;
}

// User account

export interface CountryRecord {
  /** Two letters; the client puts the country that its preferences name first. */
  readonly id: string;
  readonly name: string;
  readonly title: string;
  readonly subdivisions: readonly { readonly canonicalAreaName: string }[];
  readonly forBilling: boolean;
  readonly forShipping: boolean;
}

export interface AddressRecord {
  readonly id: number;
  readonly country: CountryRecord;
  readonly company: string;
  readonly firstName: string;
  readonly lastName: string;
  readonly city: string;
  readonly cityPart: string;
  readonly zip: string;
  readonly street: string;
  readonly province: string;
  readonly area: string;
  readonly salutation: string;
  readonly phoneNumber: string;
  readonly mobileNumber: string;
  readonly faxNumber: string;
}

export interface UserRecord {
  readonly id: string;
  readonly email: string;
  readonly plainEmail: string;
  readonly active: number;
  readonly name: string;
  readonly firstname: string;
  readonly lastname: string;
  readonly salutation: string;
  readonly acceptNewsletter: boolean;
  readonly acceptPromotion: boolean;
  readonly oneOrderUser: boolean;
  readonly address: AddressRecord;
  readonly shippingAddress: AddressRecord | null;
  /** Only sent to the server, which always answers null. */
  readonly password: { readonly newPassword: string; readonly confirmPassword: string } | null;
  readonly externalUserHandleId?: string;
}

// Online projects

export interface ProjectDescriptorRecord {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly productId: number;
  readonly productGroupId: number | null;
  readonly available: boolean;
  readonly options: OptionChoice;
  /** Milliseconds since 1970. */
  readonly lastModified: number;
  /** Milliseconds since 1970; -1 for none. */
  readonly expiration: number;
  readonly sizeInBytes: number;
}

export interface ProjectResourcesRecord {
  readonly backgroundUris: readonly string[];
  readonly clipartUris: readonly string[];
  readonly decoEffectGroupIds: readonly string[];
}
