import { appendFile, mkdir } from "node:fs/promises";
import { join } from "node:path";
import { paths } from "../src/qem/core/paths";
import { Carts, type StoredCart } from "./cart/Carts";
import { addCartRoutes } from "./cart/routes";
import { addExternalShop } from "./checkout/externalShop";
import { Orders, type StoredOrder } from "./checkout/Orders";
import { addPaymentPages } from "./checkout/paymentPages";
import { addCheckoutRoutes } from "./checkout/routes";
import { withContainer } from "./device/page";
import { addDeviceRoutes } from "./device/routes";
import { addUpdateRoutes } from "./device/updates";
import { type Answer, empty, html, redirect } from "./http/Answer";
import type { Call } from "./http/Call";
import { badRequest, notFound } from "./http/Failure";
import { Router } from "./http/Router";
import { StaticFiles } from "./http/StaticFiles";
import { addOnlineStorageRoutes } from "./onlineStorage/routes";
import { PictureScaler } from "./pictures/PictureScaler";
import { Pictures, type StoredPicture } from "./pictures/Pictures";
import { addPictureRoutes } from "./pictures/routes";
import { TextImages } from "./pictures/TextImages";
import { Projects, type StoredProject } from "./projects/Projects";
import { addProjectRoutes } from "./projects/routes";
import { addRetailerSite } from "./retailer/routes";
import { type Session, Sessions } from "./session/Sessions";
import { Catalogue } from "./shop/Catalogue";
import { catalogue as catalogueRecord } from "./shop/catalogueRecord";
import { operatorId } from "./shop/preferences";
import { addShopRoutes } from "./shop/routes";
import { isVariant } from "./shop/variants";
import { Files } from "./storage/Files";
import { Records } from "./storage/Records";
import { Fonts } from "./text/Fonts";
import { addRegistrationPage } from "./user/registrationPage";
import { addUserRoutes } from "./user/routes";
import { addSessionRoutes } from "./user/sessionRoutes";
import { type StoredUser, Users } from "./user/Users";

/** The web edition runs in a page that lies elsewhere, and asks for the application's files below these. */
const WEB_EDITION_FILES = /^(qem\/vrxData|qem-dyndata-local\/lmx-unpacked)\//;

/** The application once more, for each variant of the preferences. */
const VARIANT_FILES = /^as\/([^/]+)(?:\/(.*))?$/;

export interface PlatformOptions {
  readonly dataFolder: string;
  readonly applicationFolder: string;
  /** Font files by family; those of the application when absent. */
  readonly fontFolder?: string;
  /** The script that scales pictures, where it doesn't lie beside the built server. */
  readonly scalingScript?: URL;
  /** Serves "test/faults" and "test/changes", by which any caller decides what the server answers. */
  readonly forTests?: boolean;
}

/** The whole platform over one data folder. What it holds in memory can be read from there again at any time. */
export class Platform {
  private constructor(
    private readonly router: Router,
    private readonly sessions: Sessions,
    private readonly application: StaticFiles,
    private readonly records: readonly Records<unknown>[],
  ) {}

  static async open(options: PlatformOptions): Promise<Platform> {
    const { dataFolder, applicationFolder } = options;
    const folder = (name: string) => join(dataFolder, name);
    await mkdir(dataFolder, { recursive: true });
    const sessionRecords = await Records.open<Session>(folder("sessions"));
    const userRecords = await Records.open<StoredUser>(folder("users"));
    const cartRecords = await Records.open<StoredCart>(folder("carts"));
    const orderRecords = await Records.open<StoredOrder>(folder("orders"));
    const projectRecords = await Records.open<StoredProject>(folder("projects"));
    const pictureRecords = await Records.open<StoredPicture>(folder("pictures"));

    const users = new Users(userRecords);
    await users.addSampleCustomer();
    const catalogue = new Catalogue(catalogueRecord);
    const carts = new Carts(cartRecords, await Files.open(folder("cart-items")));
    const sessions = new Sessions(sessionRecords, operatorId, (id) => carts.isOpenTo(id, null));
    const orders = new Orders(orderRecords, carts, catalogue);
    const projects = new Projects(projectRecords, await Files.open(folder("designs")));
    const scaler = new PictureScaler(
      options.scalingScript ?? new URL("./scalingThread.js", import.meta.url),
    );
    const pictures = new Pictures(
      pictureRecords,
      await Files.open(folder("picture-files")),
      scaler,
    );
    const application = new StaticFiles(applicationFolder);
    const fonts = new Fonts(options.fontFolder ?? join(applicationFolder, "fonts"));

    const router = new Router();
    addSessionRoutes(router, sessions, users, carts);
    addShopRoutes(router, catalogue, fonts);
    addPictureRoutes(router, pictures, new TextImages(fonts));
    addOnlineStorageRoutes(router, sessions, users, pictures);
    addCartRoutes(router, sessions, carts, catalogue);
    addCheckoutRoutes(router, sessions, users, carts, orders, catalogue);
    addPaymentPages(router, orders);
    addExternalShop(router, sessions, users, carts, orders, catalogue);
    addRetailerSite(router, sessions, carts, catalogue);
    addUserRoutes(router, sessions, users, carts);
    addRegistrationPage(router, users);
    addProjectRoutes(router, sessions, projects);
    addDeviceRoutes(router, folder("devices"), scaler);
    addUpdateRoutes(router, catalogue, options.forTests ?? false);

    router.post(paths.session.errors, async (call) => {
      await appendFile(folder("client-errors.log"), `${JSON.stringify(await call.json())}\n`);
      return empty;
    });

    const records = [
      sessionRecords,
      userRecords,
      cartRecords,
      orderRecords,
      projectRecords,
      pictureRecords,
    ];
    return new Platform(router, sessions, application, records);
  }

  async answer(call: Call): Promise<Answer> {
    const method = call.method === "HEAD" ? "GET" : call.method;
    const found = this.router.find(method, call.path);
    if (found) {
      // An upload is authorised by its token; forms of the payment pages by the key in their URL.
      const needsToken = call.path.startsWith("qem/") && call.path !== paths.pictures.upload;
      if (method !== "GET" && needsToken) this.sessions.checkToken(call);
      call.params = found.params;
      return await found.handler(call);
    }
    const path = call.path.replace(WEB_EDITION_FILES, "");
    if (/^(qem|kelo|device)\//.test(call.path)) {
      const file = method === "GET" ? await this.application.answer(path) : undefined;
      if (file) return file;
      throw notFound(`There is no ${method} ${call.path}`);
    }
    if (method !== "GET") throw badRequest(`${method} ${call.path} is not served`);
    const [, variant, below] = VARIANT_FILES.exec(path) ?? [];
    if (variant === undefined) return await this.#applicationFile(path);
    if (!isVariant(variant)) throw notFound(`There is no variant "${variant}"`);
    // The page names its files relative to its folder.
    if (below === undefined) return redirect(`/as/${variant}/`);
    return withContainer(await this.#applicationFile(below), variant);
  }

  /** Resolves when all that was answered for is on the disk. */
  async settled(): Promise<void> {
    await Promise.all(this.records.map((records) => records.settled()));
  }

  async #applicationFile(path: string): Promise<Answer> {
    const file = await this.application.answer(path || "index.html");
    if (file) return file;
    if (/\.\w+$/.test(path)) throw notFound(`There is no file ${path}`);
    return (
      (await this.application.page()) ?? html("<p>The application has not been built yet.</p>")
    );
  }
}
