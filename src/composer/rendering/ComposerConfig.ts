import { Path } from "@/duvane/geometry/Path";
import { Shape } from "@/duvane/shape/Shape";
import { Color, RGBAColor } from "@/zirca/Color";
import { TransformType } from "@/zirca/math/AffineTransform";
import { Point } from "@/zirca/math/Point";
import { type Signal, signal } from "@/zirca/Signal";
import * as icons from "./icons";

const PLACEHOLDER_GREY = "#cdcdcd";

/** Paths are immutable, and every thumbnail makes settings of its own. */
const paths = new Map<string, Path>();

function createIcon(outline: string, fillStyle: string): Shape {
  const path = paths.get(outline) ?? new Path(outline);
  paths.set(outline, path);
  return new Shape(path).setFillStyle(fillStyle);
}

function rgba(red: number, green: number, blue: number, alpha = 1): Color {
  return new RGBAColor(red, green, blue, alpha);
}

/**
 * What gestures do in a scene that shows a design, and how its editing aids look. Sizes are pixels
 * of the screen unless said otherwise. Icons are drawn normalised, so only their proportions count.
 */
export class ComposerConfig {
  /** A setting was given another value. Changes inside a colour or a shape are not announced. */
  @signal readonly onChange!: Signal<ComposerConfig>;

  // Behaviour

  /** Whether gestures crop pictures. Unset: the selected ones, and all while the zoom is 1. */
  cropping: boolean | null = null;
  croppingTransformType = TransformType.TS;
  /** The end of a crop gesture closes an undo step. */
  autoCommitTransforms = true;
  zoom = true;
  doubleTapZoom = true;
  /** Empty picture elements show a button that asks for a picture. */
  pictureSelection = true;
  selection = true;
  pageSelection = true;
  selectionFrame = true;
  lockedSelectionFrame = false;
  pageSelectionMarker = true;
  /** Warn of every failed check, and not only of bad picture quality. */
  showOrderWarnings = false;

  // Failed pictures and placeholders. Line widths are pixels of the canvas, and scales are
  // fractions of the element's smaller side.

  pictureErrorFrameColor = Color.fromString("rgba(255, 0, 0, 1)");
  pictureErrorFrameWidth = 2;
  pictureErrorIcon = createIcon(icons.BROKEN_PICTURE, "#f00");
  picturePlaceholder = createIcon(icons.LANDSCAPE_PICTURE, PLACEHOLDER_GREY);
  pictureSelectorPlaceholder = createIcon(icons.PICTURE_WITH_PLUS, PLACEHOLDER_GREY);
  picturePlaceholderScale = 0.5;
  picturePlaceholderBackgroundColor = Color.fromString("rgba(255, 255, 255, 0.3)");
  picturePlaceholderBorderColor = Color.fromString(PLACEHOLDER_GREY);
  picturePlaceholderBorderWidth = 1;
  textPlaceholder = createIcon(icons.SERIF_T, PLACEHOLDER_GREY);
  textPlaceholderScale = 0.5;
  textPlaceholderBackgroundColor = Color.fromString("rgba(255, 255, 255, 0.9)");
  textPlaceholderBorderColor = Color.fromString(PLACEHOLDER_GREY);
  textPlaceholderBorderWidth = 1;
  /** The plus of `pictureSelectorPlaceholder`, from the icon's centre, its larger side being 1. */
  selectPictureButtonPos = new Point(0.3025, 0.31);
  selectPictureButtonRadius = 0.21;
  /** Shows where the button can be hit. */
  selectPictureButtonDebug = false;

  // The selection frame, its handles and snap lines. Icon sizes are fractions of their handle.

  elementSelectionFrameWidth = 2;
  elementSelectionFramePadding = 1;
  elementSelectionFrameColor = rgba(0.25, 0.61, 1);
  elementSelectionOutlineColor = rgba(1, 1, 1);
  elementSelectionHandleFillColor = rgba(1, 1, 1);
  elementSelectionHandleFrameColor = rgba(0.33, 0.33, 0.33);
  elementSelectionHandleIconColor = rgba(0.33, 0.33, 0.33);
  elementSelectionFrameOutlineWidth = 2;
  snapLinePrimaryColor = rgba(0.2, 0.3, 0.8);
  snapLineSecondaryColor = rgba(0.9, 0.9, 0.9);
  elementSelectionResizeHandleIcon: Shape | null = null;
  elementSelectionResizeHandleIconSize = 0.6;
  elementSelectionCornerResizeHandleSize = 10;
  elementSelectionEdgeResizeHandleSize = 6;
  elementSelectionRotateHandleIcon = createIcon(icons.CIRCULAR_ARROW, "#fff");
  elementSelectionRotateHandleIconSize = 0.6;
  elementSelectionRotateHandleSize = 24;
  elementSelectionMoveHandleIcon = createIcon(icons.FOUR_ARROWS, "#fff");
  elementSelectionMoveHandleIconSize = 0.6;
  elementSelectionMoveHandleSize = 24;
  elementSelectionMenuHandleIcon = createIcon(icons.PENCIL, "#fff");
  elementSelectionMenuHandleIconSize = 0.55;
  elementSelectionMenuHandleSize = 24;
  /** From the frame to the rotate handle. */
  elementSelectionHandleAntennaLength = 50;

  // The marker of selected pages

  pageSelectionMarkerSize = 15;
  pageSelectionMarkerColor = rgba(0.55, 0.82, 0, 0.75);
  pageSelectionMarkerOutlineColor = rgba(1, 1, 1, 0.75);
  pageSelectionMarkerOutlineWidth = 2;

  // Warnings and guides

  /** A text is the URL of an image. */
  warningIcon: Shape | string = createIcon(icons.WARNING_TRIANGLE, "#f9af15").setStrokeStyle(
    "#444",
  );
  warningIconSize = 32;
  /** Guides show the element's position, size or angle. */
  guideLabels = false;
  guideColor = Color.fromString("#298bff");
  guideOutlineColor = Color.fromString("#fff");
  guideLineWidth = 1;
  guideOutlineWidth = 4;
  guideFontSize = 13;
  guideSnapPointSize = 15;

  constructor() {
    for (const [name, value] of Object.entries(this)) this.watch(name, value);
  }

  private watch(name: string, initialValue: unknown): void {
    let value = initialValue;
    Object.defineProperty(this, name, {
      configurable: false,
      enumerable: true,
      get: () => value,
      set: (newValue: unknown) => {
        if (newValue === value) return;
        value = newValue;
        this.onChange.emit(this);
      },
    });
  }
}
