/*
 * Names twelve ways to put an overlay beside an anchor and picks from them by side. The wanted
 * sides are looked up in a map, and the results are joined in the order given, which is the order
 * of preference. In the positions above and below, both points share their horizontal side, and
 * PopoverComponent tells them from those to the left and right by that.
 */
import type { ConnectedPosition } from "@angular/cdk/overlay";

type X = ConnectedPosition["originX"];
type Y = ConnectedPosition["originY"];

function position(overlayX: X, overlayY: Y, originX: X, originY: Y): Readonly<ConnectedPosition> {
  return { overlayX, overlayY, originX, originY };
}

// Each is named after the point of the overlay and the point of the anchor that it is put on.
export const CenterBottomToCenterTop = position("center", "bottom", "center", "top");
export const StartBottomToStartTop = position("start", "bottom", "start", "top");
export const EndBottomToEndTop = position("end", "bottom", "end", "top");
export const StartCenterToEndCenter = position("start", "center", "end", "center");
export const StartTopToEndTop = position("start", "top", "end", "top");
export const StartBottomToEndBottom = position("start", "bottom", "end", "bottom");
export const CenterTopToCenterBottom = position("center", "top", "center", "bottom");
export const StartTopToStartBottom = position("start", "top", "start", "bottom");
export const EndTopToEndBottom = position("end", "top", "end", "bottom");
export const EndCenterToStartCenter = position("end", "center", "start", "center");
export const EndTopToStartTop = position("end", "top", "start", "top");
export const EndBottomToStartBottom = position("end", "bottom", "start", "bottom");

/**
 * In each group the centred position comes first, then the two that line up with an edge.
 */
const positionsByDirection = new Map([
  ["top", [CenterBottomToCenterTop, StartBottomToStartTop, EndBottomToEndTop]],
  ["right", [StartCenterToEndCenter, StartTopToEndTop, StartBottomToEndBottom]],
  ["bottom", [CenterTopToCenterBottom, StartTopToStartBottom, EndTopToEndBottom]],
  ["left", [EndCenterToStartCenter, EndTopToStartTop, EndBottomToStartBottom]],
]);

/** Fresh copies, in order of preference; all twelve for a text that names no side. */
export function getPositionsForDirection(direction: string): ConnectedPosition[] {
  const positions =
    positionsByDirection.get(direction) ?? [...positionsByDirection.values()].flat();
  // The named positions are shared, so callers get objects of their own that they may change.
  return positions.map((named) => ({ ...named }));
}

/**
 * A list of left and top gives six, those on the left first; an empty list gives none.
 */
export function getPositionsForDirections(
  directions: string | readonly string[],
): ConnectedPosition[] {
  return [directions].flat().flatMap(getPositionsForDirection);
}
