type Picture = nuvel.io.Picture;

/** The eye sees no more than this, and memory grows with its square. */
const MAX_PIXEL_RATIO = 2;

/** The size is in CSS pixels. */
export function loadPictureImage(picture: Picture, size: number): nuvel.CachedImage {
  const ratio = Math.min(MAX_PIXEL_RATIO, nuvel.ui.window.getDevicePixelRatio());
  return nuvel.io.pictureImageLoader.loadImage(picture, size * ratio, qem.imageCache);
}

export const getQuarterTurns = (picture: Picture) =>
  nuvel.io.orientationToRotation(picture.getOrientation());

/** Images come as they are stored; the style sheet turns them upright by this class. */
export function setRotationClass(component: nuvel.ui.Component, picture: Picture): void {
  for (const turns of [1, 2, 3])
    component.toggleClass(`rotation-${90 * turns}`, getQuarterTurns(picture) === turns);
}
