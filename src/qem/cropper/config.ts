/** The look of the crop tool, in CSS pixels. */
export const config = {
  getFramePadding: () => 1,
  getFrameWidth: () => 2,
  getFrameColor: () => "#fff",
  getFrameOutlineWidth: () => 1,
  getFrameOutlineColor: () => "rgba(0, 0, 0, 0.35)",
  getCornerHandleRadius: () => 11,
  getEdgeHandleRadius: () => 9,
  getHandleColor: () => "#fff",
  getActiveHandleColor: () => "#397af2",
  getIconColor: () => "#24302c",
  getActiveIconColor: () => "#fff",
  /** How far from its centre a finger still takes a handle. */
  getTouchRadius: () => 22,
};
