/**
 * Recolours RGBA pixels in place: each pixel becomes its grey, tinted by three factors, with its
 * opacity untouched.
 */
type ColourFilter = (data: Uint8ClampedArray) => void;

const toned =
  (red: number, green: number, blue: number): ColourFilter =>
  (data) => {
    for (let i = 0; i < data.length; i += 4) {
      const grey = 0.299 * data[i]! + 0.587 * data[i + 1]! + 0.114 * data[i + 2]!;
      // The array clamps: sepia takes white to 275, stored as 255.
      data[i] = grey * red;
      data[i + 1] = grey * green;
      data[i + 2] = grey * blue;
    }
  };

/** By the names that clients ask for them with. */
export const colourFilters: ReadonlyMap<string, ColourFilter> = new Map([
  ["grayscale", toned(1, 1, 1)],
  ["sepia", toned(1.08, 0.95, 0.76)],
]);
