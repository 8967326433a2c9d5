import { join } from "node:path";
import { createOrientationSegment } from "../../src/containers/orientationSegment";
import { STORE_HOST, type StoredPhoto } from "../../src/containers/records";
import { file, json } from "../http/Answer";
import type { Call } from "../http/Call";
import { badRequest, notFound } from "../http/Failure";
import type { Router } from "../http/Router";
import type { PictureScaler } from "../pictures/PictureScaler";
import { readPictureInfo } from "../pictures/readPictureInfo";
import { RecentBytes } from "../storage/RecentBytes";
import { DeviceFiles } from "./DeviceFiles";
import { answerFileCall } from "./fileProtocol";

/** The newer editors' projects, the older editor's, the photos, and what the container notes for itself. */
const AREAS = ["store", "files", "photos", "system"];
/** Bytes of the latest thumbnails, which the stand-in keeps as a real gallery does. */
const MAX_THUMBNAILS = 64 * 1024 * 1024;

/**
 * The disks of the devices that the stand-in containers run on. A device makes up its own id, which nobody
 * can guess: whoever knows it may use its files.
 */
export function addDeviceRoutes(router: Router, folder: string, scaler: PictureScaler): void {
  const filesOf = (call: Call, area: string) => {
    const device = call.param("device");
    if (!/^[\w-]{16,64}$/.test(device)) throw notFound(`There is no device "${device}"`);
    return new DeviceFiles(join(folder, device, area));
  };

  const thumbnails = new RecentBytes(MAX_THUMBNAILS);

  for (const area of AREAS) {
    for (const method of ["GET", "POST", "DELETE"]) {
      for (const path of ["", ":path*"]) {
        router.add(method, `device/:device/${area}/${path}`, (call) =>
          answerFileCall(call, filesOf(call, area), call.params["path"] ?? ""),
        );
      }
    }
  }

  router.get("device/:device/gallery", async (call) => {
    const photos = filesOf(call, "photos");
    const found: StoredPhoto[] = [];
    for (const id of await photos.list("", true)) {
      const photo = id.startsWith(".") ? undefined : await describe(photos, id);
      if (photo) found.push(photo);
    }
    return json(found);
  });

  router.get("device/:device/gallery/:id*", async (call) => {
    const [photos, id] = [filesOf(call, "photos"), call.param("id")];
    const photo = await describe(photos, id);
    if (!photo) throw notFound(`There is no photo ${id}`);
    if (!call.query.has("size")) return json(photo);

    const size = Number(call.query.get("size"));
    if (!(size >= 1)) throw badRequest(`A photo can't be ${size} pixels wide`);
    const original = await photos.read(id);
    const isUpload = call.query.has("upload");
    if (isUpload && size >= Math.max(photo.width, photo.height))
      return file(photo.mimeType, original);
    const key = JSON.stringify([call.param("device"), photo, size]);
    const scaled =
      thumbnails.get(key) ?? (await scaler.fit(original, { width: size, height: size }, []));
    thumbnails.set(key, scaled);
    return file(photo.mimeType, isUpload ? withOrientation(scaled, photo.orientation) : scaled);
  });
}

async function describe(photos: DeviceFiles, id: string): Promise<StoredPhoto | undefined> {
  const found = await photos.stat(id);
  if (!found || found.isFolder) return undefined;
  const bytes = await photos.read(id);
  const info = readPictureInfo(bytes);
  return (
    info && {
      id,
      name: id.slice(id.lastIndexOf("/") + 1),
      mimeType: info.mimeType,
      size: bytes.length,
      ...info.size,
      orientation: info.exif?.orientation ?? 0,
      date: info.exif?.date ?? null,
      lastModified: found.modified,
    }
  );
}

/** Only JPEG files have one. A smaller copy for the upload has to keep it. */
function withOrientation(jpeg: Uint8Array, orientation: number): Uint8Array {
  return orientation > 1
    ? Buffer.concat([jpeg.subarray(0, 2), createOrientationSegment(orientation), jpeg.subarray(2)])
    : jpeg;
}

/**
 * What a path stands for that a container would answer itself: its proxy, which here leads to this server and
 * to the project store only, and its offline data, which this server lends it.
 */
export function resolveDevicePath(path: string, host: string): string {
  const [, device, kind, rest = ""] = /^device\/([^/]+)\/(proxy|local)\/(.*)$/.exec(path) ?? [];
  if (kind === "local") return rest;
  if (rest.startsWith(`${host}/`)) return rest.slice(host.length + 1);
  if (rest.startsWith(`${STORE_HOST}/`))
    return `device/${device}/store${rest.slice(STORE_HOST.length)}`;
  return path;
}
