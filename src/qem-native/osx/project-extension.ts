import { ask, type OSXPictureRecord, osx } from "./container";
import { OSXPicture } from "./file-system";

type PrintRecord = Parameters<typeof qem.cart.PhotoCartItem.fromObject>[0];

/** The pictures and prints of a project in the system's photo library, whose extension the application can be. */
export class OSXProjectExtension {
  private pictures: readonly qem.io.HybridPicture[] | null = null;

  async getAllPictures(refresh = false): Promise<readonly qem.io.HybridPicture[]> {
    const { projectExtension } = osx();
    if (!projectExtension) return [];
    if (refresh || !this.pictures) {
      const lists = await ask<readonly (readonly OSXPictureRecord[])[]>((done, fail) =>
        projectExtension.getPictures(done, fail),
      );
      const byId = new Map<string, OSXPictureRecord>();
      for (const record of lists.flat()) byId.set(record.id, byId.get(record.id) ?? record);
      this.pictures = [...byId.values()].map((record) => OSXPicture.fromRecord(record).toHybrid());
    }
    return this.pictures;
  }

  /** The prints whose pictures the project still has, each with the picture as it is now. */
  async loadPrintsProject(): Promise<qem.cart.PhotoCartItem[]> {
    const pictures = new Map(
      (await this.getAllPictures()).map((picture) => [picture.getId(), picture]),
    );
    const data = JSON.parse((await this.loadProjectData()) || "{}");
    const records: readonly PrintRecord[] = data?.photoCartItems ?? [];
    return records.flatMap((record) => {
      const item = qem.cart.PhotoCartItem.fromObject(record);
      const photo = item.getPhoto();
      const current = pictures.get(photo.getId());
      if (!current) return [];
      const stored = photo instanceof qem.io.HybridPicture ? photo.getInitialPicture() : photo;
      if (!nuvel.equals(stored, current.getInitialPicture())) item.setPhoto(current);
      return [item];
    });
  }

  async loadProjectData(): Promise<string | null> {
    const { projectExtension } = osx();
    return projectExtension
      ? ask((done, fail) => projectExtension.loadProjectData(done, fail))
      : null;
  }

  async saveProjectData(prints: object): Promise<void> {
    const { projectExtension } = osx();
    const json = JSON.stringify(nuvel.toObject(prints));
    if (projectExtension)
      await ask((done, fail) => projectExtension.saveProjectData(json, done, fail));
  }
}
