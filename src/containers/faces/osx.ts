/*
 * Puts the callback style of the macOS bridge in front of the device's services, which work with
 * promises. Most calls pass through `operation` or `answering`, which split the callbacks from the
 * arguments, wait for the service and report back; the others have callbacks that don't fit this
 * pattern and are wired by hand. `bridged` is checked against the declared container type, and the
 * returned object adds the members outside it. Notifications and chosen files are kept separately
 * for each container.
 */
import type {
  Operation,
  OSXContainer,
  OSXFolderRecord,
  OSXItem,
  OSXPictureRecord,
} from "@/qem-native/osx/container";
import { toBase64 } from "../base64";
import { Cancelled } from "../Controls";
import type { Device } from "../Device";
import { chooseFiles } from "../fileDialogs";
import type { Folder } from "../Gallery";
import type { StoredPhoto } from "../records";
import { Handles } from "../Transfers";

const SLICE = 3;

/** The code with which the container says that the user has cancelled. */
const NO_ERROR = 0;

/** Gives the values of `work` to the success callback, its failure to the other. */
function answering<Args extends unknown[], Values extends unknown[]>(
  work: (...args: Args) => Promise<Values>,
): Operation<Args, Values> {
  // The last two arguments must be the callbacks, so a caller can't leave either out:
  // `loadImage("a", 200, done, fail)` hands "a" and 200 to `work`. Several values arrive as
  // several arguments of the success callback.
  return (...all) => {
    const [onSuccess, onError] = all.slice(-2) as [
      (...values: Values) => void,
      (error: unknown) => void,
    ];
    // Both handlers go into one `then`, so an exception from the success callback isn't reported
    // as a failure of the work. A cancellation arrives as the number 0, any other error as text.
    work(...(all.slice(0, -2) as Args)).then(
      (values) => onSuccess(...values),
      (error) => onError(error instanceof Cancelled ? NO_ERROR : String(error?.message ?? error)),
    );
  };
}

/**
 * For work with a single result. The tuple keeps a list together as one argument, and the async
 * wrapper turns an exception thrown at once, such as by a failed lookup, into a call of the error
 * callback.
 */
export function operation<Args extends unknown[], Value>(
  work: (...args: Args) => Value | Promise<Value>,
): Operation<Args, [Value]> {
  return answering(async (...args: Args): Promise<[Value]> => [await work(...args)]);
}

const toFolder = ({ id, name }: Folder): OSXFolderRecord => ({
  id,
  name,
  icon: null,
  removable: "false",
});

function toPicture({ size, width, height, date, ...photo }: StoredPhoto): OSXPictureRecord {
  return { ...photo, filesize: size, dimensionX: width, dimensionY: height, exifDate: date };
}

/** `_osx`: what the bridge declares, and what the application calls by itself. */
export function createOSXContainer(device: Device) {
  const { gallery, transfers, texts, updates, exports, files, reservations, offlineData } = device;
  const notifications = new EventTarget();
  const post = (name: string) => void notifications.dispatchEvent(new Event(name));
  // A change of the network reaches the application as a notification by name, on the same path as
  // those it posts itself.
  device.network.addEventListener("change", () => post("VRConnectionTypeDidChange"));

  const bridged: OSXContainer = {
    general: {
      addCloseRequestHandler: (handler, onSuccess) => {
        device.addEventListener("closeRequest", handler);
        onSuccess();
      },
      showNotification: (message, seconds) => device.toast(message, seconds),
      enforceOrientation: device.noted("enforceOrientation"),
      logError: device.noted("logError"),
      quit: (restart) => device.quit(restart),
      updateApplication: device.noted("updateApplication"),
    },
    notifications: {
      // The callback is wrapped so that it's called without the event object.
      registerCallback: (callback, name) => notifications.addEventListener(name, () => callback()),
      postNotification: post,
    },
    picture: {
      getRootFolders: operation(async () => (await gallery.getChildren("")).folders.map(toFolder)),
      getPictureCount: operation(
        async (id: string) => (await gallery.getChildren(id)).photos.length,
      ),
      // Folders come before pictures, in slices of 3 that may hold both. Seven items give slices
      // of 3, 3 and 1.
      getItems: (id, onSlice, onError) => {
        gallery.getChildren(id).then(({ folders, photos }) => {
          const items: OSXItem[] = [
            ...folders.map((folder) => ({ type: "folder" as const, ...toFolder(folder) })),
            ...photos.map((photo) => ({ type: "picture" as const, ...toPicture(photo) })),
          ];
          let sliceCount = 0;
          // Runs at least once, so that an empty folder still gets a slice that says it's the
          // last. `splice` has shortened the list by the time `isLast` is worked out, and that
          // flag is a text, "true" or "false".
          do {
            onSlice(items.splice(0, SLICE), {
              sliceCount: ++sliceCount,
              isLast: `${items.length === 0}`,
            });
          } while (items.length > 0);
        }, onError);
      },
      loadImage: operation((id: string, size: number) => gallery.getImageUrl(id, size)),
      loadUnscaledImage: operation((id: string, _asFile: boolean) => gallery.getUploadUrl(id)),
      prepareUpload: operation((id: string, size: number) => gallery.getUploadUrl(id, size)),
      importPicture: operation(async (url: string, _options: object, context: string) =>
        toPicture(await transfers.download(url, context)(() => {})),
      ),
      retainPicture: operation((id: string, context: string) => gallery.reserve(context, [id])),
      releasePicture: operation((id: string, context: string) => gallery.release(context, [id])),
    },
    file: {
      // `upload` gives a function that starts the transfer when it gets the progress callback. A
      // failure is passed on as its message, a cancellation included.
      uploadFile: (fileUrl, url, fields, onProgress, onSuccess, onError) => {
        transfers
          .upload(
            fileUrl,
            url,
            fields,
          )(onProgress)
          .then(onSuccess, (error) => onError(error.message));
      },
    },
    text: {
      // The service's `overflow` is called `isClipped` on this side.
      renderPreviewHTML: (html, width, height, size, _isSpine, onSuccess, onError) => {
        texts
          .render(html, width, height, size)
          .then(({ url, overflow }) => onSuccess({ url, isClipped: overflow }), onError);
      },
      renderHTML: (html, width, height, dpi, _isSpine, onSuccess, onError) => {
        texts.renderForPrint(html, width, height, dpi).then(onSuccess, onError);
      },
      listFonts: operation(() => texts.listFonts()),
    },
    webview: {
      // A popup that ends without an address counts as cancelled, which is why this isn't an
      // `operation`: that would report the missing address as a success.
      open: (url, pattern, width, height, onSuccess, onError) => {
        void device.popup
          .open(url, pattern, width, height)
          .then((end) => (end ? onSuccess(end) : onError(NO_ERROR)));
      },
    },
    update: {
      updateFileList: answering(async (url: string): Promise<[number, number]> => {
        // The callback takes the size first and the time second.
        const { size, timestamp } = await updates.prepare(url);
        return [size, timestamp];
      }),
      updateMissingFiles: operation(
        (url: string, onProgress: (fraction: number, step: number) => void) =>
          updates.perform(url, ({ isInstalling, done, total }) =>
            onProgress(done / total, Number(isInstalling)),
          ),
      ),
      cancelCurrentRequest: () => updates.cancel(),
    },
    project: {
      readProjectExport: answering(async (ownerId: string) => {
        // The five parts become five arguments of the success callback, with the photos turned
        // into picture records on the way.
        const { title, projectJson, metaJson, photos, pictureIdMap } = await exports.read(ownerId);
        return [title, projectJson, metaJson, photos.map(toPicture), pictureIdMap] as const;
      }),
      writeProjectExport: operation(exports.write.bind(exports)),
    },
    files: {
      write: operation(files.write),
      read: operation(files.read),
      exists: operation(files.exists),
      remove: operation(files.remove),
    },
    reservations: {
      getInfos: operation(reservations.getInfos),
      reserve: operation(reservations.reserve),
      release: operation(reservations.release),
    },
    offlineData: {
      getBaseUrl: operation(offlineData.getBaseUrl),
      getLastApplied: operation(offlineData.getLastApplied),
      setLastChecked: operation(offlineData.setLastChecked),
    },
  };

  // Keeps the chosen files under handles. The application gets a handle as the file's `path` and
  // has to give it back to `readBinary`.
  const chosenFiles = new Handles<File>();
  return {
    ...bridged,
    general: {
      ...bridged.general,
      log: device.noted("log"),
      webViewDidInit: device.noted("webViewDidInit"),
      // Answers directly, without callbacks. No slash is put in between, so the device's URL has
      // to end with one.
      getProxyURL: () => `${device.url}proxy/`,
      openInSystemBrowser: (url: string) => device.openInSystemBrowser(url),
    },
    file: {
      ...bridged.file,
      openFileSelection: operation(async (extensions: readonly string[], multiple: boolean) =>
        (await chooseFiles(extensions, multiple)).map((file) => {
          // Picked one by one because these are getters on the prototype of `File`, which
          // spreading the file wouldn't copy.
          const { name, size, type, lastModified } = file;
          return { name, size, type, lastModified, path: chosenFiles.add(file) };
        }),
      ),
      readBinary: operation((path: string) => toBase64(chosenFiles.get(path))),
    },
  };
}
