import { ElementError } from "../elements/element";
import type { PictureElement } from "../elements/picture-element";
import type { Composition } from "../model/composition";
import { TextElement } from "../text/text-element";
import { ServerRenderedClientStoredTextImage } from "../text/text-images";

function getWrappedPicture(element: PictureElement): nuvel.io.Picture | null {
  const picture = element.getPicture();
  return picture instanceof qem.io.HybridPicture ? picture.getWrappedFile() : picture;
}

/** The frame keeps its cropping, in case the customer finds the picture again. */
function losePicture(element: PictureElement, error: string): void {
  element.setPicture(null, true);
  element.setError(error);
}

export async function validateServerPictures(composition: Composition): Promise<boolean> {
  const users = new Map<string, (PictureElement | TextElement)[]>();
  const note = (id: string, element: PictureElement | TextElement) =>
    users.set(id, [...(users.get(id) ?? []), element]);
  for (const element of composition.getPictureElements()) {
    const picture = getWrappedPicture(element);
    const { Picture } = qem.io;
    if (picture instanceof Picture && picture.getLocation() === Picture.LOCATION_SERVER) {
      note(picture.getId(), element);
    }
  }
  for (const element of composition.getTextElements()) {
    const id = element.getTextImageId();
    if (id && element.getTextImageType() === TextElement.Type.SERVER_RENDERD) note(id, element);
  }
  if (users.size === 0) return false;
  const runtime = qem.runtime.Runtime.get();
  if (!runtime.isOnline()) return false;

  const service = runtime.getOnlineProjectService() as qem.project.OnlineProjectService;
  const invalid = await service.validateServerPictures([...users.keys()]);
  return composition.update(() => {
    let isPictureLost = false;
    for (const [id, error] of Object.entries(invalid)) {
      if (!users.has(id)) console.error("Server picture validation returned an unknown picture ID");
      for (const element of users.get(id) ?? []) {
        if (element instanceof TextElement) {
          element.resetUpload();
          continue;
        }
        const picture = element.getPicture();
        if (picture instanceof qem.io.HybridPicture) {
          picture.resetUploadedPicture();
        } else {
          losePicture(element, error);
          isPictureLost = true;
        }
      }
    }
    return isPictureLost;
  });
}

/** Containers keep thumbnails of photos that are gone, and browsers what was shown: neither has this size. */
const SAMPLE_SIZE = 300;

async function isMissing(element: PictureElement): Promise<boolean> {
  const file = getWrappedPicture(element);
  if (file instanceof nuvel.io.UploaderPicture) return !(await file.exists());
  // A container tells of a photo only by showing it.
  if (!file?.isLocal() || !element.getError()) return false;
  return file.loadImage(SAMPLE_SIZE).then(
    () => false,
    () => true,
  );
}

/** The frames keep their photos: a memory card may be put in again. */
export async function validateUploaderPictures(composition: Composition): Promise<boolean> {
  const elements = composition.getPictureElements();
  const areMissing = await Promise.all(elements.map(isMissing));
  composition.update(() => {
    elements.forEach((element, i) => {
      if (element.isEmpty()) return;
      element.setError(areMissing[i] ? ElementError.UNRESOLVED_PICTURE : null);
    });
  });
  // The order's preview needs photos that are back, and would be told of their former failure for up to a minute.
  qem.imageCache.removeErrors();
  return areMissing.includes(true);
}

/** Those of the device are only marked. */
export function removePictures(composition: Composition, ids: readonly string[]): boolean {
  const isGone = (picture: nuvel.io.Picture | null) => !!picture && ids.includes(picture.getId());
  const elements = composition.getPictureElements().filter((each) => isGone(each.getPicture()));
  if (elements.length === 0) return false;
  composition.update(() => {
    for (const element of elements) {
      const picture = element.getPicture();
      if (picture && qem.io.HybridPicture.getInitialOf(picture).isLocal()) {
        element.setError(ElementError.UNRESOLVED_PICTURE);
      } else losePicture(element, ElementError.UNRESOLVED_PICTURE);
    }
  });
  return true;
}

export function getLocalPictureIds(composition: Composition): string[] {
  const pictures = composition
    .getPictures()
    .filter((picture) => picture instanceof qem.io.HybridPicture)
    .map((picture) => picture.getInitialPicture())
    .filter((picture) => picture.isLocal());
  const images = composition
    .getTextElements()
    .map((element) => element.getTextImage())
    .filter((image) => image instanceof ServerRenderedClientStoredTextImage);
  return [...pictures.map((each) => each.getId()), ...images.map((each) => each.getTextImageId())];
}
