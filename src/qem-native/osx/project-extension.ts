import { ask, type OSXPictureRecord, osx } from "./container";
import { OSXPicture } from "./file-system";

type PhotoCartItem = qem.cart.PhotoCartItem;
type StoredPrints = ReturnType<qem.prints.Prints["exportPrints"]>;
type PrintRecord = StoredPrints["photoCartItems"][number];

/** The pictures and prints of a project in the system's photo library, whose extension the application can be. */
export class OSXProjectExtension {
  private pictures: readonly qem.io.HybridPicture[] | null = null;
  /** Stored prints whose format isn't offered at present. They are written back as they were. */
  private hiddenPrints: readonly PrintRecord[] = [];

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
  async loadPrintsProject(
    isOffered: (print: PhotoCartItem) => boolean = () => true,
  ): Promise<PhotoCartItem[]> {
    const pictures = new Map(
      (await this.getAllPictures()).map((picture) => [picture.getId(), picture]),
    );
    const data: Partial<StoredPrints> | null = JSON.parse((await this.loadProjectData()) || "{}");
    const prints: PhotoCartItem[] = [];
    const hiddenPrints: PrintRecord[] = [];
    for (const record of data?.photoCartItems ?? []) {
      const current = pictures.get((record["photo"] as { readonly id: string }).id);
      if (!current) continue;
      const item = readPrint(record);
      if (!item || !isOffered(item)) {
        hiddenPrints.push(record);
        continue;
      }
      const stored = qem.io.HybridPicture.getInitialOf(item.getPhoto());
      if (!nuvel.equals(stored, current.getInitialPicture())) item.setPhoto(current);
      prints.push(item);
    }
    this.hiddenPrints = hiddenPrints;
    return prints;
  }

  async loadProjectData(): Promise<string | null> {
    const { projectExtension } = osx();
    return projectExtension
      ? ask((done, fail) => projectExtension.loadProjectData(done, fail))
      : null;
  }

  async saveProjectData({ photoCartItems }: StoredPrints): Promise<void> {
    const { projectExtension } = osx();
    const json = JSON.stringify({ photoCartItems: [...photoCartItems, ...this.hiddenPrints] });
    if (projectExtension)
      await ask((done, fail) => projectExtension.saveProjectData(json, done, fail));
  }
}

/** Null when the shop has no such product, option or value any more. */
function readPrint(record: PrintRecord): PhotoCartItem | null {
  try {
    return qem.cart.PhotoCartItem.fromObject(record);
  } catch (error) {
    console.warn("A stored print can't be shown:", error);
    return null;
  }
}
