/*
 * Offers the device's services as the phone's plugins, whose calls answer with promises. A
 * transfer takes two steps: one call prepares it and gives a handle, and `start` looks the handle
 * up and runs it. Print images are kept under handles as well, until a text upload asks for them.
 * The state of an update lives in `updates`, so that status, resuming and discarding all refer to
 * the same preparation.
 */
import type { PhonePictureRecord, PhonePlugins, PhoneProgress } from "@/qem-native/phone/plugins";
import { Cancelled } from "../Controls";
import { type Device, INSTALLED } from "../Device";
import type { StoredPhoto } from "../records";
import { Handles, type Transfer } from "../Transfers";
import { ConnectionLost } from "../Updates";
import { names } from "./names";

function toRecord({ date, orientation, ...photo }: StoredPhoto): PhonePictureRecord {
  return { ...photo, exifDate: date, exifOrientation: orientation };
}

/** `garrow.phone`. */
export function createPhonePlugins(device: Device): PhonePlugins {
  const { gallery, transfers, texts, updates, popup } = device;
  const uploads = new Handles<Transfer>();
  const downloads = new Handles<Transfer<StoredPhoto>>();
  const printImages = new Handles<string>();
  // Upload sizes by picture id. `upload` reads the size at the moment it's called, so
  // `setUploadSize` has to come before it; a picture without an entry is asked for with an
  // undefined size.
  const uploadSizes = new Map<string, number>();
  device.announceConnections();

  // A cancellation and a lost connection are results with a status of their own. Any other error
  // rejects the promise.
  const perform = async (url: string, onProgress: (progress: PhoneProgress) => void) => {
    // The real size isn't known before the answer has come, hence a total of 1 with nothing done.
    onProgress({ status: "PREPARE", total: 1, totalWorked: 0, cancellable: false });
    try {
      await updates.perform(url, ({ isInstalling, done, total }) => {
        const status = isInstalling ? "PROCESS" : "REQUEST";
        // Installing is reported as not cancellable; before that, while the pieces come in, it
        // still is.
        onProgress({ status, total, totalWorked: done, cancellable: !isInstalling });
      });
      return { status: "COMPLETE" };
    } catch (error) {
      if (error instanceof Cancelled) return { status: "CANCELLED" };
      if (error instanceof ConnectionLost) return { status: "ERROR_CONNECTION" };
      throw error;
    }
  };
  // Drops the pieces that have come along with the preparation, so the next run starts from the
  // first piece and `status` goes back to "OK".
  const discardUpdate = async () => {
    updates.prepared = null;
  };

  return {
    core: {
      getApplicationInfo: async () => ({
        packageName: "example.mervale.photo",
        installTs: INSTALLED,
        lastUpdateTs: INSTALLED,
      }),
      exitApp: (restart) => device.quit(restart),
    },
    applicationData: {
      // The scheme is cut off, so the result starts with the host.
      getStorageApiBaseUrl: async () => `${device.url.replace(/^https?:\/\//, "")}store`,
    },
    picture: {
      getFolders: async () =>
        (await gallery.getFolders()).map(({ id, name, photos }) => ({
          id,
          name,
          picCount: photos.length,
        })),
      getPictures: async (id) => (await gallery.getChildren(id)).photos.map(toRecord),
      getPicture: async (id) => toRecord(await gallery.getPhoto(id)),
      getImageUrl: async (id, size) => gallery.getImageUrl(id, size),
      setUploadSize: async (id, size) => void uploadSizes.set(id, size),
      upload: async (id, url, _headers, _options, fields) =>
        uploads.add(transfers.upload(gallery.getUploadUrl(id, uploadSizes.get(id)), url, fields)),
      // Despite the name nothing is fetched yet: the download runs when `start` gets this handle.
      reserveRemotePicture: async (url, context) => downloads.add(transfers.download(url, context)),
      reservePicture: (id, context) => gallery.reserve(context, [id]),
      releasePicture: (id, context) => gallery.release(context, [id]),
      clearUploadCache: async () => uploadSizes.clear(),
    },
    upload: {
      start: async (handle, onProgress) =>
        uploads.get(handle)((totalWorked, total) =>
          onProgress({ status: "UPLOAD", total, totalWorked }),
        ),
    },
    download: {
      start: async (handle) => ({ pictureId: (await downloads.get(handle)(() => {})).id }),
    },
    text: {
      renderThumbnailImage: async (...text) => (await texts.render(...text)).url,
      // Gives a handle rather than the image's address; `upload` below takes it as its `id`.
      renderProductionImage: async (...text) =>
        printImages.add((await texts.renderForPrint(...text)).url),
      isOverflowing: async (...text) => (await texts.layOut(...text)).overflow,
      // The `id` may be a handle from `renderProductionImage` or the id of a gallery picture.
      // Handles are tried first.
      upload: async (id, url, _headers, _options, fields) =>
        uploads.add(
          transfers.upload(printImages.find(id) ?? gallery.getUploadUrl(id), url, fields),
        ),
      listFonts: async () => texts.listFonts(),
    },
    update: {
      UpdateStatus: names("OK", "PREPARING", "APPLYING", "PREPARED", "CRITICAL"),
      UpdateProgressStatus: names(
        "PREPARE",
        "REQUEST",
        "PROCESS",
        "COMPLETE",
        "CANCELLED",
        "ERROR_CONNECTION",
      ),
      // Stays "PREPARED" while an update runs and after it was broken off, since `updates` clears
      // the preparation only at the very end.
      status: async () => (updates.prepared ? "PREPARED" : "OK"),
      // A preparation with no piece yet isn't resumable. Broken off during the fifth piece, it has
      // 4 and is.
      isResumable: async () => ({
        resumable: Boolean(updates.prepared?.pieces),
        timestamp: updates.prepared?.timestamp ?? null,
      }),
      prepare: async (url) => {
        const { timestamp, size } = await updates.prepare(url);
        return { updateTs: timestamp, downloadSize: size, notEnoughStorageSpace: false };
      },
      perform,
      performInitialUpdate: perform,
      cancel: async () => updates.cancel(),
      rollback: discardUpdate,
      clean: discardUpdate,
    },
    browser: {
      // The size comes in device pixels: 800 at a ratio of 2 opens a popup 400 wide. One that ends
      // without an address gives an empty text.
      open: async (url, trigger, _x, _y, width, height) =>
        (await popup.open(url, trigger, width / devicePixelRatio, height / devicePixelRatio)) ?? "",
      close: async () => popup.close(),
      openInSystemBrowser: (url) => device.openInSystemBrowser(url),
    },
    files: device.files,
    reservations: device.reservations,
    offlineData: device.offlineData,
  };
}
