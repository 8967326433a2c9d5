import { LocationStrategy, PlatformLocation } from "@angular/common";
import { type ProviderToken, type Type } from "@angular/core";
import { type ComponentFixture, TestBed } from "@angular/core/testing";
import {
  provideRouter,
  RouteReuseStrategy,
  Router,
  type Routes,
  withDisabledInitialNavigation,
  withRouterConfig,
} from "@angular/router";
import { Subject } from "rxjs";
import { vi } from "vitest";
import { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ToasterService as NewerToasterService } from "@/vrx-ui/toast/ToasterService";
import { CartItemIdValidationGuard } from "../../cart/CartItemIdValidationGuard";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { continueIds } from "../../cart/continueIds";
import { UploadService } from "../../cart/upload/UploadService";
import { ProductService } from "../../catalogue/ProductService";
import { ComposerService } from "../../composer/ComposerService";
import { ConfirmQuitDecision } from "../../composer/confirm/ConfirmQuitDecision";
import { openInEditor } from "../../composer/openInEditor";
import { Composer3Service } from "../../composer3/core/Composer3Service";
import { BaseServices } from "../../composer3/services/BaseServices";
import { designRoute } from "../../project/designRoute";
import { ProjectService } from "../../project/ProjectService";
import { BrandingService } from "../../services/branding/BrandingService";
import { ClosablePanelService } from "../../services/ClosablePanelService";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { QuitAppService } from "../../services/device/QuitAppService";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { ShortcutService } from "../../services/keyboard/ShortcutService";
import { LoaderService } from "../../services/LoaderService";
import { CanDeactivateGuard } from "../../services/routing/CanDeactivateGuard";
import { HistoryService } from "../../services/routing/HistoryService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { ToasterService } from "../../services/ToasterService";
import { unsavedWork } from "../../services/unsavedWork";
import { createApp } from "../../testing/application";
import { PlayedHistory, PlayedLocation } from "../../testing/PlayedHistory";
import { PlayedNetwork, type Reply } from "../../testing/PlayedNetwork";
import { PlayedShop } from "../../testing/PlayedShop";
import { stub } from "../../testing/stub";
import { UpdateService } from "../../update/UpdateService";
import { UserService } from "../../user/UserService";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { AddressStrategy } from "../routing/AddressStrategy";
import { CustomRouteReuseStrategy } from "../routing/CustomRouteReuseStrategy";
import { EditorSelectorGuard } from "../routing/EditorSelectorGuard";
import { type DesignRecord, PlayedProjects } from "./PlayedProjects";
import {
  PlayedCart,
  type PlayedEditor,
  PlayedFrame,
  PlayedNewerEditor,
  PlayedOlderEditor,
  PlayedPage,
  PlayedPrints,
  PlayedProduct,
} from "./screens";

const { XMLHttpRequest, setTimeout: realTimeout } = window;
const catalogue = new Map<string, Reply>();

/** Products and their designs are those of the sample shop, and are asked for once. */
function readCatalogue(path: string): Reply {
  let reply = catalogue.get(path);
  if (!reply) {
    const request = new XMLHttpRequest();
    request.open("GET", `${location.origin}/${path}`, false);
    request.send();
    reply = { status: request.status, body: request.responseText };
    catalogue.set(path, reply);
  }
  return reply;
}

const editor = (path: string, component: Type<unknown>) => ({
  path,
  component,
  canActivate: [CartItemIdValidationGuard],
  canDeactivate: [CanDeactivateGuard],
  runGuardsAndResolvers: designRoute.runGuardsAndResolvers,
  resolve: designRoute.resolve,
});

const routes: Routes = [
  { path: "", pathMatch: "full", redirectTo: "shop" },
  { path: "shop", component: PlayedPage },
  { path: "help", component: PlayedPage },
  { path: "project/list", component: PlayedPage },
  { path: "product/:productId", component: PlayedProduct },
  { path: "checkout/cart", component: PlayedCart },
  { path: "prints", component: PlayedPrints },
  { path: "editorSelector", component: PlayedPage, canActivate: [EditorSelectorGuard] },
  editor("composer", PlayedOlderEditor),
  editor("simpleProducts", PlayedNewerEditor),
];

/** A design's first photo tells the last change: each gives it another place or turn. */
const FIRST_PLACE = 10_000;

export function markOf(item: qem.cart.CartItem | DesignRecord): number {
  const record = item instanceof qem.cart.CartItem ? item.toObject() : item;
  const text = JSON.stringify(record);
  if (!record["project"]) return Number(/"rotation":(\d+)/.exec(text)?.[1] ?? 0);
  return Math.max(0, Number(/"elements":\[\{[^{}]*?"x":(\d+)/.exec(text)?.[1] ?? 0) - FIRST_PLACE);
}

function setMark(item: qem.cart.CartItem, mark: number): void {
  if (item instanceof CompositionCartItem) {
    item.getPictureElements()[0]!.setX(FIRST_PLACE + mark);
  } else if (item instanceof qem.cart.CompositionCartItem) {
    const [page] = (item.getComposition() as qem.composition.Composition).getPages();
    page!.getPictureElements()[0]!.setRotation(mark);
  }
}

/** Designs, saves and orders in one tab of a browser, through the router, the services and the screens' own classes. */
export class PlayedDesigner {
  readonly shop = new PlayedShop();
  readonly projects = new PlayedProjects(this.shop);
  readonly network = new PlayedNetwork((call) =>
    call.method === "GET" && /^qem\/(products|vrx|portfolio)/.test(call.path)
      ? readCatalogue(`${call.path}?${call.query}`)
      : this.shop.answer(call),
  );
  readonly history = new PlayedHistory();
  /** What the customer answers when an editor is left, and to plain questions. */
  leaving: ConfirmQuitDecision = ConfirmQuitDecision.DiscardChanges;
  agrees = true;
  /** Since the last step, "leave" and "name" among them. */
  readonly questions: string[] = [];
  readonly notices: string[] = [];
  private frame?: ComponentFixture<PlayedFrame>;
  private time = 1_800_000_000_000;
  private readonly realNow = Date.now;
  private readonly realFrame = window.requestAnimationFrame;

  constructor(private readonly person: () => string) {
    // Nothing happens twice at a time.
    Date.now = () => ++this.time;
    window.requestAnimationFrame = (draw) => window.setTimeout(draw);
    sessionStorage.clear();
    for (const kind of [CompositionCartItem, qem.cart.CompositionCartItem]) {
      vi.spyOn(kind.prototype, "updateThumbnail").mockResolvedValue();
    }
  }

  end(): void {
    this.unload();
    TestBed.resetTestingModule();
    this.history.end();
    this.network.end();
    Date.now = this.realNow;
    window.requestAnimationFrame = this.realFrame;
  }

  get<T>(token: ProviderToken<T>): T {
    return TestBed.inject(token);
  }

  get url(): string {
    return this.get(Router).url;
  }

  get cart(): qem.cart.Cart {
    return this.get(CartService).getCart();
  }

  private get screen(): unknown {
    return this.frame?.componentInstance.screen;
  }

  get editor(): PlayedEditor | undefined {
    const { screen } = this;
    const isEditor = screen instanceof PlayedOlderEditor || screen instanceof PlayedNewerEditor;
    return isEditor && screen.design ? screen : undefined;
  }

  /** An editor without a design is about to open, or to lead elsewhere. */
  private get isOpening(): boolean {
    const { screen } = this;
    const isEditor = screen instanceof PlayedOlderEditor || screen instanceof PlayedNewerEditor;
    return (isEditor && !screen.design) || this.get(Router).currentNavigation() !== null;
  }

  /** Modules and fonts come by ways of the browser's own, on a busy machine after seconds. */
  async settled(): Promise<void> {
    for (let round = 0, quiet = 0; quiet < 3 && round < 5000; round++) {
      await this.network.settled();
      this.frame?.detectChanges();
      await new Promise((resolve) => realTimeout(resolve));
      quiet = this.isOpening ? 0 : quiet + 1;
    }
  }

  private unload(): void {
    this.frame?.destroy();
    this.frame = undefined;
    this.history.unload();
  }

  /** The application starts in this tab, or starts again at the address that it shows. */
  async load(): Promise<void> {
    this.unload();
    const { session } = qem.core;
    Object.assign(session, { state: null, opened: false, renewPrices: async () => undefined });
    Object.assign(qem.cart.cartService, new qem.cart.CartService(), {
      reservePictures: async () => undefined,
    });
    qem.prints.prints.reset();
    (unsavedWork as unknown as { works: unknown[] }).works.length = 0;
    TestBed.resetTestingModule().configureTestingModule({ providers: this.provide() });
    await this.get(UserService).openSession();
    await this.get(UserService)
      .getUser()
      .catch(() => undefined);
    this.get(HistoryService);
    continueIds(this.cart);
    const composer = this.get(ComposerService);
    // Nothing else is offered.
    composer.upsellingListeners.add((item) => composer.upsellingDialogClosed(item));
    this.frame = TestBed.createComponent(PlayedFrame);
    this.frame.detectChanges();
    this.get(Router).initialNavigation();
    await this.settled();
  }

  private provide() {
    const app = createApp({ branding: {} });
    const played = (members: object) => ({ useValue: members });
    const browser = {
      history: this.history,
      location: new PlayedLocation(this.history),
      screen: {},
      addEventListener() {},
    } as unknown as Window;
    const confirms = {
      confirm: async (question: string) => {
        this.questions.push(question);
        if (!this.agrees) throw { value: false };
        return true as const;
      },
      alert: async (text: string) => void this.notices.push(text),
      warnOfUnsavedWork() {},
      addBeforeUnloadHandler() {},
      removeBeforeUnloadHandler() {},
    };
    const dialogs = {
      openWithPromise: async ({ data }: { data?: { progress?: PromiseLike<unknown> } }) => {
        await data?.progress;
        return true;
      },
      openWithPromiseEx: async ({ template = "" }: { template?: string }) => {
        if (template.includes("ComposerConfirmDialog")) {
          this.questions.push("leave");
          return this.leaving;
        }
        if (template.includes("save-tenzo")) {
          this.questions.push("name");
          return { result: true, saveOnline: true, projectTitle: this.title };
        }
        await this.get(UserService).login(this.person(), "");
        return { result: true, nextAction: "none" };
      },
      hasOpenDialogs: () => false,
      open() {},
    };
    const toaster = {
      notificationLong: 1,
      showSimpleToast: (text: string) => void this.notices.push(text),
      addToToast: (text: string) => void this.notices.push(text),
      showFailureToast: (text: string) => void this.notices.push(text),
    };
    const loader = {
      showLoader() {},
      hideLoader() {},
      showC3Loader() {},
      isVisible: () => false,
    };
    const deviceStatus = {
      getDeviceOnline: () => true,
      addOnlineListener() {},
      waitDeviceOnline: () => new Promise<true>(() => {}),
    };
    const uploads = {
      showUploadDialog: async (progress: PromiseLike<unknown>) => void (await progress),
      startUploadWithInfo: async () => true as const,
    };
    const idle = new Proxy(
      {},
      { get: (_, name) => (name === "then" ? undefined : () => undefined) },
    );
    const byName: Record<string, ProviderToken<unknown>> = { ComposerService, ProjectService };
    return [
      provideRouter(
        routes,
        withRouterConfig({ canceledNavigationResolution: "computed" }),
        withDisabledInitialNavigation(),
      ),
      { provide: PlatformLocation, useValue: new PlayedLocation(this.history) },
      { provide: LocationStrategy, useClass: AddressStrategy },
      { provide: RouteReuseStrategy, useClass: CustomRouteReuseStrategy },
      { provide: VistrelXApp, useValue: app },
      { provide: "$injector", useValue: { get: (name: string) => this.get(byName[name]!) } },
      { provide: ConfirmService, ...played(confirms) },
      { provide: DialogService, ...played(dialogs) },
      { provide: ToasterService, ...played(toaster) },
      { provide: NewerToasterService, ...played({ ...toaster, getActiveToast: () => null }) },
      { provide: LoaderService, ...played(loader) },
      { provide: DeviceStatusService, ...played(deviceStatus) },
      { provide: UploadService, ...played(uploads) },
      { provide: QuitAppService, ...played(idle) },
      { provide: ShortcutService, ...played(idle) },
      { provide: ClosablePanelService, ...played(idle) },
      {
        provide: UpdateService,
        ...played({
          onUpdateApplied: () => new nuvel.ListenerList(),
          updateDialogClosedSuccess: new Subject(),
        }),
      },
      { provide: CartService, useValue: new CartService(uploads, app) },
      {
        provide: ProductService,
        useFactory: (router: Router) => new ProductService({ $applyAsync() {} }, app, router),
        deps: [Router],
      },
      {
        provide: HistoryService,
        useFactory: (router: Router) => new HistoryService(browser, app, router),
        deps: [Router],
      },
      {
        provide: WorkflowService,
        useFactory: (router: Router, history: HistoryService) =>
          new WorkflowService(browser, app, router, history),
        deps: [Router, HistoryService],
      },
      {
        provide: UserService,
        useFactory: (router: Router) =>
          new UserService(deviceStatus, dialogs as never, app, confirms as never, router),
        deps: [Router],
      },
      {
        provide: BaseServices,
        useFactory: () =>
          stub<BaseServices>({
            brandingService: this.get(BrandingService),
            cartItemService: this.get(CartItemService),
            cartService: this.get(CartService),
            composer3Service: this.get(Composer3Service),
            projectService: this.get(ProjectService),
            workflowService: this.get(WorkflowService),
            router: this.get(Router),
            vrxApp: app,
            loaderService: loader as never,
            confirmService: confirms as never,
            quitAppService: idle as never,
            keyInterceptor: idle as never,
            layoutsService: idle as never,
            editorUIService: idle as never,
            textElementService: idle as never,
            uiToaster: toaster as never,
            onlineDesignContentService: { deviceOnlineStatus$: new Subject() } as never,
            upsellingDialogService: { upsell: async (item) => item },
          }),
      },
    ];
  }

  private title = "";

  // What customers do

  async open(url: string): Promise<void> {
    this.get(Router).navigateByUrl(url);
    await this.settled();
  }

  async design(productId: number): Promise<void> {
    await this.open(`/product/${productId}`);
    const { screen } = this;
    if (screen instanceof PlayedProduct) await screen.proceed();
    await this.settled();
  }

  private async createOlder(productId: number): Promise<qem.cart.CompositionCartItem> {
    const product = await qem.portfolio.portfolio.loadProduct(productId);
    const item = new qem.cart.CompositionCartItem(0, product);
    await item.loadComposition();
    return item;
  }

  async finishWizard(productId: number): Promise<void> {
    await this.open("/help");
    if (this.url !== "/help") return;
    const item = await this.createOlder(productId);
    const [composer, cartItems] = [this.get(ComposerService), this.get(CartItemService)];
    const services = { composer, cartItems, router: this.get(Router) };
    await openInEditor(services, item, "photobookWizard");
    await this.settled();
  }

  /** Opens the screen of the prints, where there is one at least, and orders them. */
  async orderPrints(): Promise<void> {
    await this.open("/prints");
    const { screen } = this;
    if (screen instanceof PlayedPrints) await screen.order();
    await this.settled();
  }

  /** Goes on with the booklet that is offered in place of the prints. */
  async designBooklet(productId: number, mark: number): Promise<void> {
    const booklet = await this.createOlder(productId);
    setMark(booklet, mark);
    await this.open("/prints");
    const { screen } = this;
    if (screen instanceof PlayedPrints) await screen.designBooklet(booklet);
    await this.settled();
  }

  change(mark: number): void {
    const { editor } = this;
    if (editor?.design) setMark(editor.design, mark);
    // The canvas would tell of it.
    if (editor instanceof PlayedNewerEditor) {
      editor.onCompositionChange$.next(editor.project$.value!.getComposition());
    }
  }

  /** Returns whether the change was made before the editor was left. */
  async changeAndLeave(mark: number): Promise<boolean> {
    const { editor } = this;
    if (!(editor instanceof PlayedNewerEditor)) return false;
    editor.changeSlowly(() => this.change(mark));
    await this.open("/shop");
    return true;
  }

  async addToCart(): Promise<void> {
    await this.editor?.addToCart();
    await this.settled();
  }

  async editFromCart(index: number): Promise<void> {
    await this.open("/checkout/cart");
    const row = this.get(CartService).getCartProducts()[index];
    if (this.url === "/checkout/cart" && row) await this.get(CartItemService).editCartItem(row);
    await this.settled();
  }

  private async findProject(id: string): Promise<qem.project.ProjectDescriptor | undefined> {
    await this.open("/project/list");
    if (this.url !== "/project/list") return;
    const list = await this.get(ProjectService)
      .psOnline.findProjects()
      .catch(() => []);
    return list.find((each) => each.getId() === id);
  }

  async openProject(id: string): Promise<void> {
    const descriptor = await this.findProject(id);
    if (descriptor) {
      await this.get(ProjectService)
        .loadProject(descriptor, "ONLINE")
        .catch(() => {});
    }
    await this.settled();
  }

  /** Without a title it is the button "Enregistrer", whose dialog proposes one for a new design. */
  async save(title?: string): Promise<boolean> {
    const { editor } = this;
    if (!editor) return false;
    this.title = title ?? "Sans titre";
    const saving =
      editor instanceof PlayedNewerEditor
        ? this.get(Composer3Service)[title ? "saveProjectAs" : "saveProject"]()
        : this.saveOlder(title);
    const isSaved = await saving.catch(() => false);
    await this.settled();
    return isSaved;
  }

  private saveOlder(title?: string): Promise<boolean> {
    const projects = this.get(ProjectService);
    if (!title && projects.getCurrentProject()) return projects.storeProject(true);
    this.questions.push("name");
    return projects.storeProject(true, this.title);
  }

  /** In the list of projects. */
  async rename(id: string, name: string): Promise<void> {
    const descriptor = await this.findProject(id);
    if (descriptor) {
      await this.get(ProjectService)
        .updateProjectName(descriptor, name)
        .catch(() => {});
    }
    await this.settled();
  }

  async go(steps: number): Promise<void> {
    this.history.go(steps);
    await this.settled();
  }

  async logOut(): Promise<boolean> {
    const hasLeft = await this.get(UserService).leaveAccount();
    await this.settled();
    return hasLeft;
  }

  /** The thank-you page empties the cart. */
  async order(): Promise<void> {
    await this.open("/checkout/cart");
    if (this.url !== "/checkout/cart") return;
    this.get(CartService).clearCart();
    await this.settled();
  }
}
