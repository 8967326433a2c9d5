/*
 * Loads albums, items and statistics from the server and keeps them in maps for later calls.
 * Loaded items and a non-empty album list are served from memory, while statistics are requested
 * again at each call. Updates and deletions wait for the server's answer before they touch the
 * maps, so a failed request leaves these unchanged.
 */
import {
  Album,
  type AlbumFields,
  AlbumItem,
  type AlbumItemFields,
  AlbumStatistics,
  type Id,
  type StatisticsFields,
} from "./album";

/** The user's photo albums on the platform. A failure rejects the promise and calls no callback. */
export class MyPhotos {
  static {
    nuvel.register(this, "qem.myphotos.MyPhotos");
  }

  /**
   * Read anew for each path, so a change applies from the next request on.
   */
  static baseUrl = "qem/myphotos/";

  // All by the album's id, as a text.
  private readonly statistics = new Map<string, AlbumStatistics>();
  private readonly items = new Map<string, AlbumItem[]>();
  private readonly albums = new Map<string, Album>();

  async getAlbums(): Promise<Album[]> {
    // An empty map counts as not loaded, so a user without albums causes a request at each call.
    if (this.albums.size === 0) {
      const request = qem.get<AlbumFields[]>(getPath());
      const albums = Album.fromObjects(await orFail(request, "Could not get the albums"));
      for (const album of albums) this.albums.set(String(album.getId()), album);
    }
    return [...this.albums.values()];
  }

  async getAlbumItems(albumId: Id): Promise<readonly AlbumItem[]> {
    // An empty list is still a list, so an album without items is not requested again.
    let items = this.items.get(String(albumId));
    if (!items) {
      const request = qem.get<AlbumItemFields[]>(getPath(albumId, "items"));
      const failure = `Could not get the items of the album with id "${albumId}"`;
      items = AlbumItem.fromObjects(await orFail(request, failure));
      this.items.set(String(albumId), items);
    }
    // This is the stored array itself: a later updateAlbumItem shows up in it, while
    // deleteAlbumItem puts a new array in the map.
    return items;
  }

  /** Answers twice when it has statistics already: with those at once, and with fresh ones. */
  async getAlbumStatistics(
    albumId: Id,
    callback: (statistics: AlbumStatistics) => void,
  ): Promise<void> {
    const known = this.statistics.get(String(albumId));
    if (known) callback(known);
    const request = qem.get<StatisticsFields>(getPath(albumId, "statistics"));
    const failure = `Could not get album statistics for the album with id "${albumId}"`;
    const statistics = AlbumStatistics.fromObject(await orFail(request, failure));
    this.statistics.set(String(albumId), statistics);
    callback(statistics);
  }

  /**
   * Loads the whole item list if it is not there yet, then searches it; there is no request for a
   * single item.
   */
  async getAlbumItem(albumId: Id, itemId: Id, callback: (item: AlbumItem) => void): Promise<void> {
    const item = (await this.getAlbumItems(albumId)).find(hasId(itemId));
    if (!item) {
      throw new nuvel.NotFoundError(
        `There is no album item with id "${itemId}" in the album with id "${albumId}"`,
      );
    }
    callback(item);
  }

  async updateAlbumItem(item: AlbumItem, callback: (saved: AlbumItem) => void): Promise<void> {
    const path = getPath(item.getAlbumId(), "items", item.getId());
    const failure = `The album item with id "${item.getId()}" could not be updated`;
    const saved = AlbumItem.fromObject(
      await orFail(qem.post<AlbumItemFields>(path, item), failure),
    );
    // Without a loaded list the search runs over a throwaway empty array, finds -1 and stores
    // nothing.
    const items = this.items.get(String(saved.getAlbumId())) ?? [];
    const index = items.findIndex(hasId(saved.getId()));
    if (index >= 0) items[index] = saved;
    callback(saved);
  }

  /** The callback gets the id of the item that is now on the album's cover. */
  async deleteAlbumItem(
    albumId: Id,
    itemId: Id,
    callback: (headItemId: Id | null) => void,
  ): Promise<void> {
    const request = qem.del<Id | null>(getPath(albumId, "items", itemId));
    const failure = `The album item with id "${itemId}" could not be deleted`;
    // An answer without a value becomes null, which means that no item is on the cover.
    const headItemId = (await orFail(request, failure)) ?? null;
    const key = String(albumId);
    // Filtering makes a new array, so lists handed out earlier still contain the deleted item.
    const items = this.items.get(key)?.filter((item) => !hasId(itemId)(item));
    if (items) {
      this.items.set(key, items);
      // With items 1, 2 and 3, deleting 2 and an answer of 3 leave [1, 3] and put item 3 on the
      // cover. An id that is not in the list clears the cover.
      this.albums.get(key)?.setHeadItem(items.find(hasId(headItemId)) ?? null);
    }
    callback(headItemId);
  }
}

/**
 * getPath(7, "items", 2) gives "qem/myphotos/albums/7/items/2". Encoding the segments one by one
 * keeps a slash inside an id from starting a new segment.
 */
function getPath(...segments: Id[]): string {
  return MyPhotos.baseUrl + ["albums", ...segments].map(encodeURIComponent).join("/");
}

/**
 * Ids are compared as text because they may be numbers or strings: 7 matches "7".
 */
const hasId = (id: Id | null) => (item: AlbumItem) => String(item.getId()) === String(id);

/**
 * Replaces the reason of a failed request with a readable message and passes the original on as
 * its cause.
 */
function orFail<T>(request: Promise<T>, message: string): Promise<T> {
  return request.catch((cause) => {
    throw new nuvel.FatalError(message, cause);
  });
}
