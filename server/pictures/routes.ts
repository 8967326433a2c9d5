/*
 * Connects the picture addresses to the picture store and the text renderer. A client registers
 * for a token, posts its file with that token and then asks by token for the picture's record or
 * its text image id. Pictures and text images are served by one shared function, which sends the
 * original or a rendition. State lives in `pictures`; the handlers keep none.
 */
import { paths } from "../../src/qem/core/paths";
import { SERVER_TEXT_IMAGE_PREFIX } from "../../src/qem/records/pictures";
import type { SizeRecord } from "../../src/qem/records/values";
import { type Answer, empty, FOREVER, file, json } from "../http/Answer";
import { badRequest } from "../http/Failure";
import type { Router } from "../http/Router";
import { colourFilters } from "./colourFilters";
import { type Pictures, recordOf } from "./Pictures";
import type { TextImages } from "./TextImages";

export function addPictureRoutes(router: Router, pictures: Pictures, texts: TextImages): void {
  const { pictures: path } = paths;

  router.post(path.register, () => json({ token: pictures.register(), uploadUrl: null }));

  // The checksum may stand behind the file, so the form is judged as a whole.
  router.post(path.upload, async (call) => {
    const form = await call.form();
    const given = form.get("file");
    // A missing field gives null and a plain text field a string; both are refused.
    if (!(given instanceof File)) throw badRequest('The form has no file in its field "file"');
    // A missing field becomes "", which lets the defaults below step in.
    const text = (name: string) => String(form.get(name) ?? "");
    const bytes = Buffer.from(await given.arrayBuffer());
    const title = text("filename") || given.name;
    await pictures.upload(text("uploadToken"), text("checksum") || "NOCHECK", title, bytes);
    return empty;
  });

  router.get(path.uploadedPicture(":token"), (call) =>
    json(recordOf(pictures.uploaded(call.param("token")), call.origin)),
  );

  router.get(path.uploadedTextImage(":token"), (call) =>
    json({ id: `${SERVER_TEXT_IMAGE_PREFIX}${pictures.uploaded(call.param("token")).id}` }),
  );

  const answer = async (id: string, size: string | null, operations: string): Promise<Answer> => {
    const { mimeType } = pictures.get(id);
    const box = size === null ? undefined : readSize(size);
    const filters = readFilters(operations);
    // Filters count only together with a size; without one the original goes out.
    if (!box) return file(mimeType, await pictures.original(id), FOREVER);
    return file(mimeType, await pictures.rendition(id, box, filters), FOREVER);
  };

  router.get(path.picture(":id"), (call) =>
    answer(
      call.param("id"),
      call.query.get("size"),
      unescapeLegacy(call.query.get("transformations") ?? ""),
    ),
  );

  router.get(path.textImage(":id"), (call) => {
    // Takes off the prefix that the answer for an uploaded text image puts before the picture's
    // id.
    const id = call.param("id").slice(SERVER_TEXT_IMAGE_PREFIX.length);
    return answer(id, call.query.get("size"), "");
  });

  router.post(path.renderTextImage(0), async (call) => {
    const size = Number(call.query.get("size") ?? 512);
    // Written as a negation so that NaN, from a size such as "abc", is refused too.
    if (!(size >= 1 && size <= 4096)) throw badRequest(`A text can't be drawn ${size} pixels wide`);
    return json(await texts.render(await call.record(), size));
  });
}

/** "300x200"; one number alone is a square. */
function readSize(text: string): SizeRecord {
  const [, width, height] = /^(\d{1,5})(?:x(\d{1,5}))?$/.exec(text) ?? [];
  // Catches a text that doesn't match as well as a width of 0. A height of 0 passes and becomes
  // the width: "300x0" is 300 by 300.
  if (!Number(width)) throw badRequest(`"${text}" is no size`);
  return { width: Number(width), height: Number(height) || Number(width) };
}

/** The values of the "filter" entries, such as "sepia"; those that we don't know are left out. */
function readFilters(operations: string): readonly string[] {
  // "filter=sepia,5&crop=1" gives "sepia": what follows a comma is dropped. Order and repetitions
  // are kept.
  return operations
    .split("&")
    .filter((entry) => entry.startsWith("filter="))
    .map((entry) => entry.slice("filter=".length).split(",")[0] ?? "")
    .filter((name) => colourFilters.has(name));
}

/** Clients escape operations twice: once in the old manner ("%uXXXX"), once as part of the URL. */
function unescapeLegacy(text: string): string {
  // One pass for both forms, so a decoded "%" isn't read again: "%2541" becomes "%41". Two digits
  // are a character code and not a UTF-8 byte, so "%E9" is "é".
  return text.replace(/%u([\dA-F]{4})|%([\dA-F]{2})/gi, (_, long, short) =>
    String.fromCharCode(Number.parseInt(long ?? short, 16)),
  );
}
