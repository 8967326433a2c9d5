/** The product option that holds the number of inner pages. */
export const pageCountOptionName = "pagecount";

/** From this zoom on, the editor shows one page of a spread rather than both. */
export const focusModeZoomThreshold = 1.1;
