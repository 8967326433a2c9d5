import { get, post } from "../core/ajax";
import { paths } from "../core/paths";
import { Picture, type PictureRecord } from "./picture";

export const pictureService = {
  /** The pictures that the user has on the server. */
  loadPictures(): Promise<readonly Picture[]> {
    return get(paths.pictures.pictures, {
      map: (records: readonly PictureRecord[]) => records.map(Picture.fromObject),
    });
  },

  /** Resolves with the pictures that the server no longer has, each with the code of the reason. */
  findMissingPictures(ids: readonly string[]): Promise<Readonly<Record<string, string>>> {
    return post(paths.pictures.validate, [...new Set(ids)]);
  },
};
