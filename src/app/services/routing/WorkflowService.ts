import type { Router } from "@angular/router";
import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { HistoryService } from "./HistoryService";

export const ScreenLockOrientation = {
  Portrait: "portrait",
  Landscape: "landscape",
  Unlocked: "unlocked",
} as const;

export type ScreenLockOrientation =
  (typeof ScreenLockOrientation)[keyof typeof ScreenLockOrientation];

/** The navigation bar of the current editor: a template and the values and actions it uses. */
export interface NaviData {
  readonly templateUrl: string;
  readonly scope: object;
}

interface OrientationLock {
  lock?(orientation: string): Promise<void> | undefined;
  unlock?(): void;
}

/** A container's own lock takes "unlocked"; the standard one refuses that text and stays locked. */
async function applyLock(
  screen: OrientationLock,
  orientation: ScreenLockOrientation,
): Promise<void> {
  if (orientation === ScreenLockOrientation.Unlocked && screen.unlock) screen.unlock();
  else await screen.lock?.(orientation);
}

type Step = string | { readonly name: string };

const nameOf = (step: Step) => (typeof step === "string" ? step : step.name);

/** Knows the order of the screens of one purchase, and leads to its start and to the cart. */
@service()
@inject("$window", "vrxApp", "Router", "HistoryService")
export class WorkflowService {
  readonly productWorkflow = [
    "initialUpdate",
    "startPage",
    "navPage",
    "productOverview.small",
    "productDetails",
    "themeWizard",
    "wizardWorkflowSelection",
    "photobookWizard",
    "zoduRazer",
    "composer",
    "printsClient",
    "cart",
    "checkout",
  ];

  /** Ordered steps inside a step. */
  readonly subWorkflows: Readonly<Record<string, readonly string[]>> = {
    checkout: ["shipping", "payment", "address", "summary", "upload", "finish"],
    user: ["login", "register"],
  };

  /** Told the wanted orientation where the platform can't lock it, to ask the user to turn the device. */
  readonly deviceRotationOverlayListeners = new nuvel.ListenerList<ScreenLockOrientation>();
  readonly naviDataListeners = new nuvel.ListenerList<NaviData>();

  /** The prints client serves the device's photo application: much else is left out then. */
  photosExtensionMode = false;

  /** Set when the cart or the start page lie outside the application. */
  externalCartUrl = "";
  startUri?: string;

  /** Adds to an address of the retailer's the handle by which they know the customer. Start-up hands it in. */
  addUserHandle = async (url: string): Promise<string> => url;

  private orientationLock: ScreenLockOrientation = ScreenLockOrientation.Unlocked;
  private lastNaviTemplateUrl = "";

  constructor(
    private readonly window: Window,
    private readonly vrxApp: Pick<VistrelXApp, "device" | "platform" | "OSVersion">,
    private readonly router: Pick<Router, "url" | "navigateByUrl">,
    private readonly history: Pick<HistoryService, "rename">,
  ) {}

  get currentOrientationLock(): ScreenLockOrientation {
    return this.orientationLock;
  }

  isInCart(): boolean {
    return this.router.url === "/checkout/cart";
  }

  lockScreen(orientation: ScreenLockOrientation): void {
    const screenOrientation = this.window.screen.orientation as OrientationLock | undefined;
    if (screenOrientation?.lock) {
      // Browsers refuse the lock outside full screen; the user may then turn the device freely.
      applyLock(screenOrientation, orientation).catch(() => undefined);
      if (this.vrxApp.platform === "ios" && this.vrxApp.OSVersion?.startsWith("8")) {
        this.refreshViewport();
      }
    } else {
      this.deviceRotationOverlayListeners.trigger(orientation);
    }
    this.orientationLock = orientation;
  }

  setupDefaultScreenLock(): void {
    const { device } = this.vrxApp;
    const { Portrait, Landscape, Unlocked } = ScreenLockOrientation;
    this.lockScreen(device === "phone" ? Portrait : device === "tablet" ? Landscape : Unlocked);
  }

  /** A step such as "checkout.payment" lies at the place of the last step that shares a segment with it. */
  getWorkflowPosition(step: string, exactMatch = false): number {
    const position = this.productWorkflow.indexOf(step);
    if (position >= 0 || exactMatch) return position;
    const segments = step.split(".");
    return this.productWorkflow.findLastIndex((entry) =>
      entry.split(".").some((segment, index) => segment === segments[index]),
    );
  }

  getSubWorkflowPosition(step: string): number {
    const dot = step.indexOf(".");
    if (dot < 1) return -1;
    return this.subWorkflows[step.slice(0, dot)]?.indexOf(step.slice(dot + 1)) ?? -1;
  }

  /** 1 is forward, -1 is back, 0 the same step. */
  getWorkflowDirection(currentStep: Step, nextStep: Step): -1 | 0 | 1 {
    const [current, next] = [nameOf(currentStep), nameOf(nextStep)];
    const difference = this.getWorkflowPosition(next) - this.getWorkflowPosition(current);
    if (difference !== 0) return difference > 0 ? 1 : -1;
    if (current === next) return 0;
    return this.getSubWorkflowPosition(next) < this.getSubWorkflowPosition(current) ? -1 : 1;
  }

  /** An editor names the item that it has added: from the cart, Back leads to that design and not to a new one. */
  async gotoCart(added?: qem.cart.CartItem): Promise<void> {
    if (added) this.nameDesign(added);
    if (this.externalCartUrl) await this.leaveFor(this.externalCartUrl);
    else await this.router.navigateByUrl("/checkout/cart");
  }

  /** Coming back to the open editor brings this design, and not another new one. */
  nameDesign(item: qem.cart.CartItem, parameters: Readonly<Record<string, string>> = {}): void {
    const more = Object.entries(parameters).map(([key, value]) => `;${key}=${value}`);
    this.history.rename(this.getDesignUrl(item) + more.join(""));
  }

  async goToStartPage(replaceUrl = false): Promise<void> {
    if (this.startUri) await this.leaveFor(this.startUri, replaceUrl);
    else await this.router.navigateByUrl("/", { replaceUrl });
  }

  setExternalCartUrl(url: string): void {
    this.externalCartUrl = url;
  }

  setNaviData(data: NaviData): void {
    if (data.templateUrl === this.lastNaviTemplateUrl) return;
    this.naviDataListeners.trigger(data);
    this.lastNaviTemplateUrl = data.templateUrl;
  }

  /** The wizards and the grid leave what they have made to an editor. */
  private getDesignUrl(item: qem.cart.CartItem): string {
    const cartItemId = `cartItemId=${item.getId()}`;
    return item instanceof qem.cart.CompositionCartItem
      ? `/composer;${cartItemId};denyApplyFirstLayout=true`
      : `${this.router.url.split(";")[0].replace("/wizard", "/editor")};${cartItemId}`;
  }

  private async leaveFor(url: string, replaceUrl = false): Promise<void> {
    // Back may bring the page as it was left, with a screen that has given its design away.
    this.window.addEventListener("pageshow", ({ persisted }) => {
      if (persisted) this.window.location.reload();
    });
    const address = await this.addUserHandle(url);
    if (replaceUrl) this.window.location.replace(address);
    else this.window.location.href = address;
  }

  /** iOS 8 keeps the old scale after a lock until the viewport changes. */
  private refreshViewport(): void {
    setTimeout(() => {
      const viewport = document.getElementsByName("viewport")[0] as HTMLMetaElement | undefined;
      if (!viewport) return;
      const { content } = viewport;
      viewport.content =
        "user-scalable=no, initial-scale=1.0001, maximum-scale=1.0001, minimum-scale=1.0001,width=device-width";
      setTimeout(() => {
        viewport.content = content;
      }, 500);
    }, 3000);
  }
}
