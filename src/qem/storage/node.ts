import { Modality, type NamedTextRecord, type NodeRecord, NodeType } from "../records/storage";
import { type NodeDirectory, QEMFunction, StorageFunction } from "./functions/storage-function";

export interface NodeThumbnail {
  getUrl(): string;
}

/**
 * A service, account, album or picture in the tree of the user's online storage. Services announce
 * "serviceDataModified" with a list of service ids, and "serviceContentModified" with their own id.
 */
export class Node extends nuvel.Object {
  static {
    nuvel.register(this, "qem.storage.Node");
  }

  static readonly TYPE_ALBUM_SERVICE = NodeType.ALBUM_SERVICE;
  static readonly TYPE_ACCOUNT = NodeType.ACCOUNT;
  static readonly TYPE_ALBUM_ITEM = NodeType.ALBUM_ITEM;
  static readonly TYPE_SHARING_ITEM = NodeType.SHARING_ITEM;
  static readonly MODALITY_DATA = Modality.DATA;
  static readonly MODALITY_CONTENT = Modality.CONTENT;
  static readonly MODALITY_META_DATA = Modality.META_DATA;

  private readonly functions: readonly StorageFunction[];
  private readonly subNodes: readonly Node[] | null;

  /** In the directory its functions find the nodes that they change. */
  constructor(
    protected readonly record: NodeRecord,
    directory?: NodeDirectory,
  ) {
    super();
    this.functions = (record.functions ?? []).map((each) =>
      StorageFunction.fromObject(each, directory),
    );
    this.subNodes = record.subNodes ? Node.fromObjects(record.subNodes, directory) : null;
  }

  static fromObject(record: NodeRecord, directory?: NodeDirectory): Node | null {
    switch (record.type) {
      case NodeType.ALBUM_ITEM:
      case NodeType.SHARING_ITEM:
        return new AlbumItemNode(record, directory);
      case NodeType.ALBUM_SERVICE:
        return new ServiceNode(record, directory);
      default:
        return new Node(record, directory);
    }
  }

  static fromObjects(records: readonly NodeRecord[] | null, directory?: NodeDirectory): Node[] {
    return (records ?? []).flatMap((record) => Node.fromObject(record, directory) ?? []);
  }

  getItemId(): string {
    return String(this.record.itemId);
  }

  getType(): string {
    return this.record.type;
  }

  getTitle(): string {
    return this.record.title ?? "";
  }

  getDescription(): string {
    return this.record.description ?? "";
  }

  getSortIndex(): number {
    return this.record.sortIndex ?? 0;
  }

  getChildItemsCount(): number {
    return this.record.childItemsCount ?? 0;
  }

  /** The children that are no pictures. */
  getFoldableChildItemsCount(): number {
    return this.record.foldableChildItemsCount ?? 0;
  }

  getFunctions(): readonly StorageFunction[] {
    return this.functions;
  }

  /** Only those that the platform performs are offered to the user. */
  getOfferedFunctions(): QEMFunction[] {
    return this.functions.filter((each) => each instanceof QEMFunction);
  }

  getMetaData(): readonly NamedTextRecord[] {
    return this.record.metaData ?? [];
  }

  /** The smallest that need not be enlarged, or else the largest. */
  getThumbnail(width: number, height: number): NodeThumbnail | null {
    const all = (this.record.thumbnails ?? []).toSorted((a, b) => a.width - b.width);
    const best = all.find((each) => each.width >= width && each.height >= height) ?? all.at(-1);
    return best ? { getUrl: () => qem.proxifyUrl(best.url) } : null;
  }

  getServiceId(): string {
    return String(this.record.serviceId);
  }

  getSubNodes(): readonly Node[] | null {
    return this.subNodes;
  }

  isSelected(): boolean {
    return this.record.selected ?? false;
  }
}

export class AlbumItemNode extends Node {
  static {
    nuvel.register(this, "qem.storage.AlbumItemNode");
  }

  private readonly picture = this.record.picture
    ? nuvel.io.Picture.fromObject(this.record.picture)
    : null;

  getPicture(): nuvel.io.Picture | null {
    return this.picture;
  }

  isUploaded(): boolean {
    return this.record.uploaded ?? false;
  }
}

export class ServiceNode extends Node {
  static {
    nuvel.register(this, "qem.storage.ServiceNode");
  }

  getImplName(): string {
    return this.record.implName ?? "";
  }
}

/** The album that the server marks as the one that the user is working with. */
export class ActiveContentNode extends Node {
  static {
    nuvel.register(this, "qem.storage.ActiveContentNode");
  }

  static override fromObject(
    record: NodeRecord | null,
    directory?: NodeDirectory,
  ): ActiveContentNode | null {
    return record ? new ActiveContentNode(record, directory) : null;
  }
}
