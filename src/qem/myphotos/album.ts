/*
 * Typed records of albums, their items and their statistics, laid over the plain objects that the
 * server sends. The base record holds the fields and gives generic access by name, while the
 * classes here add getters that turn nested plain objects into records. Pictures and cover items
 * are converted once, at construction; comments, ratings, permissions and customizations are
 * wrapped anew at each call.
 */
import {
  AlbumCustomization,
  AlbumRecord,
  Comment,
  type CommentFields,
  type CustomizationFields,
  Permission,
  type PermissionFields,
  Rating,
  type RatingFields,
} from "./details";

export type Id = number | string;

export interface AlbumItemFields {
  id: Id;
  albumId: Id;
  picture: object;
  title?: string;
  description?: string;
  createTs?: number;
  changeTs?: number;
  lastOrderingDate?: number | null;
  sortIndex?: number;
  storageState?: string;
  sharingStatus?: string;
  numberOfPublicViews?: number;
  numberOfPublicDownloads?: number;
  numberOfPublicPurchases?: number;
  uploadedByUserId?: Id;
  comments?: readonly CommentFields[] | null;
  rating?: RatingFields | null;
}

export class AlbumItem extends AlbumRecord<AlbumItemFields> {
  static {
    nuvel.register(this, "qem.myphotos.AlbumItem");
  }

  /**
   * The base constructor has stored the fields before this initializer runs. The picture is built
   * once, so setting the "picture" field afterwards does not change what getPicture returns.
   */
  private readonly picture = nuvel.io.Picture.fromObject(this.fields.picture);

  getId(): Id {
    return this.fields.id;
  }

  getAlbumId(): Id {
    return this.fields.albumId;
  }

  getPicture(): nuvel.io.Picture {
    return this.picture;
  }

  /**
   * The list is new at each call, but its records share the field objects of this item. Null or
   * missing comments give an empty list.
   */
  getComments(): Comment[] {
    return Comment.fromObjects(this.fields.comments);
  }

  getRating(): Rating | null {
    return this.fields.rating ? Rating.fromObject(this.fields.rating) : null;
  }
}

export interface AlbumFields {
  id: Id;
  title?: string;
  description?: string;
  createTs?: number;
  headItem?: AlbumItemFields | null;
  albumItemsCount?: number;
  sharingName?: string;
  sharingUri?: string;
  sharingStatus?: string;
  comments?: readonly CommentFields[] | null;
  permissions?: PermissionFields | null;
  albumCustomization?: CustomizationFields | null;
  password?: string | null;
  isPhotoPassAlbum?: boolean;
  usage?: unknown;
  timeLeftBeforeExpirationInMillis?: number;
}

export class Album extends AlbumRecord<AlbumFields> {
  static {
    nuvel.register(this, "qem.myphotos.Album");
  }

  /**
   * Kept beside the raw field so that repeated calls of getHeadItem return the same object.
   */
  private headItem = this.fields.headItem ? AlbumItem.fromObject(this.fields.headItem) : null;

  getId(): Id {
    return this.fields.id;
  }

  /** The item on its cover. */
  getHeadItem(): AlbumItem | null {
    return this.headItem;
  }

  /**
   * Changes the record and the raw field together, so that get("headItem") and toObject agree with
   * getHeadItem.
   */
  setHeadItem(item: AlbumItem | null): void {
    this.headItem = item;
    // The field gets a shallow copy, so a later set on the item does not show up in it. Without an
    // item it becomes null.
    this.fields.headItem = item?.toObject() ?? null;
  }

  getComments(): Comment[] {
    return Comment.fromObjects(this.fields.comments);
  }

  /**
   * An album without permissions gives an empty record, in which a look-up by name finds
   * undefined. Nothing set on that record reaches the album.
   */
  getPermissions(): Permission {
    return Permission.fromObject(this.fields.permissions ?? {});
  }

  getAlbumCustomization(): AlbumCustomization {
    return AlbumCustomization.fromObject(this.fields.albumCustomization ?? {});
  }
}

export interface StatisticsFields {
  albumId: Id;
  albumItemsCount: number;
  fileSize: number;
  numberOfPublicDownloads: number;
  numberOfPublicViews: number;
  numberOfPublicPurchases: number;
  numberOfRatings: number;
  numberOfPublicUploads: number;
  numberOfAlbumComments: number;
  numberOfItemComments: number;
  numberOfAllComments: number;
  numberOfAllPublicComments: number;
}

export class AlbumStatistics extends AlbumRecord<StatisticsFields> {
  static {
    nuvel.register(this, "qem.myphotos.AlbumStatistics");
  }
}
