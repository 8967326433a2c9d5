/**
 * The layers of a scene as bits. Each is drawn over all lower ones and gets input before them,
 * wherever in the tree its nodes are.
 */
export enum Layer {
  COMPOSITION = 1,
  HUD = 2,
  PRIMARY_HUD = 4,
  GUIDE = 8,
  WARNING = 16,
  ERROR = 32,
}
