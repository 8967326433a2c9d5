import { register } from "@/nuvel/core/registry";

/** Tells in which project on a device a stored item's pictures still lie. */
export interface LocalUploadInfo {
  readonly projectId: string;
  readonly clientIds: readonly string[];
}

export interface StoredItemRecord {
  readonly id: number;
  readonly title: string;
  readonly description: string;
  readonly lastModified: number;
  readonly localUploadInfo: LocalUploadInfo | null;
  readonly cartItemId: number;
  readonly sharingStatus: string;
  readonly password: string | null;
  readonly productTitle: string;
}

/** An entry of the item storage on the server. */
export class StoredItem {
  static {
    register(this, "qem.cart.StoredItem");
  }

  private localItemHasError = false;

  constructor(private readonly record: StoredItemRecord) {}

  static fromObject(record: StoredItemRecord): StoredItem {
    return new StoredItem({ ...record, localUploadInfo: record.localUploadInfo ?? null });
  }

  toObject(): StoredItemRecord {
    return this.record;
  }

  getId(): number {
    return this.record.id;
  }

  getLocalUploadInfo(): LocalUploadInfo | null {
    return this.record.localUploadInfo;
  }

  hasLocalItemError(): boolean {
    return this.localItemHasError;
  }

  setLocalItemHasError(hasError: boolean): void {
    this.localItemHasError = hasError;
  }
}

export interface LocalProjectLoader {
  /** Returns why a project can't be loaded, or an empty text. */
  loadProject(projectId: string, clientIds: readonly string[]): string;
}

export const CartItemStorage = {
  /** Set by the container that keeps such projects. */
  localProjectProvider: null as (() => Promise<LocalProjectLoader>) | null,

  /** Returns at once; items whose project can't be loaded are marked as soon as the container has answered. */
  initLocalProjects(records: readonly StoredItemRecord[]): StoredItem[] {
    const items = records.map(StoredItem.fromObject);
    const localItems = items.filter((item) => item.getLocalUploadInfo());
    if (localItems.length > 0) {
      CartItemStorage.localProjectProvider?.().done((loader) => {
        for (const item of localItems) {
          const { projectId, clientIds } = item.getLocalUploadInfo()!;
          if (loader.loadProject(projectId, clientIds)) item.setLocalItemHasError(true);
        }
      });
    }
    return items;
  },
};
