import type { ListenerList } from "@/nuvel/core/listener-list";
import type { Picture } from "@/nuvel/io/files";
import type { PictureFileSystem } from "../io/file-system";
import type { Toaster } from "../notification/toaster";
import type { PopupWindow } from "../popupwindow/popup-window";
import type { ProjectService } from "../project/project-service";
import type { PublicClientInfo } from "../runtime/client-info";
import type { LocalFont } from "../runtime/local-fonts";
import type { UpdateService } from "../update/update-service";

export const NetworkConnectionClass = {
  NONE: "NONE",
  ETHERNET: "ETHERNET",
  WIFI: "WIFI",
  CELL: "CELL",
  UNKNOWN: "UNKNOWN",
} as const;
export type NetworkConnectionClass =
  (typeof NetworkConnectionClass)[keyof typeof NetworkConnectionClass];

/** The image of a text element; the older design model gives the classes. */
export type TextImageClass = new (element: never, id?: string) => object;

/** Everything that differs between the browser and the containers on phones and desktops. */
export interface ContainerRuntime {
  getId(): string;
  /** Dispatches "qemRuntimeReady" on the document in the end. */
  initialize(): Promise<void>;

  getFileSystem(): PictureFileSystem;
  getUpdateService(): UpdateService;
  getToaster(): Toaster;
  getPopupWindow(): PopupWindow;
  getTextImageClass(): TextImageClass;
  getOnlineProjectService(): ProjectService;
  getOfflineProjectService(): ProjectService | null;
  hasOfflineProjectService(): boolean;

  isOnline(): boolean;
  onOnlineStateChange(): ListenerList<boolean>;
  /** "none", "ethernet", "wifi", "2g", "3g", "4g", "cellular" or another text. */
  getConnectionType(): string;
  getConnectionClass(): NetworkConnectionClass;
  onConnectionTypeChange(): ListenerList<Event>;
  onConnectionClassChange(): ListenerList<NetworkConnectionClass>;

  canQuitApp(): boolean;
  quitApp(restart?: boolean): void;
  onCloseRequest(): ListenerList<unknown>;
  updateApp(): void;
  isAppUpdateCheckSupported(): boolean;
  onPause(): ListenerList<unknown>;
  onResume(): ListenerList<unknown>;

  /** True: the server answers what the device would otherwise hold. */
  isOfflineDataDisabled(): Promise<boolean>;
  getQemLocalBaseUrl(): Promise<string>;

  /** Pictures with which another application opened this one. */
  getExternalPictures(): Promise<readonly Picture[] | null>;
  isFirebaseAvailable(): Promise<boolean>;
  setAnalyticsCollectionEnabled(enabled: boolean): void;

  hasLocalFonts(): boolean;
  getLocalFonts(): Promise<readonly LocalFont[]>;
  refreshLocalFonts(): Promise<void>;

  /** Resolves with the id of the picture on the device, which is kept under the context. */
  downloadImage(url: string, context: string): Promise<string>;
  downloadQemPicture(picture: Picture, context: string): Promise<Picture>;
  uploadLocalTextImage(id: string): Promise<unknown>;

  getPublicClientInfo(): Promise<PublicClientInfo>;
}
