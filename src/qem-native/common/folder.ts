import type { NativeFileSystem } from "./file-system";

export interface FolderUpdateDetails {
  readonly rootFolders?: boolean;
  /** From 1. */
  readonly chunk?: number;
  readonly lastChunk?: boolean;
  /** The folders are sorted by name only when this is false. */
  readonly preventSort?: boolean;
  readonly chunkingDisabled?: boolean;
}

/** One chunk of a folder's contents; the root level has no folder. */
export class FolderUpdatedEvent {
  constructor(
    readonly parentFolder: NativeFolder | null,
    readonly childFoldersAdded: readonly NativeFolder[] = [],
    readonly picturesAdded: readonly nuvel.io.Picture[] = [],
    readonly extraInformation: FolderUpdateDetails = {},
  ) {}
}

/** A folder or album of the device. Triggers "pictureCountChanged" when it learns its count late. */
export abstract class NativeFolder extends nuvel.Object {
  static readonly DEFAULT_ICON = "images/folder.png";

  private readonly updated = new nuvel.ListenerList<FolderUpdatedEvent>(this, "onUpdated");
  private readonly icon: string;
  private pictureCount: number;

  constructor(
    protected readonly fileSystem: NativeFileSystem,
    private readonly parentFolder: NativeFolder | null,
    private readonly id: string,
    private readonly name: string,
    icon?: string | null,
    pictureCount?: number | null,
  ) {
    super();
    this.icon = icon ?? NativeFolder.DEFAULT_ICON;
    this.pictureCount = pictureCount || -1;
  }

  /** Settles when the contents have been announced through `onUpdated`. */
  abstract fetchChildren(): Promise<unknown>;

  onUpdated(): nuvel.ListenerList<FolderUpdatedEvent> {
    return this.updated;
  }

  isRoot(): boolean {
    return this.parentFolder === null;
  }

  getParentFolder(): NativeFolder | null {
    return this.parentFolder;
  }

  isRemovable(): boolean {
    return false;
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  getIcon(): string {
    return this.icon;
  }

  /** -1 when no count is to be shown. */
  getPictureCount(): number {
    return this.pictureCount;
  }

  updatePictureCount(count: number): void {
    if (!count) return;
    this.pictureCount = count;
    this.trigger("pictureCountChanged", count);
  }

  protected announce(
    folders: readonly NativeFolder[],
    pictures: readonly nuvel.io.Picture[],
    details: FolderUpdateDetails,
  ): void {
    this.updated.trigger(new FolderUpdatedEvent(this, folders, pictures, details));
  }
}
