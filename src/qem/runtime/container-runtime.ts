import type { ListenerList } from "@/nuvel/core/listener-list";
import type { LocalizedTexts } from "@/nuvel/core/localized-string";
import type { Picture } from "@/nuvel/io/files";
import type { PictureFileSystem } from "../io/file-system";
import type { Toaster } from "../notification/toaster";
import type { PopupWindow } from "../popupwindow/popup-window";
import type { ProjectService } from "../project/project-service";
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

/** A font file that came with the container. Several entries of one name are its styles. */
export interface LocalFont {
  readonly name: string;
  readonly displayName?: LocalizedTexts | null;
  readonly bold: boolean;
  readonly italic: boolean;
  readonly url?: string;
}

/** Who this client is, for error reports and project exports. Unknown fields are empty or absent. */
export interface ClientInfoRecord {
  readonly userAgent?: string;
  readonly browserName?: string;
  readonly browserVersion?: string;
  readonly browserEngineName?: string;
  readonly browserEngineVersion?: string;
  readonly osArchitecture?: string;
  readonly osName?: string;
  readonly osVersion?: string;
  readonly deviceType?: string;
  readonly deviceModel?: string;
  readonly deviceVendor?: string;
  readonly runtime?: string;
  readonly version?: string;
  readonly operatorId?: string;
  readonly platform?: string;
  readonly locale?: string;
  readonly country?: string;
  readonly buildType?: string;
  readonly installDate?: string;
  readonly lastUpdateDate?: string;
  readonly clientVersion?: string;
}

export interface ClientInfo extends ClientInfoRecord {
  toObject(): ClientInfoRecord;
}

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

  getPublicClientInfo(): Promise<ClientInfo>;
}
