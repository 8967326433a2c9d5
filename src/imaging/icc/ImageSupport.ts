/** How faithfully a browser can be expected to show an image's colours. */
export enum ImageSupport {
  NoSupport = "NoSupport",
  MaybeWrongColors = "MaybeWrongColors",
  FullSupport = "FullSupport",
}
