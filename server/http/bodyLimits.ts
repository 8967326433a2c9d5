import { hasMore } from "../storage/hasMore";
import { badRequest } from "./Failure";

// What a body is parsed into can take a hundred times its length, and hold up everybody meanwhile.

/** Far more than the largest design has. */
const MAX_VALUES = 1_000_000;

/** Lists and records within each other: what reads or writes them calls itself for each. */
const MAX_DEPTH = 200;

const MAX_FIELDS = 100;

const [QUOTE, BACKSLASH, COMMA] = Buffer.from('"\\,');
const [OPEN_LIST, OPEN_RECORD, CLOSE_LIST, CLOSE_RECORD] = Buffer.from("[{]}");

/** To be asked before a JSON body is parsed. */
export function checkJson(body: Buffer): void {
  let [commas, depth, isText] = [0, 0, false];
  for (let i = 0; i < body.length; i++) {
    const byte = body[i];
    if (byte === QUOTE) isText = !isText;
    else if (isText) i += byte === BACKSLASH ? 1 : 0;
    else if (byte === COMMA) commas++;
    else if (byte === OPEN_LIST || byte === OPEN_RECORD) depth++;
    else if (byte === CLOSE_LIST || byte === CLOSE_RECORD) depth--;
    if (depth > MAX_DEPTH) throw badRequest(`The body has more than ${MAX_DEPTH} levels`);
    if (commas >= MAX_VALUES) throw badRequest(`The body has more than ${MAX_VALUES} values`);
  }
}

/** To be asked before a form is parsed. */
export function checkForm(body: Buffer, type: string): void {
  const border = /^multipart\//i.test(type) ? "\r\n--" : "&";
  if (hasMore(body, border, MAX_FIELDS)) {
    throw badRequest(`The form has more than ${MAX_FIELDS} fields`);
  }
}
