import { Injectable, inject } from "@angular/core";
import { NavigationEnd, Router } from "@angular/router";
import { DialogService } from "../../services/dialog/DialogService";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { ScopedListenerList } from "../../utils/bridge/ScopedListenerList";
import { StorageListenerList } from "../../utils/StorageListenerList";
import { ImageSelectionDialogController } from "./dialog/ImageSelectionDialogController";
import { ToggleSignals } from "./ToggleSignals";

export { ToggleSignals };

export interface ImageSelectionOptions {
  /** Takes the chosen pictures in place of the current consumer. */
  readonly consumer?: qem.media.PictureConsumer | null;
  readonly singleSelectionMode?: boolean;
  /** "local" leaves out albums, which bring all that they hold. */
  readonly autoSelectAll?: boolean | "local";
  /** Offers the cloud albums only. */
  readonly hideLocalImageSelection?: boolean;
  /** The consumer closes the dialog once it has the pictures, as it may have to ask something first. */
  readonly staysOpen?: boolean;
}

export interface FolderState {
  /** It counts its own pictures, as far as they are known before it is opened. */
  readonly folder: { getPictureCount(): number } | null;
  readonly files: readonly nuvel.io.Picture[] | null;
}

/** The level of the cloud albums that is shown. */
export interface SnsState {
  readonly type: string | null;
  readonly childCount: number;
  readonly pictureCount: number;
}

export type LocalSourceState = "prepare" | "ready";

/** Where the picture sources, the lists that show their pictures and the design that takes them meet. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class ImageSelectionService {
  readonly currentFolderListeners = new ScopedListenerList<FolderState>();
  readonly currentPictureConsumerListeners =
    new ScopedListenerList<qem.media.PictureConsumer | null>();
  readonly currentSourceListeners = new ScopedListenerList<qem.io.FileSelector>();
  readonly localSourceStateListeners = new ScopedListenerList<LocalSourceState>();
  readonly snsStateListeners = new ScopedListenerList<SnsState>();
  readonly pictureSourceToggleListeners = new StorageListenerList<ToggleSignals>(
    ToggleSignals.Close,
  );
  readonly pictureListEntriesChanged = new StorageListenerList<number>(0);

  private currentPictureConsumer: qem.media.PictureConsumer | null = null;
  private readonly dialogs = inject(DialogService);
  private readonly externalPictures = qem.runtime.Runtime.get()
    .getExternalPictures()
    .then((pictures) => pictures ?? []);

  constructor() {
    inject(Router).events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.closePictureSource(true);
    });
    // A failure is for those who ask, and they may come later.
    this.externalPictures.catch(() => undefined);
  }

  openImageSelectionDialog(scope: ImageSelectionOptions = {}): void {
    // First, since a dialog that finds another signal closes at once.
    this.openPictureSource();
    this.dialogs.open({
      name: "ImageSelectionDialogController",
      template: "ImageSelectionDialog.ng.html",
      controller: ImageSelectionDialogController,
      controllerAs: "imageSelection",
      className: "image-selection-dialog",
      fullsize: true,
      scope,
    });
  }

  openPictureSource(): void {
    this.pictureSourceToggleListeners.trigger(ToggleSignals.Open);
  }

  closePictureSource(all = false): void {
    this.pictureSourceToggleListeners.trigger(all ? ToggleSignals.CloseAll : ToggleSignals.Close);
  }

  setCurrentFolder(folder: FolderState["folder"], files: FolderState["files"]): void {
    this.currentFolderListeners.trigger({ folder, files });
  }

  setCurrentPictureConsumer(consumer: qem.media.PictureConsumer | null): void {
    this.currentPictureConsumer = consumer;
    this.currentPictureConsumerListeners.trigger(consumer);
  }

  getCurrentPictureConsumer(): qem.media.PictureConsumer | null {
    if (this.currentPictureConsumer?.isDestroyed()) this.currentPictureConsumer = null;
    return this.currentPictureConsumer;
  }

  setCurrentSource(source: qem.io.FileSelector): void {
    this.currentSourceListeners.trigger(source);
  }

  setLocalSourceState(state: LocalSourceState): void {
    this.localSourceStateListeners.trigger(state);
  }

  setSnsState(type: string | null, childCount: number, pictureCount: number): void {
    this.snsStateListeners.trigger({ type, childCount, pictureCount });
  }

  /** The pictures that the container has handed to the application from outside. */
  getExternalPictures(): Promise<readonly nuvel.io.Picture[]> {
    return this.externalPictures;
  }
}
