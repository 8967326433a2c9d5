type Picture = nuvel.io.Picture;

export const loadPictureImage = (picture: Picture, size: number) =>
  nuvel.io.pictureImageLoader.loadImage(picture, size, qem.imageCache);

export const getQuarterTurns = (picture: Picture) =>
  nuvel.io.orientationToRotation(picture.getOrientation());

/** Images come as they are stored; the style sheet turns them upright by this class. */
export function setRotationClass(component: nuvel.ui.Component, picture: Picture): void {
  for (const turns of [1, 2, 3])
    component.toggleClass(`rotation-${90 * turns}`, getQuarterTurns(picture) === turns);
}
