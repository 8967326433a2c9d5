export enum PNGColorType {
  GRAY = 0,
  RGB = 2,
  PALETTE = 3,
  GRAY_ALPHA = 4,
  RGBA = 6,
}
