/**
 * Holds the shapes, colours and sizes for drawing placeholders and warnings. The paths are built
 * once, when the module loads, and each call returns the same object, so callers should place them
 * by a matrix and not alter them.
 */
const { Path } = nuvel.graphics;

const textPlaceholder = new Path("M0 0H20V5H18L17 3H12V19L15 20V22H5V20L8 19V3H3L2 5H0Z");
const picturePlaceholder = new Path(
  "M0 20 9 6 15 15 19 10 26 20ZM18 3A3 3 0 0 1 24 3A3 3 0 0 1 18 3Z",
);
/**
 * Background and foreground share one coordinate system, 24 wide and 22 high, so a single matrix
 * places both.
 */
const warningBackground = new Path("M12 0 24 22H0Z");
const warningForeground = new Path("M10.8 7H13.2V15H10.8ZM10.8 17H13.2V19.4H10.8Z");

/** The look of placeholders, in canvas pixels, and of warnings, in CSS pixels. Empty colours aren't drawn. */
export const rendererConfig = {
  getTextPlaceholderPath: () => textPlaceholder,
  getPicturePlaceholderPath: () => picturePlaceholder,
  getWarningIconBackgroundPath: () => warningBackground,
  getWarningIconForegroundPath: () => warningForeground,
  getPlaceholderBorderColor: (): string => "rgba(90, 102, 97, 0.45)",
  getPlaceholderBackgroundColor: (): string => "#ebe8e2",
  getPlaceholderBorderWidth: () => 1,
  getPlaceholderFillStyle: (): string => "rgba(90, 102, 97, 0.45)",
  getPlaceholderStrokeStyle: (): string => "",
  getPlaceholderScale: () => 0.3,
  getPlaceholderLineWidth: () => 1,
  getWarningFrameWidth: () => 2,
  getWarningFrameColor: () => "#f59e0b",
  // Equals the width of the background path, which is thus drawn at 24 / 24 = 1 in CSS pixels
  // unless the element is smaller.
  getWarningIconSize: () => 24,
  getWarningIconPadding: () => 6,
  getWarningIconBackgroundColor: () => "#f59e0b",
  getWarningIconForegroundColor: () => "#24302c",
};
