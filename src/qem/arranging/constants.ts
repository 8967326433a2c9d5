// These decide every book: whoever changes one changes what the same pictures give.

/** Matching ranks one less than this; the arranger asks for a third of it for each page. */
export const SUGGESTION_BASE = 12;

/** What a picture costs in a frame, beside 1 for each doubling or halving of its proportions. */
export const BASE_RATING = 0.25;
export const LOW_RESOLUTION_RATING = 1;
/** For each place by which a picture leaves its order. */
export const DISORDER_RATING = 0.04;
export const EMPTY_FRAME_RATING = 0.5;
/** For a layout that the page before has too, and half of it for the page before that. */
export const REPETITION_RATING = 0.3;
/** Times the square of the pictures that a page has more or less than its chapter's mean. */
export const UNEVENNESS_RATING = 0.07;

/** A pause starts a chapter when it is that long, in milliseconds, and that many times the usual one. */
export const MIN_CHAPTER_GAP = 60 * 60_000;
export const CHAPTER_GAP_FACTOR = 6;
/** A night always does. */
export const CERTAIN_CHAPTER_GAP = 6 * 60 * 60_000;
/** Longer runs are split: the work for a chapter grows with the square of its length. */
export const MAX_CHAPTER_LENGTH = 24;

export const MAX_SHORTENING_ITERATIONS = 5;
export const CHAPTER_SHORTENING_PERCENTAGE = 0.05;

export const RELATIVE_PICTURE_COUNT_WINDOW_SIZE = 0.5;
export const RELATIVE_PICTURE_COUNT_CORRECTION_WINDOW_SIZE = 1.5;
export const RELATIVE_PICTURE_COUNT_VARIANCE = 0.4;
export const GENERATION_REPETIONS_PER_PICTURE_COUNT = 6;

export const OVERLAP_PERCENTAGE = 0.2;
export const ASYM_DIFF_CORRECTION = 2;
