/** What the design content says about a drawing of its own; it lies beside the artifact. */
export const svgFile = (fileName: string) => ({
  fileName,
  mimeType: "image/svg+xml",
  url: fileName,
  previewUrl: fileName,
});
