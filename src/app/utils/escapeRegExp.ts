/** The text as a part of a regular expression that matches it literally. */
export const { escapeRegExp } = nuvel.string;
