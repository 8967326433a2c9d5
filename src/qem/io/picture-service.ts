import { get } from "../core/ajax";
import { paths } from "../core/paths";
import { Picture, type PictureRecord } from "./picture";

export const pictureService = {
  /** The pictures that the user has on the server. */
  loadPictures(): Promise<readonly Picture[]> {
    return get(paths.pictures.pictures, {
      map: (records: readonly PictureRecord[]) => records.map(Picture.fromObject),
    });
  },
};
