/** Twice the index of a picture list's comparer, plus 1 for the descending order. */
export const PictureListSortOrder = {
  NAME: 0,
  NAME_INV: 1,
  LAST_MODIFIED: 2,
  LAST_MODIFIED_INV: 3,
  SIZE: 4,
  SIZE_INV: 5,
  EXIF_DATE: 6,
  EXIF_DATE_INV: 7,
  DIMENSION: 8,
  DIMENSION_INV: 9,
  ADDED_TO_LIST: 10,
  ADDED_TO_LIST_INV: 11,
} as const;
export type PictureListSortOrder = (typeof PictureListSortOrder)[keyof typeof PictureListSortOrder];
