/** The address of a presentation's picture, no larger than the given number of pixels. */
export function getImageUrl(
  model: qem.presentation.PresentationModel,
  width: number,
  height: number,
): string | undefined {
  const url = model.getMasterPresentationImage()?.getUrl();
  return (
    url &&
    qem
      .getAbsoluteUrl(url)
      .replace("%WIDTH%", String(width))
      .replace("%HEIGHT%", String(height))
      .replace("%SCALE%", nuvel.ImageScale.CONTAIN)
  );
}
