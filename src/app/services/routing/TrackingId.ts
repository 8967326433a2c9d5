/** The names under which the server counts the views of a screen. */
export const TrackingId = {
  COMPOSER_2_EDITOR: "products.productComposer.page",
  PB_WIZARD: "products.pbWizard.page",
  PB_WIZARD_SELECTION: "products.pbWizardSelection.page",
  PRINTS: "products.prints.page",
  TENZO_WALL_DECOR_EDITOR: "products.tenzoZoduRazerEditor.page",
  TENZO_SIMPLE_BOOK_START: "products.tenzoSimpleBookStart.page",
  TENZO_BOOK_WIZARD: "products.tenzoSimpleBookWizard.page",
  TENZO_SIMPLE_BOOK_EDITOR: "products.tenzoSimpleBookEditor.page",
  TENZO_SIMPLE_MULTI_PAGE_START: "products.tenzoSimpleMultiPageStart.page",
  TENZO_SIMPLE_MULTI_PAGE_EDITOR: "products.tenzoSimpleMultiPageEditor.page",
  TENZO_SIMPLE_PRODUCTS_EDITOR: "products.tenzoSimpleProductsEditor.page",
} as const;

export type TrackingId = (typeof TrackingId)[keyof typeof TrackingId];
