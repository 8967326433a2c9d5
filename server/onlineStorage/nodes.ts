import { PictureLocation } from "../../src/qem/records/pictures";
import {
  type FunctionRecord,
  type NodeRecord,
  NodeType,
  ParameterType,
  QEM_FUNCTION,
} from "../../src/qem/records/storage";
import { type Album, albums, type OnlinePicture } from "./albums";

export const SERVICE_ID = "nuage";
export const ACCOUNT_ID = "nuage-account";
export const THUMBNAIL_SIZES = [128, 384, 1024];

/** Stands for the service's own host. */
export const picturePath = (id: string, size: string | number) => `online-storage/${id}/${size}`;

export const logIn: FunctionRecord = {
  type: QEM_FUNCTION,
  functionClass: "LOGIN",
  title: "Se connecter",
  description: "Ce service d’exemple reconnaît les comptes clients de la boutique.",
  registryKey: "nuage.login",
  secure: true,
  parameters: [
    { type: ParameterType.TEXT, name: "login", title: "Adresse e-mail", required: true },
    { type: ParameterType.PASSWORD, name: "password", title: "Mot de passe", required: true },
  ],
};

export const logOut: FunctionRecord = {
  type: QEM_FUNCTION,
  functionClass: "LOGOUT",
  title: "Se déconnecter",
  registryKey: "nuage.logout",
};

function coverOf({ pictures }: Album, origin: string): NodeRecord["thumbnails"] {
  return [{ width: 128, height: 85, url: `${origin}/${picturePath(pictures[0].id, 128)}` }];
}

export function serviceNode(isLoggedIn: boolean, origin: string): NodeRecord {
  return {
    itemId: SERVICE_ID,
    serviceId: SERVICE_ID,
    type: NodeType.ALBUM_SERVICE,
    title: "Nuage Photo",
    implName: "sample",
    childItemsCount: Number(isLoggedIn),
    foldableChildItemsCount: Number(isLoggedIn),
    functions: [isLoggedIn ? logOut : logIn],
    thumbnails: coverOf(albums[0].albums[0], origin),
  };
}

export function accountNode(name: string, origin: string): NodeRecord {
  return {
    itemId: ACCOUNT_ID,
    serviceId: SERVICE_ID,
    type: NodeType.ACCOUNT,
    title: name,
    childItemsCount: albums.length,
    foldableChildItemsCount: albums.length,
    thumbnails: coverOf(albums[0], origin),
  };
}

export function albumNode(album: Album, origin: string): NodeRecord {
  return {
    itemId: album.id,
    serviceId: SERVICE_ID,
    type: NodeType.ALBUM,
    title: album.title,
    childItemsCount: album.albums.length + album.pictures.length,
    foldableChildItemsCount: album.albums.length,
    thumbnails: coverOf(album, origin),
  };
}

export function pictureNode({ id, title, size, taken }: OnlinePicture, origin: string): NodeRecord {
  const urlAt = (side: number | string) => `${origin}/${picturePath(id, side)}`;
  return {
    itemId: id,
    serviceId: SERVICE_ID,
    type: NodeType.ALBUM_ITEM,
    title,
    picture: {
      id,
      location: PictureLocation.REMOTE,
      title,
      fileSize: 0,
      lastModified: taken,
      exifDate: taken,
      logicalSize: size,
      mimeType: "image/jpeg",
      url: urlAt("original"),
      thumbnails: THUMBNAIL_SIZES.map((side) => ({ size: side, url: urlAt(side) })),
    },
  };
}
