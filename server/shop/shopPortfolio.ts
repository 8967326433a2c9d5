/*
 * Builds the data of the shop's pages from the lists of products and categories, once, while the
 * module is loaded. Each product that isn't expired becomes one or more priced items, and these
 * fill both the flat list and the category pages. A category's name serves as page id and as tag,
 * so it has to equal the product tags once their "category." is cut off. The constants are
 * evaluated from top to bottom, so each must stand above the first one that uses it at load time.
 */
import { calculatePrice } from "../../src/qem/core/price";
import type {
  NavPageItemRecord,
  NavPageRecord,
  ShopPortfolioRecord,
  ShopProductRecord,
} from "../../src/qem/records/presentation";
import type { OptionChoice } from "../../src/qem/records/values";
import { categories } from "./catalogueRecord";
import { presentationImage } from "./presentation";
import { products } from "./products";

const START = "startPage";

/** Breadcrumbs begin below the start page, and end with the page or product itself. */
const crumbOf = (pageId: string, title: string) => ({ type: "PAGE", title, pageId }) as const;

/** What the shop shows of one product, with options that its page starts with. */
function shopProduct(
  productId: number,
  preselectedOptions: OptionChoice = {},
  name?: string,
): ShopProductRecord {
  const product = products.find(({ id }) => id === productId);
  const info = product?.priceCalculationInfo[productId];
  // Since the items are built at load time, a product without price information stops the import
  // of this module, not just a single request.
  if (!product || !info) throw new Error(`The shop has no product ${productId}`);
  const defaults = Object.fromEntries(
    product.options.map(({ id, defaultValue }) => [id, defaultValue]),
  );
  // The preselected options are spread last and win over the defaults, so the price is the one of
  // the page as it opens.
  const { price, originalPrice } = calculatePrice(info, { ...defaults, ...preselectedOptions }, 1);
  const title = name ?? product.name;
  // Gives {"itemCount":"4"} for a preselected count and {} for none. The last breadcrumb carries
  // the same text.
  const urlParameters = JSON.stringify(preselectedOptions);
  // A preselection makes the price fixed, whatever the product says. Only the first category that
  // lists the product becomes a breadcrumb; with none, the path consists of the product alone.
  return {
    productId,
    title,
    tags: product.tags.map((tag) => tag.replace(/^category\./, "")),
    preselectedOptions,
    presentationModelImage: presentationImage(product.type),
    urlParameters,
    productPrice: {
      price,
      originalPrice: originalPrice ?? price,
      fixed: Object.keys(preselectedOptions).length > 0 || product.productPrice.fixed,
      displayType: product.productPrice.displayType,
    },
    breadCrumbItems: [
      ...categories
        .filter(({ productIds }) => productIds.includes(productId))
        .slice(0, 1)
        .map((category) => crumbOf(category.name, category.title)),
      { type: "PRODUCT", title, productId, options: urlParameters },
    ],
  };
}

/**
 * Product 1002 yields three items, one for each count, all with the same productId. That id
 * therefore doesn't identify an item.
 */
const items: readonly ShopProductRecord[] = products
  .filter(({ state }) => state !== "EXPIRED")
  .flatMap(({ id }) =>
    id === 1002
      ? ["4", "8", "12"].map((itemCount) => shopProduct(id, { itemCount }, `${itemCount} cartes`))
      : [shopProduct(id)],
  );

/**
 * Holds every field of a page item. Users spread it first and then override what they need, so the
 * rest stays null.
 */
const tile: NavPageItemRecord = {
  type: "NAV_PAGE",
  grid12Width: 4,
  title: "",
  presentationResource: null,
  price: null,
  pageId: null,
  tag: null,
  shopProducts: null,
  url: null,
};

/**
 * Asked in two places that must agree: these categories get a tile that names a tag, and no page
 * of their own. Otherwise a tile could point to a page that isn't in the list.
 */
const isPrints = (name: string) => name === "prints" || name === "posters";

const pageOf = (name: string, title: string): NavPageRecord => ({
  pageId: name,
  title,
  headImagePresentationResource: null,
  metaData: {},
  breadCrumbItems: [crumbOf(name, title)],
  pageItems: [
    {
      ...tile,
      type: "TAG_PRODUCTS",
      tag: name,
      shopProducts: items.filter(({ tags }) => tags.includes(name)),
    },
  ],
});

/** The same shop as the categories show, as pages of tiles; used by brandings with shop navigation. */
export const shopPortfolio: ShopPortfolioRecord = {
  metaData: {},
  items,
  tagProductIds: Object.fromEntries(categories.map(({ name, productIds }) => [name, productIds])),
  optionValues: Object.fromEntries(
    products.flatMap(({ options }) =>
      options.map(({ id, values }) => [id, values.map((value) => value.id)]),
    ),
  ),
  shopNavigation: {
    menuPageId: START,
    pages: [
      {
        pageId: START,
        title: "Accueil",
        headImagePresentationResource: presentationImage("teaser"),
        metaData: {},
        breadCrumbItems: [],
        pageItems: categories.map(({ name, title, productIds }) => ({
          ...tile,
          title,
          presentationResource: presentationImage(
            products.find(({ id }) => id === productIds[0])?.type ?? name,
          ),
          ...(isPrints(name) ? { type: "TAG_PRINTS", tag: name } : { pageId: name }),
        })),
      },
      ...categories
        .filter(({ name }) => !isPrints(name))
        .map(({ name, title }) => pageOf(name, title)),
    ],
  },
};
