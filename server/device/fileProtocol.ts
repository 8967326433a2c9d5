import { type Answer, empty, file, json } from "../http/Answer";
import type { Call } from "../http/Call";
import { readPictureInfo } from "../pictures/readPictureInfo";
import type { DeviceFiles } from "./DeviceFiles";

const NOT_FOUND = 404;
const REFUSED = 405;

/** The body names the file, for the messages that the user gets. */
const naming = (path: string, status = 200): Answer => ({
  ...empty,
  status,
  type: "text/plain; charset=utf-8",
  body: path,
});

/**
 * The protocol of the containers' project store. GET reads a file or lists a folder ("?ext=" filters), POST
 * writes ("?overwrite=true") or renames ("?rename="), DELETE removes.
 */
export async function answerFileCall(
  call: Call,
  files: DeviceFiles,
  path: string,
): Promise<Answer> {
  const found = await files.stat(path);
  const newPath = call.query.get("rename");

  if (call.method === "POST" && newPath === null) {
    const bytes = await call.bytes();
    const mayReplace = call.query.get("overwrite") === "true" && !found?.isFolder;
    if (found && !mayReplace) return naming(path, REFUSED);
    await files.write(path, bytes);
    return naming(path);
  }
  if (!found) return naming(path, NOT_FOUND);
  if (call.method === "GET" || call.method === "HEAD") {
    return found.isFolder
      ? await list(files, path, call.query.get("ext"))
      : read(await files.read(path));
  }
  if (path === "") return naming(path, REFUSED);
  if (call.method === "DELETE") {
    await files.delete(path);
    return empty;
  }
  if (newPath === null || (await files.stat(newPath))) return naming(newPath ?? path, REFUSED);
  await files.rename(path, newPath);
  return naming(newPath);
}

async function list(files: DeviceFiles, path: string, extension: string | null): Promise<Answer> {
  const folder = path.replace(/([^/])$/, "$1/");
  const ending = extension ? `.${extension.replace(/^\./, "")}` : "";
  const names = (await files.list(path)).filter((name) => name.endsWith(ending));
  return json({ files: names.map((name) => folder + name) });
}

/** Stored pictures have no extension. Nothing else gets a type by which a browser would run it. */
function read(bytes: Buffer): Answer {
  return file(readPictureInfo(bytes)?.mimeType ?? "application/octet-stream", bytes);
}
