/*
 * Presents a storage list as a file system for pictures, without making or uploading any files
 * itself. The list creates this object, pushes pictures in through setPictures and fires
 * "nodeShown", which is passed on as "hierarchyChanged". The last pictures and the last level are
 * kept so that both can be announced again.
 */
import type { PictureFileSystem } from "../../io/file-system";
import type { StorageList } from "./storage-list";

type Picture = nuvel.io.Picture;

/** Hands the pictures of the album that a storage list shows to the picture lists. */
export class StorageFileSystem extends nuvel.Object implements PictureFileSystem {
  static {
    nuvel.register(this, "qem.io.StorageFileSystem");
  }

  private pictures: readonly Picture[] = [];
  /** The arguments of the list's last "nodeShown". */
  private level: readonly unknown[] = [null, 0, 0];

  constructor(private readonly list: StorageList) {
    super();
    list.on("nodeShown", (_, ...level) => {
      this.level = level;
      this.trigger("hierarchyChanged", ...level);
    });
  }

  init(onReady: () => void, onFailure?: (error?: unknown) => void): void {
    // onFailure hears of a failed load, but not of an error thrown by onReady itself.
    this.list.loadRootServices().then(onReady, onFailure);
  }

  getFileSelector(): StorageList {
    return this.list;
  }

  setPictures(pictures: readonly Picture[]): void {
    this.pictures = pictures;
    // Listeners get a copy, so changing it leaves the kept array as it was.
    this.trigger("change", [...pictures], 1, 1);
  }

  regenerate(): void {
    // Repeats both announcements from memory, without a request, in the order the list causes
    // them: pictures first, then the level.
    this.setPictures(this.pictures);
    this.trigger("hierarchyChanged", ...this.level);
  }

  isHierarchical(): boolean {
    return true;
  }

  async createFile(): Promise<never> {
    throw new nuvel.UnsupportedOperationError("The online storage makes no files");
  }

  createPicture(): Promise<never> {
    return this.createFile();
  }

  upload(): never {
    throw new nuvel.UnsupportedOperationError("The server fetches online pictures itself");
  }

  onPrepareStarted(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onPrepareStarted");
  }

  onPrepareFinished(): nuvel.ListenerList<null> {
    return nuvel.listOf(this, "onPrepareFinished");
  }
}
