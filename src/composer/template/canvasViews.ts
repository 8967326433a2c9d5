/*
 * Lays out a wall picture in 2D: one panel for printing, or the whole arrangement with edges
 * unfolded or hidden. The panels are cut from one page group, in which their fronts adjoin without
 * gaps. If the design wraps, that page also contains the edges, and showFront simply shows more of
 * it; otherwise addStrips builds the edges from mirrored pieces of the front. The two views of the
 * whole arrangement leave size and placement to hang, which calls them back per panel. What they
 * add runs from the white ground through the design and lines to bleed marks and frame.
 */
import { Path } from "@/duvane/geometry/Path";
import type { Options } from "../definition/optionMappings";
import { type CanvasMeasures, getHanging, getPanels, type Panel } from "./canvasMeasures";
import type { PageGroupAreaFactory } from "./factories/areaFactories";
import type { ViewFactory } from "./factories/ViewFactory";
import { addBleedMarks, addFill, addLines, type Box, hole, inset, rectangle } from "./marks";

/** Mirrored strips reach this far into the front, so that no hairline is left between them. */
const EDGE_OVERLAP = 0.25;

/** Every frame image has these pixels: the moulding lies between two margins, for its shadows. */
const FRAME_IMAGE = { moulding: 256, margin: 64 };

/** On one axis: before the front, along it, or after it. */
type Side = -1 | 0 | 1;

/**
 * Pairs of horizontal and vertical side. Corners are mirrored on both axes, edges on one.
 */
const CORNERS: readonly (readonly [Side, Side])[] = [
  [-1, -1],
  [1, -1],
  [1, 1],
  [-1, 1],
];
const EDGES: readonly (readonly [Side, Side])[] = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
];

/** One panel as it is printed, with its edges. */
export function definePrintView(view: ViewFactory, canvas: CanvasMeasures, panel: Panel): void {
  const { width, height, edgeSize: edge } = canvas;
  // Left, top, width and height; the edge around it shifts the front inwards.
  const front: Box = [edge, edge, width, height];
  // A front of 400 by 300 with an edge of 30 makes 460 by 360, the proportions on which the 3D
  // preview bases its texture coordinates.
  view.setSize(width + 2 * edge, height + 2 * edge);
  view.addPageGroupArea((area) => {
    showFront(area, canvas, panel, front, isWrapped(canvas) ? edge : 0);
    area.preview = true;
  });
  // The print needs its corners too, because the sheet is a full rectangle.
  if (!isWrapped(canvas) && edge > 0) addStrips(view, canvas, panel, front, [...CORNERS, ...EDGES]);
}

/** All panels with their edges unfolded. */
export function defineExpandedView(
  view: ViewFactory,
  canvas: CanvasMeasures,
  options: Options,
): void {
  const { width, height, edgeSize: edge } = canvas;
  // The margin must hold the unfolded edge as well as the part of the frame outside the front, so
  // the larger one counts.
  hang(view, canvas, Math.max(edge, canvas.frameWidth - canvas.frameOverlap), (panel, front) => {
    const [left, top] = front;
    addFill(view, cross(front, edge), "white");
    view.addPageGroupArea((area) => {
      showFront(area, canvas, panel, front, isWrapped(canvas) ? edge : 0);
      // The wrapped area is a rectangle and would also show the corners. The clipping counts from
      // the area's own corner, `edge` outside the front, which is why the front starts at (edge,
      // edge) here.
      if (isWrapped(canvas)) area.clipping = new Path(cross([edge, edge, width, height], edge));
    });
    if (!isWrapped(canvas)) addStrips(view, canvas, panel, front, EDGES);
    // Two crossing rectangles, one widened and one heightened by the edges, give the outline and
    // the four fold lines at once.
    addLines(
      view,
      rectangle([left - edge, top, width + 2 * edge, height]) +
        rectangle([left, top - edge, width, height + 2 * edge]),
    );
    addBleed(view, canvas, options, front, cross(front, edge));
    if (canvas.frameOpacity > 0) addFrame(view, canvas, front, canvas.frameOpacity);
  });
}

/** All panels as they look from the front. */
export function defineCollapsedView(
  view: ViewFactory,
  canvas: CanvasMeasures,
  options: Options,
): void {
  // Edges are folded away in this view, so only the frame can claim room around a front.
  hang(view, canvas, canvas.frameWidth - canvas.frameOverlap, (panel, front) => {
    addFill(view, rectangle(front), "white");
    // With a reach of 0 a wrapped design, too, is cut to its front.
    view.addPageGroupArea((area) => showFront(area, canvas, panel, front, 0));
    addLines(view, rectangle(front));
    addBleed(view, canvas, options, front, rectangle(front));
    addFrame(view, canvas, front, 1);
  });
}

/**
 * Decides whether the page group includes the edges. showFront and the callers of addStrips must
 * agree on it, or the source positions would be off by the edge.
 */
export function isWrapped(canvas: CanvasMeasures): boolean {
  return canvas.edgeType === "wrap";
}

function hang(
  view: ViewFactory,
  canvas: CanvasMeasures,
  margin: number,
  addPanel: (panel: Panel, front: Box) => void,
): void {
  const { columns, rows } = canvas;
  const { width, height, gap } = getHanging(canvas, margin);
  // Two columns 100 wide with a margin of 10 take 120 each. With a spacing of 10 percent, and the
  // height not smaller, the gap is 12 and the view 252 wide; the fronts start at 10 and 142.
  view.setSize(width * columns + (columns - 1) * gap, height * rows + (rows - 1) * gap);
  for (const panel of getPanels(canvas)) {
    addPanel(panel, [
      margin + panel.column * (width + gap),
      margin + panel.row * (height + gap),
      canvas.width,
      canvas.height,
    ]);
  }
}

/** Shows a panel's front and `reach` more of the page around it. */
function showFront(
  area: PageGroupAreaFactory,
  canvas: CanvasMeasures,
  { column, row }: Panel,
  [left, top, width, height]: Box,
  reach: number,
): void {
  // Where the source begins for the first panel. In a wrapped page the front starts after the
  // edge: with an edge of 30 this is 30 for a reach of 0, and 0 for a reach of 30. Neighbouring
  // wrapped panels then both show the design near their common border.
  const start = (isWrapped(canvas) ? canvas.edgeSize : 0) - reach;
  // Areas are positioned by their centre, while the source below is given by its start.
  area
    .setPosition(left + width / 2, top + height / 2)
    .setSize(width + 2 * reach, height + 2 * reach);
  // The source is as large as the area, so the design appears at its true scale.
  area
    .setSourcePosition(start + column * width, start + row * height)
    .setSourceSize(area.width, area.height);
}

/** Fills edges or corners with the mirrored border of the front. */
function addStrips(
  view: ViewFactory,
  canvas: CanvasMeasures,
  { column, row }: Panel,
  [left, top, width, height]: Box,
  sides: readonly (readonly [Side, Side])[],
): void {
  // With an edge of 20 this is 20.25. On a front 400 wide the left strip runs from -20 to 0.25 and
  // the right one from 399.75 to 420.
  const thickness = canvas.edgeSize + EDGE_OVERLAP;
  const shown = canvas.edgeType === "stretch" ? 1 : thickness;
  /** Counted from the start of the front. */
  const measure = (side: Side, length: number) => ({
    center: length / 2 + side * (length / 2 - EDGE_OVERLAP + thickness / 2),
    size: side === 0 ? length : thickness,
    source: side === 0 ? 0 : side < 0 ? EDGE_OVERLAP : length - shown - EDGE_OVERLAP,
    sourceSize: side === 0 ? length : shown,
  });
  for (const [sideX, sideY] of sides) {
    const x = measure(sideX, width);
    const y = measure(sideY, height);
    view.addPageGroupArea((area) => {
      // The source below has no edge offset, since strips are used only when the page consists of
      // fronts alone.
      area.setPosition(left + x.center, top + y.center).setSize(x.size, y.size);
      area
        .setSourcePosition(column * width + x.source, row * height + y.source)
        .setSourceSize(x.sourceSize, y.sourceSize);
      // Flips only across the fold. An edge on the left keeps its vertical direction and stays
      // aligned with the front.
      area.mirrorX = sideX !== 0;
      area.mirrorY = sideY !== 0;
      area.preview = true;
    });
  }
}

/** The front with its four edges but without the corners, clockwise. */
function cross([left, top, width, height]: Box, edge: number): string {
  // Starts at the upper left of the top edge and steps in and out at the front's corners. With an
  // edge of 0 the steps vanish and the front's rectangle remains.
  return `M${left} ${top - edge}h${width}v${edge}h${edge}v${height}h${-edge}v${edge}h${-width}v${-edge}h${-edge}v${-height}h${edge}Z`;
}

function addBleed(
  view: ViewFactory,
  { bleed }: CanvasMeasures,
  options: Options,
  front: Box,
  outline: string,
): void {
  // The outline minus the front without its bleed leaves the bleed itself and, in the expanded
  // view, the edges.
  if (!bleed.isEmpty())
    addBleedMarks(
      view,
      outline + hole(inset(front, bleed)),
      view.productDefinition.bleedStyle,
      options,
    );
}

function addFrame(
  view: ViewFactory,
  { frameWidth, frameOverlap, frameImage }: CanvasMeasures,
  [left, top, width, height]: Box,
  opacity: number,
): void {
  if (!(frameWidth > 0 && frameImage)) return;
  // Pixels per millimetre. A frame 32 wide gives 256 / 32 = 8, so the shadow margin of 64 pixels
  // takes 8.
  const resolution = FRAME_IMAGE.moulding / frameWidth;
  // How far the image extends beyond the front: with a width of 32, an overlap of 5 and a margin
  // of 8 it is 35.
  const reach = frameWidth - frameOverlap + FRAME_IMAGE.margin / resolution;
  view.addImageArea((area) => {
    area
      .setPosition(left + width / 2, top + height / 2)
      .setSize(width + 2 * reach, height + 2 * reach);
    area.resolution = resolution;
    area.opacity = opacity;
    area.image.url = frameImage;
    // The borders kept apart from the middle are 256 + 2 * 64 = 384 pixels, so the moulding and
    // both its margins lie within them.
    area.image.setSplitting(FRAME_IMAGE.moulding + 2 * FRAME_IMAGE.margin);
  });
}
