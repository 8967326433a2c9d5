/*
 * Offers the device's services in the shape of the Windows bridge, with promises for results and
 * listeners for progress. A transfer is first prepared and gets an id, then listeners are added
 * under this id, and starting it sends its states to them up to the final one. Cancelled updates
 * and exports reject with a code, while a cancelled transfer is a state like the others. Records
 * are renamed on the way out, and their times become ISO texts.
 */
import type {
  TransferState,
  WindowsContainer,
  WindowsFolderRecord,
  WindowsPictureRecord,
} from "@/qem-native/windows/container";
import { Cancelled } from "../Controls";
import type { Device } from "../Device";
import type { Folder } from "../Gallery";
import type { StoredPhoto } from "../records";
import { Handles, type Transfer } from "../Transfers";
import { names } from "./names";

/**
 * The number of pictures in a chunk.
 */
const CHUNK = 3;

/**
 * What is kept of a transfer between its preparation and its end. The stopper exists from the
 * start, so cancelling finds it even before the transfer runs. An abort signal can't be reset, so
 * a cancelled transfer has to be prepared anew.
 */
interface FollowedTransfer {
  readonly run: Transfer<StoredPhoto | string>;
  readonly listeners: ((state: TransferState) => void)[];
  readonly stopper: AbortController;
}

const toFolder = ({ id, name }: Folder): WindowsFolderRecord => ({
  id,
  displayName: name,
  type: "FOLDER",
});

/**
 * A photo without a date gets no `dateTaken`. The check is needed because `new Date(null)` is the
 * start of 1970, which would pass for a real date.
 */
function toPicture(photo: StoredPhoto): WindowsPictureRecord {
  const { id, name, mimeType, size, width, height, orientation, date, lastModified } = photo;
  return {
    id,
    displayName: name,
    mimeType,
    fileSize: size,
    dimension: { width, height },
    lastModified: new Date(lastModified).toISOString(),
    exif: { orientation, dateTaken: date === null ? undefined : new Date(date).toISOString() },
  };
}

/**
 * Made to be a rejection handler: it throws again, so the promise stays rejected. A cancellation
 * gets the code on the same error object, and other errors go through unchanged.
 */
const cancelledAs = (code: string) => (error: unknown) => {
  throw error instanceof Cancelled ? Object.assign(error, { code }) : error;
};

/** `_win32`: what the bridge declares, and the log that the application writes by itself. */
export function createWindowsContainer(device: Device) {
  const { gallery, transfers, texts, updates, exports } = device;
  const followed = new Handles<FollowedTransfer>();
  const prepare = (run: FollowedTransfer["run"]) =>
    followed.add({ run, listeners: [], stopper: new AbortController() });
  device.announceConnections();

  const bridged: WindowsContainer = {
    ErrorCode: names("UPDATE_ABORTED", "READ_PROJECT_EXPORT_CANCELLED"),
    general: {
      addCloseRequestHandler: async (handler) => device.addEventListener("closeRequest", handler),
      // If no update time is known, `updated` is the start of 1970.
      getInfo: async () => ({
        app: { version: "1.0.0" },
        os: { arch: "x64", family: "Windows", name: "11" },
        offlineData: { updated: new Date((await updates.getLastApplied()) ?? 0).toISOString() },
      }),
      quit: (restart) => device.quit(restart),
    },
    picture: {
      FolderType: names("FOLDER", "VIRTUAL_FOLDER"),
      findRootFolders: async () => (await gallery.getChildren("")).folders.map(toFolder),
      // The folders come first in a chunk of their own, even if there are none. Seven photos then
      // follow as 3, 3 and 1, and the count comes last; without photos there is no picture chunk
      // and the count is 0.
      findChildElements: async (id, onChunk, onCount) => {
        const { folders, photos } = await gallery.getChildren(id);
        onChunk({ folders: folders.map(toFolder), pictures: [] });
        for (let start = 0; start < photos.length; start += CHUNK) {
          onChunk({ folders: [], pictures: photos.slice(start, start + CHUNK).map(toPicture) });
        }
        onCount({ pictureCount: photos.length });
      },
      getPicture: async (id) => toPicture(await gallery.getPhoto(id)),
      getImageUrl: async (id, size) => gallery.getImageUrl(id, size),
      reservePicture: (id, context) => gallery.reserve(context, [id]),
      releasePicture: (id, context) => gallery.release(context, [id]),
    },
    transfer: {
      Status: names("ONGOING", "FINISHED", "CANCELED", "FAILED"),
      preparePictureUpload: async (id, size, url, fields) =>
        prepare(transfers.upload(gallery.getUploadUrl(id, size), url, fields)),
      // The image is drawn during the preparation, so a failure to draw rejects here, before there
      // is an id. The id comes inside an object, unlike with the other two preparations.
      prepareTextImageUpload: async (html, width, height, dpi, url, fields) => {
        const image = await texts.renderForPrint(html, width, height, dpi);
        return { transferId: prepare(transfers.upload(image.url, url, fields)) };
      },
      prepareRemotePictureDownload: async (url, context) =>
        prepare(transfers.download(url, context)),
      // Joins the same list that `startTransfer` goes through for each state. A listener added
      // during the transfer hears what follows, but not what has been told before.
      addTransferListener: async (listener, id) => void followed.get(id).listeners.push(listener),
      // Resolves as soon as the transfer is under way. Its end, good or bad, is told to the
      // listeners alone, so they should be added first.
      startTransfer: async (id) => {
        const { run, listeners, stopper } = followed.get(id);
        const tell = (state: TransferState) => {
          for (const listener of listeners) listener(state);
        };
        // A download ends with a photo, whose id goes along as `additionalInfo`; an upload ends
        // with a text and has none. Both handlers are in one `then`, so a listener that throws on
        // "FINISHED" doesn't cause a "FAILED" as well.
        run(
          (worked, total) => tell({ status: "ONGOING", progress: { worked, total } }),
          stopper.signal,
        ).then(
          (result) =>
            tell({
              status: "FINISHED",
              ...(typeof result !== "string" && { additionalInfo: { pictureId: result.id } }),
            }),
          (error) => tell({ status: error instanceof Cancelled ? "CANCELED" : "FAILED", error }),
        );
      },
      // The reason given to `abort` is what lets the handler above tell "CANCELED" from "FAILED".
      cancelTransfer: async (id) =>
        followed.get(id).stopper.abort(new Cancelled("The transfer was cancelled")),
    },
    text: {
      renderTextImageThumbnail: async (...text) => {
        const { url, overflow } = await texts.render(...text);
        return { uri: url, overflow, unreadableCharacters: [] };
      },
      listWebFonts: async () => texts.listFonts(),
    },
    update: {
      // The time goes out as a `Date` here, not as an ISO text.
      prepareUpdate: async (url) => {
        const { timestamp, size } = await updates.prepare(url);
        return { timestamp: new Date(timestamp), updateSize: size };
      },
      // Progress is a fraction from 0 to 1, and the step is 0 during the download and 1 during the
      // installation.
      performUpdate: (url, onProgress) =>
        updates
          .perform(url, ({ isInstalling, done, total }) =>
            onProgress({ progress: done / total, step: Number(isInstalling) }),
          )
          .then(() => ({ appRestartRequired: false }), cancelledAs("UPDATE_ABORTED")),
      abortUpdate: async () => updates.cancel(),
    },
    popup: {
      CloseSuccessReason: names("CLOSE_CALLED", "CLOSED_BY_TRIGGER"),
      CloseErrorReason: names("POPUP_CLOSED_BY_USER"),
      // The size is converted from device pixels: 900 at a ratio of 1.5 becomes 600.
      openPopup: async (address, pattern, width, height) => {
        const url = await device.popup.open(
          address,
          pattern,
          width / devicePixelRatio,
          height / devicePixelRatio,
        );
        // A popup without a resulting address rejects, and `reason` on the error tells this from
        // other failures.
        if (!url) throw Object.assign(new Error("Closed"), { reason: "POPUP_CLOSED_BY_USER" });
        return { reason: "CLOSED_BY_TRIGGER", url };
      },
    },
    projects: {
      readProjectExport: async (ownerId) => {
        // The title and the photos are taken out to be renamed and converted; the remaining parts
        // go through under their own names.
        const { title, photos, ...project } = await exports
          .read(ownerId)
          .catch(cancelledAs("READ_PROJECT_EXPORT_CANCELLED"));
        return {
          ...project,
          filename: title,
          pictureMetadata: { pictures: photos.map(toPicture) },
        };
      },
      writeProjectExport: (...project) => exports.write(...project),
      writeTenzoProjectExport: (name, id) => exports.writeStored(name, id),
    },
    files: device.files,
    reservations: device.reservations,
    offlineData: device.offlineData,
  };
  // `log` is added outside `bridged`, whose declared type would refuse a member it doesn't know.
  return { ...bridged, general: { ...bridged.general, log: device.noted("log") } };
}
