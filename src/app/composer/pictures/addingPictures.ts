// The ways by which the older screens get pictures on each kind of device.

import type { VistrelXApp } from "../../vrx/VistrelXApp";

type App = Pick<VistrelXApp, "runtime" | "device" | "getBrandingValue">;

/** Browsers have a file chooser in place of the device's folders. */
export const usesPopOver = ({ runtime }: Pick<App, "runtime">): boolean =>
  runtime === "browser" || runtime === "lumora";

export const offersCloudPhotos = (app: App): boolean =>
  app.getBrandingValue(["isAvailable", "socialNetworks"], usesPopOver(app));

export const invitesFileDrop = ({ runtime, device }: App): boolean =>
  runtime === "browser" && device === "desktop";

export const getSelectionDialogOptions = (app: App) => ({
  autoSelectAll: app.runtime === "browser" && app.device === "phone",
  hideLocalImageSelection: usesPopOver(app),
});

/** The consumer is asked for when the files have been read: it may have come or gone by then. */
export function acceptDroppedFiles(
  area: nuvel.ui.Component,
  getConsumer: () => qem.composer.Editor | qem.media.PictureList | null,
): void {
  area.onDragOver().add((event) => {
    const drag = event.getDragContext();
    if (drag instanceof nuvel.ui.FileDragContext) drag.accept();
  });
  area.onDragDrop().add((event) => {
    const drag = event.getDragContext() as nuvel.ui.FileDragContext;
    qem.io.fileSystem
      .createPictures(drag.getFiles())
      .then((pictures) => {
        const consumer = getConsumer();
        if (consumer && !consumer.isDestroyed()) consumer.applyPictures(pictures);
      })
      .catch((error) => console.warn("The dropped files are not pictures:", error));
    drag.complete();
  });
}
