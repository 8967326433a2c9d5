/*
 * Supplies the default behaviour of a container runtime, which subclasses complete by filling the
 * service fields in `createServices`. The constructor starts listening for network events, and
 * `initialize` then runs the start: services first, local fonts next, and the ready event on the
 * document last. Getters for the file system, update service, toaster and popup window throw while
 * their field is null, whereas the text image class and the online project service are looked up
 * on first demand. Network events are turned into listener lists that belong to the runtime, and
 * operations that need device storage reject.
 */
import { FatalError, IllegalStateError, UnsupportedOperationError } from "@/nuvel/core/errors";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import {
  type ContainerRuntime,
  NetworkConnectionClass,
  type TextImageClass,
} from "../core/container-runtime";
import { findClass } from "../core/find-class";
import { Runtime } from "../core/runtime";
import type { PictureFileSystem } from "../io/file-system";
import type { Toaster } from "../notification/toaster";
import type { PopupWindow } from "../popupwindow/popup-window";
import type { ProjectService } from "../project/project-service";
import type { UpdateService } from "../update/update-service";
import { type PublicClientInfo, readClientInfo } from "./client-info";
import { type LocalFont, registerLocalFonts } from "./local-fonts";

export interface RuntimeOptions {
  /**
   * Left out, it counts as false.
   */
  readonly appUpdateCheckSupported?: boolean;
}

/**
 * Types missing here, such as "wimax" or "unknown", yield undefined and are turned into UNKNOWN by
 * `getConnectionClass`.
 */
const classesByType: Readonly<Record<string, NetworkConnectionClass>> = {
  none: NetworkConnectionClass.NONE,
  ethernet: NetworkConnectionClass.ETHERNET,
  wifi: NetworkConnectionClass.WIFI,
  "2g": NetworkConnectionClass.CELL,
  "3g": NetworkConnectionClass.CELL,
  "4g": NetworkConnectionClass.CELL,
  cellular: NetworkConnectionClass.CELL,
};

/**
 * What all runtimes have in common. Where a container has nothing of its own to offer, it answers as a plain
 * web view does.
 */
export abstract class AbstractRuntime extends NuvelObject implements ContainerRuntime {
  static {
    register(this, "qem.runtime.AbstractRuntime");
  }

  protected appUpdateCheckSupported: boolean;
  /** While true, nobody hears of the web view's own online and offline events. */
  protected offlineModeForced = false;

  /**
   * Null means not created yet, except for the offline project service, where null is a regular
   * answer.
   */
  protected fileSystem: PictureFileSystem | null = null;
  protected updateService: UpdateService | null = null;
  protected toaster: Toaster | null = null;
  protected popupWindow: PopupWindow | null = null;
  protected textImageClass: TextImageClass | null = null;
  protected onlineProjectService: ProjectService | null = null;
  protected offlineProjectService: ProjectService | null = null;

  /**
   * The running or completed start; null before the first call and again after a failure.
   */
  private initialization: Promise<void> | null = null;
  /**
   * Kept to recognise an event object that arrives a second time by bubbling.
   */
  private lastConnectivityEvent: Event | null = null;

  constructor(
    private readonly id: string,
    { appUpdateCheckSupported = false }: RuntimeOptions = {},
  ) {
    super();
    this.appUpdateCheckSupported = appUpdateCheckSupported;

    // Some containers dispatch these on the document, where they may or may not bubble to the window.
    for (const target of [document, window]) {
      // A bubbling event on the document reaches both targets, and `handleConnectivity` drops the
      // repetition.
      target.addEventListener("online", (event) => this.handleConnectivity(event, true));
      target.addEventListener("offline", (event) => this.handleConnectivity(event, false));
    }
    // The raw event goes out first, then the class as it is read at that moment, even if it is the
    // same as before.
    window.addEventListener("networkconnection", (event) => {
      this.onConnectionTypeChange().trigger(event);
      this.onConnectionClassChange().trigger(this.getConnectionClass());
    });
  }

  getId(): string {
    return this.id;
  }

  /** Later calls share the first one; after a failure the next call tries again. */
  initialize(): Promise<void> {
    // The promise is stored before anything is awaited, so overlapping calls get the same one. The
    // field is cleared before the error is passed on, so a caller that sees the rejection can call
    // again at once.
    this.initialization ??= this.start().catch((error) => {
      this.initialization = null;
      throw error;
    });
    return this.initialization;
  }

  /** Creates the services of this runtime. */
  protected abstract createServices(): Promise<void>;

  private async start(): Promise<void> {
    // A rejection here ends the start with neither event dispatched.
    await this.createServices();
    if (this.hasLocalFonts()) {
      // Fonts are optional: a failure is logged and the start goes on.
      await this.refreshLocalFonts().catch((error) => {
        console.warn(
          "Unable to update list of available fonts during Runtime initialization:",
          error,
        );
      });
    }
    try {
      // Exceptions in DOM listeners are not thrown back to the dispatcher, so the catch sees
      // failures of the dispatch itself.
      this.announce("qemRuntimeReady");
    } catch (cause) {
      this.announce("qemRuntimeInitializationFailed");
      // The cause is appended without a space, as in "failed.Error: frozen".
      throw new FatalError(`Initialization of QEM runtime '${this.id}' failed.${cause}`, cause);
    }
  }

  private announce(type: string): void {
    // Listeners run synchronously, hence before `initialize` resolves. Bubbling lets the window
    // hear the event too, and the detail tells which runtime it concerns.
    document.dispatchEvent(new CustomEvent(type, { bubbles: true, detail: { runtime: this } }));
  }

  getFileSystem(): PictureFileSystem {
    return this.require(this.fileSystem, "file system");
  }

  getUpdateService(): UpdateService {
    return this.require(this.updateService, "update service");
  }

  getToaster(): Toaster {
    return this.require(this.toaster, "toaster");
  }

  getPopupWindow(): PopupWindow {
    return this.require(this.popupWindow, "popup window");
  }

  getTextImageClass(): TextImageClass {
    // Looked up by name at the first call and then kept; if the lookup throws, the field stays
    // null and the next call tries again.
    this.textImageClass ??= findClass<TextImageClass>("qem.composition.ServerRenderedTextImage");
    return this.textImageClass;
  }

  getOnlineProjectService(): ProjectService {
    if (!this.onlineProjectService) {
      type ServiceClass = new (runtime: ContainerRuntime) => ProjectService;
      const OnlineProjectService = findClass<ServiceClass>("qem.project.OnlineProjectService");
      // The service receives this runtime, and later calls get the same instance.
      this.onlineProjectService = new OnlineProjectService(this);
    }
    return this.onlineProjectService;
  }

  getOfflineProjectService(): ProjectService | null {
    return this.offlineProjectService;
  }

  hasOfflineProjectService(): boolean {
    return this.offlineProjectService !== null;
  }

  /**
   * Narrows a nullable field for the getters and names the missing service in the error, so that a
   * call made too early is easy to trace.
   */
  private require<Service>(service: Service | null, name: string): Service {
    if (!service) {
      throw new IllegalStateError(`The runtime ${this.id} has no ${name} before it is initialized`);
    }
    return service;
  }

  isOnline(): boolean {
    return navigator.onLine;
  }

  onOnlineStateChange(): ListenerList<boolean> {
    return listOf(this, "onOnlineStateChange");
  }

  private handleConnectivity(event: Event, online: boolean): void {
    // Compares identity, not type: two separate offline events both go through, while one event
    // seen on document and window goes through once. Events ignored in forced offline mode are not
    // remembered.
    if (event === this.lastConnectivityEvent || this.offlineModeForced) return;
    this.lastConnectivityEvent = event;
    this.onOnlineStateChange().trigger(online);
  }

  getConnectionType(): string {
    // Being offline takes precedence over whatever type the browser still reports.
    if (!this.isOnline()) return "none";
    // Not all browsers have `navigator.connection`, or a type in it; the answer is then "unknown".
    const { connection } = navigator as { readonly connection?: { readonly type?: string } };
    return connection?.type ?? "unknown";
  }

  getConnectionClass(): NetworkConnectionClass {
    // Goes through the overridable `getConnectionType`, so a container that reports its own type
    // gets the matching class: "4g" becomes CELL.
    return classesByType[this.getConnectionType()] ?? NetworkConnectionClass.UNKNOWN;
  }

  onConnectionTypeChange(): ListenerList<Event> {
    return listOf(this, "onConnectionTypeChange");
  }

  onConnectionClassChange(): ListenerList<NetworkConnectionClass> {
    return listOf(this, "onConnectionClassChange");
  }

  canQuitApp(): boolean {
    return false;
  }

  /**
   * Does nothing, in line with `canQuitApp` answering false.
   */
  quitApp(_restart?: boolean): void {}

  onCloseRequest(): ListenerList<unknown> {
    return listOf(this, "onCloseRequest");
  }

  /** The newest application is the one that the server delivers now. */
  updateApp(): void {
    location.reload();
  }

  isAppUpdateCheckSupported(): boolean {
    return this.appUpdateCheckSupported;
  }

  onPause(): ListenerList<unknown> {
    return listOf(this, "onPause");
  }

  onResume(): ListenerList<unknown> {
    return listOf(this, "onResume");
  }

  isOfflineDataDisabled(): Promise<boolean> {
    return Promise.resolve(false);
  }

  getQemLocalBaseUrl(): Promise<string> {
    return Promise.resolve("");
  }

  getExternalPictures(): Promise<readonly Picture[] | null> {
    return Promise.resolve([]);
  }

  isFirebaseAvailable(): Promise<boolean> {
    return Promise.resolve(false);
  }

  setAnalyticsCollectionEnabled(_enabled: boolean): void {}

  /**
   * Decides whether `getLocalFonts` is asked at all, so a subclass with fonts must override both.
   */
  hasLocalFonts(): boolean {
    return false;
  }

  getLocalFonts(): Promise<readonly LocalFont[]> {
    return Promise.resolve([]);
  }

  async refreshLocalFonts(): Promise<void> {
    // Checked here as well as in `start`, since this method can also be called from outside.
    if (!this.hasLocalFonts()) {
      console.log(
        "Local fonts are not supported by the current runtime. Skipping refreshing of fonts.",
      );
      return;
    }
    // The list is awaited before anything is registered, so a failed read leaves the present fonts
    // in place.
    registerLocalFonts(await this.getLocalFonts(), Runtime.LOCAL_FONTS_STYLE_ELEMENT_ID);
  }

  downloadImage(url: string, _context: string): Promise<string> {
    return this.refuse(`keep ${url} on the device`);
  }

  downloadQemPicture(picture: Picture, _context: string): Promise<Picture> {
    return this.refuse(`keep the picture ${picture.getId()} on the device`);
  }

  uploadLocalTextImage(id: string): Promise<unknown> {
    return this.refuse(`upload the text image ${id} from the device`);
  }

  /**
   * Rejects instead of throwing, so callers handle it like any other failed promise; `never` fits
   * the result type of all three operations.
   */
  private refuse(operation: string): Promise<never> {
    return Promise.reject(
      new UnsupportedOperationError(`The runtime ${this.id} cannot ${operation}`),
    );
  }

  async getPublicClientInfo(): Promise<PublicClientInfo> {
    return readClientInfo(this.id);
  }
}
