import { paths } from "../../src/qem/core/paths";
import type { ReservationStatusRecord } from "../../src/qem/records/cart";
import {
  type FunctionResultRecord,
  Modality,
  NodeType,
  ResultState,
} from "../../src/qem/records/storage";
import { empty, FOREVER, file, json } from "../http/Answer";
import { badRequest, Failure, notFound } from "../http/Failure";
import type { Router } from "../http/Router";
import type { Pictures } from "../pictures/Pictures";
import type { Sessions } from "../session/Sessions";
import type { Users } from "../user/Users";
import { albums, findAlbum, findPicture, paint } from "./albums";
import {
  ACCOUNT_ID,
  accountNode,
  albumNode,
  logIn,
  logOut,
  pictureNode,
  picturePath,
  SERVICE_ID,
  serviceNode,
  THUMBNAIL_SIZES,
} from "./nodes";

/** Milliseconds that a real server would need to fetch pictures from a service. */
const FETCH_TIME = 1500;

/** One sample storage service, which every customer of the shop can log in to. */
export function addOnlineStorageRoutes(
  router: Router,
  sessions: Sessions,
  users: Users,
  shopPictures: Pictures,
): void {
  const { storage, cart } = paths;
  /** By the id of the session. */
  const reservations = new Map<string, { readonly count: number; readonly until: number }>();
  const painted = new Map<string, Promise<Uint8Array>>();

  router.get(storage.rootNodes, async (call) =>
    json([serviceNode(Boolean((await sessions.of(call)).albumAccount), call.origin)]),
  );

  router.get(storage.nodes(":id"), async (call) => {
    const { origin } = call;
    const id = call.param("id");
    const { albumAccount: name } = await sessions.of(call);
    if (id === SERVICE_ID) return json(name ? [accountNode(name, origin)] : []);
    const album = id === ACCOUNT_ID ? { albums, pictures: [] } : findAlbum(id);
    if (!name || !album) throw notFound("Cet album est introuvable.");
    return json([
      ...album.albums.map((each) => albumNode(each, origin)),
      ...album.pictures.map((each) => pictureNode(each, origin)),
    ]);
  });

  router.get(storage.activeContent, () => empty);

  router.post(storage.performFunction(""), async (call) => {
    const session = await sessions.of(call);
    const key = call.query.get("function");
    if (key === logOut.registryKey) {
      await sessions.change(session, { albumAccount: null });
      return json(changed("Vous êtes déconnecté de <b>Nuage Photo</b>."));
    }
    if (key !== logIn.registryKey) throw notFound(`There is no function "${key}"`);
    const { login, password } = await call.record();
    const [name, secret] = [login, password].map((values) =>
      Array.isArray(values) ? String(values[0]) : "",
    );
    try {
      await users.logIn(name.trim(), secret);
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      return json({ state: ResultState.ERROR, message: error.message });
    }
    await sessions.change(session, { albumAccount: name.trim() });
    return json(changed("Vous êtes connecté à <b>Nuage Photo</b>."));
  });

  router.get(picturePath(":id", ":size"), async (call) => {
    const picture = findPicture(call.param("id"));
    if (!picture) throw notFound("Cette photo n’existe plus.");
    const side =
      THUMBNAIL_SIZES.find((size) => String(size) === call.param("size")) ??
      Math.max(picture.size.width, picture.size.height);
    const key = `${picture.id} ${side}`;
    const bytes = painted.get(key) ?? paint(picture, side);
    painted.set(key, bytes);
    return file("image/jpeg", await bytes, FOREVER);
  });

  /** Designs hold both the shop's own pictures and those of the service. */
  router.post(paths.pictures.validate, async (call) => {
    const ids = await call.json();
    if (!Array.isArray(ids)) throw badRequest("Expected a list of picture ids");
    const exists = (id: string) => shopPictures.has(id.replace(/^server_/, "")) || findPicture(id);
    const missing = ids.filter((id) => !exists(String(id)));
    return json(Object.fromEntries(missing.map((id) => [id, "PICTURE_NOT_FOUND"])));
  });

  // The shop's own pictures are kept for good, so only those of the service have to be waited for.
  router.post(cart.reservePictures, async (call) => {
    const ids = await call.json();
    if (!Array.isArray(ids)) throw badRequest("Expected a list of picture ids");
    const count = ids.filter((id) => findPicture(String(id))).length;
    const { id } = await sessions.of(call);
    if (count > 0) reservations.set(id, { count, until: Date.now() + FETCH_TIME });
    return empty;
  });

  router.get(cart.reservationStatus, async (call) => {
    const { id } = await sessions.of(call);
    if ((reservations.get(id)?.until ?? 0) <= Date.now()) reservations.delete(id);
    const status: ReservationStatusRecord = {
      error: false,
      pending: reservations.get(id)?.count ?? 0,
    };
    return json(status);
  });
}

function changed(message: string): FunctionResultRecord {
  return {
    state: ResultState.SUCCESS,
    message,
    modifiedItems: [
      { itemType: NodeType.ALBUM_SERVICE, modality: Modality.DATA, itemId: SERVICE_ID },
    ],
  };
}
