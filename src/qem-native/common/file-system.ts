import { NativeFileSelector } from "./file-selector";
import { FolderUpdatedEvent, type NativeFolder } from "./folder";
import { NativePicture, type OnUploadProgress } from "./picture";

/** The device's folders and pictures. It passes on the "change" events of its folder browser. */
export abstract class NativeFileSystem extends nuvel.Object implements qem.io.PictureFileSystem {
  private fileSelector: NativeFileSelector | null = null;
  private readonly rootUpdated = new nuvel.ListenerList<FolderUpdatedEvent>(
    this,
    "onRootFoldersUpdated",
  );
  private readonly prepareStarted = new nuvel.ListenerList<null>(this, "onPrepareStarted");
  private readonly prepareFinished = new nuvel.ListenerList<null>(this, "onPrepareFinished");
  private initialized = false;

  protected abstract findRootFolders(): Promise<NativeFolder[]>;

  init(onReady: () => void): void {
    this.initialized = true;
    onReady();
  }

  isInitialized(): boolean {
    return this.initialized;
  }

  /** Made when a screen first asks: reading the folders may make the device ask the user for permission. */
  getFileSelector(): NativeFileSelector {
    if (!this.fileSelector) {
      this.fileSelector = new NativeFileSelector(this);
      this.fileSelector.on("change", (event, ...args) => {
        // The selector that it lies in hears of it from here, and must not a second time.
        event.stopPropagation();
        this.trigger("change", ...args);
      });
    }
    return this.fileSelector;
  }

  /** Also announces them through `onRootFoldersUpdated`. */
  async getRootFolders(): Promise<NativeFolder[]> {
    const folders = await this.findRootFolders();
    const details = { rootFolders: true, lastChunk: true, preventSort: true };
    this.rootUpdated.trigger(new FolderUpdatedEvent(null, folders, [], details));
    return folders;
  }

  async createFile(): Promise<never> {
    const text = "NativeFileSystem can't create files from generic objects";
    throw new nuvel.UnsupportedOperationError(text);
  }

  async createPicture(): Promise<never> {
    const text = "NativeFileSystem can't create pictures from generic objects";
    throw new nuvel.UnsupportedOperationError(text);
  }

  upload(
    picture: unknown,
    fields: nuvel.io.UploadParameters,
    onProgress: OnUploadProgress,
    url?: string,
  ): nuvel.CancelablePromise<unknown> {
    const { CancelablePromise, IllegalArgumentError, message } = nuvel;
    if (!(picture instanceof NativePicture))
      return CancelablePromise.reject(new IllegalArgumentError("Not a device picture"));
    return picture.upload(fields, onProgress, null, url).catch((cause) => {
      if (cause === CancelablePromise.PROMISE_CANCELED) throw cause;
      // Containers fail with codes and texts of their systems.
      const text = message("qem.native.unsentPicture", picture.getName());
      throw new nuvel.io.FileNotFoundException(text, cause);
    });
  }

  isHierarchical(): boolean {
    return false;
  }

  supportsUserSelectedFolders(): boolean {
    return false;
  }

  addUserSelectedFolder(): void {
    nuvel.unsupportedOperation();
  }

  removeUserSelectedFolder(_folder: NativeFolder): void {
    nuvel.unsupportedOperation();
  }

  regenerate(): void {
    const selector = this.getFileSelector();
    nuvel.defer(() => selector.changeCurrentFolder(selector.getCurrentFolder()));
  }

  onRootFoldersUpdated(): nuvel.ListenerList<FolderUpdatedEvent> {
    return this.rootUpdated;
  }

  onPrepareStarted(): nuvel.ListenerList<null> {
    return this.prepareStarted;
  }

  onPrepareFinished(): nuvel.ListenerList<null> {
    return this.prepareFinished;
  }
}
