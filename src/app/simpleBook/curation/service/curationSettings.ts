/** The device's analysis gets the whole record, so its keys are fixed. */
export const defaultCurationSettings = {
  eventFilters: {
    minPhotoCountFilter: 10,
    /** How far the product's smallest number of pictures may raise the filter above. */
    productMinPhotosUpperBound: 20,
    productMinPhotos: 0,
    /** The share of the events that is shown, the largest first. */
    percentileFilterValue: 0.75,
    showAll: false,
  },
  photoFilters: { filterWeight: 0.5 },
  photoRankingParameters: {
    processAesthetics: true,
    processContent: true,
    processContentRanking: true,
    processFaceEmbeddings: false,
    processRegionsOfInterest: true,
  },
};

export type CurationSettings = typeof defaultCurationSettings;

/** Keeps the events that have enough pictures for a book. */
export function filterEvents<Counted extends { readonly pictureCount: number }>(
  events: readonly Counted[],
  filter: CurationSettings["eventFilters"],
): Counted[] {
  if (filter.showAll) return [...events];
  const counts = events.map((event) => event.pictureCount).sort((a, b) => b - a);
  const threshold = Math.max(
    counts[Math.floor((counts.length - 1) * filter.percentileFilterValue)] ?? 0,
    filter.minPhotoCountFilter,
    Math.min(filter.productMinPhotos, filter.productMinPhotosUpperBound),
  );
  return events.filter((event) => event.pictureCount >= threshold);
}
