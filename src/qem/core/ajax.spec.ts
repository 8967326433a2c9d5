import { afterEach, describe, expect, it, vi } from "vitest";
import { config } from "@/nuvel/core/config";
import { IllegalArgumentError } from "@/nuvel/core/errors";
import { HttpStatus } from "../records/session";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { ajax, get, type HttpMethod, onClientNeedUpdate, post, type RequestOptions } from "./ajax";
import { csrf } from "./csrf";
import { postViaIFrame } from "./frame-post";
import { paths } from "./paths";
import {
  type AnsweredRequest,
  isNotFound,
  NetworkError,
  NotFoundError,
  ServerException,
  UnexpectedServerError,
  ValidationServerError,
} from "./server-errors";
import { session } from "./session";
import { baseUrl, setLocalBaseUrl } from "./urls";

useShop();

const open = vi.spyOn(XMLHttpRequest.prototype, "open");
const setHeader = vi.spyOn(XMLHttpRequest.prototype, "setRequestHeader");
const send = vi.spyOn(XMLHttpRequest.prototype, "send");

afterEach(async () => {
  sessionStorage.clear();
  setLocalBaseUrl(null);
  await clearFaults();
});

/** What a request puts on the wire. */
async function sent(
  path: string,
  method: HttpMethod = "GET",
  body: unknown = null,
  options: RequestOptions = {},
) {
  setHeader.mockClear();
  await ajax(path, method, body, options).catch(() => undefined);
  return {
    url: String(open.mock.lastCall?.[1]),
    headers: Object.fromEntries(setHeader.mock.calls),
    body: send.mock.lastCall?.[0],
  };
}

const failureOf = (request: Promise<unknown>): Promise<unknown> =>
  request.then(
    () => expect.fail("The request succeeded"),
    (error) => error,
  );

describe("the address of a request", () => {
  it("is new each time, unless a cached answer will do", async () => {
    const first = await sent("qem/client/check");
    const second = await sent("/qem/client/check?a=1");
    const count = Number(first.url.split("?__=")[1]);
    expect(first.url).toBe(`${baseUrl}qem/client/check?__=${count}`);
    expect(second.url).toBe(`${baseUrl}qem/client/check?a=1&__=${count + 1}`);
    const cached = await sent("qem/client/check", "GET", null, { cache: true });
    expect(cached.url).toBe(`${baseUrl}qem/client/check`);
    expect((await sent("qem/x", "POST")).url).toBe(`${baseUrl}qem/x`);
  });

  it("has a name by which its repetition is known", async () => {
    const body = { productId: 1016, quantity: 1, options: {} };
    const order = (once: string) => sent("qem/cart/item", "POST", body, { once });
    const addresses = [await order("first"), await order("second")].map(({ url }) => url);
    // As a browser does when the connection breaks before the answer.
    const headers = { "Content-Type": "application/json", [csrf.headerName!]: csrf.token! };
    const repeat = () =>
      fetch(addresses[0]!, { method: "POST", headers, body: JSON.stringify(body) });
    const answers = await Promise.all(
      [repeat(), repeat()].map(async (each) => (await each).json()),
    );
    expect(answers).toEqual([1, 1].map((id) => ({ ...body, id })));
    const { items } = await get<{ items: { id: number }[] }>("qem/cart");
    expect(items.map(({ id }) => id)).toEqual([1, 2]);
  });

  it("leads to the offline data where the device has some", async () => {
    const ask = () => sent("qem/client/check", "GET", null, { local: true, cache: true });
    expect((await ask()).url).toBe(`${baseUrl}qem/client/check`);
    setLocalBaseUrl(`${baseUrl}qem/offline/`);
    expect((await ask()).url).toBe(`${baseUrl}qem/offline/qem/client/check`);
  });
});

describe("the headers of a request", () => {
  it("carry the session's token to the platform server alone", async () => {
    const name = session.getCsrfHeaderName()!;
    expect((await sent("qem/x", "PUT")).headers[name]).toBe(session.getCsrfToken());
    expect((await sent("http://127.0.0.1:9/qem/x")).headers).not.toHaveProperty(name);
  });

  it("describe the device when the phone application has told its version", async () => {
    sessionStorage.setItem("vrx.device", "phone");
    expect((await sent("qem/x")).headers).not.toHaveProperty("VRX-Device");
    sessionStorage.setItem("vrx.android.app.versionCode", "17");
    const { headers } = await sent("qem/x");
    expect(headers).toMatchObject({ "VRX-Device": "phone", "VRX-Android-App-VersionCode": "17" });
    expect(headers).toHaveProperty("X-Client-Version");
    expect(headers).not.toHaveProperty("VRX-Platform");
  });

  it("name the type of a body, which an empty record is too", async () => {
    const withBody = await sent("qem/x", "POST", {});
    expect(withBody.body).toBe("{}");
    expect(withBody.headers).toHaveProperty("Content-Type", "application/json");
    const without = await sent("qem/x", "POST");
    expect(without.body).toBeNull();
    expect(without.headers).not.toHaveProperty("Content-Type");
  });
});

it("takes no options for the usual ones", async () => {
  await post(paths.session.locale("fr_FR"), null, null);
  expect(await get("qem/session/state", null)).toHaveProperty("csrfToken");
});

it("takes an empty answer for null, also before mapping it", async () => {
  const map = vi.fn((answer: unknown) => [answer]);
  expect(await post(paths.session.locale("fr_FR"), null, { map })).toEqual([null]);
});

describe("a failed request", () => {
  it.each([
    ["VALIDATION", ValidationServerError],
    ["NOT_FOUND", NotFoundError],
    ["UNEXPECTED", UnexpectedServerError],
    ["ANYTHING", ServerException],
  ])("of the server's kind %s has its own class", async (type, errorClass) => {
    const error = { type, message: "Non", code: 5 };
    await addFault({ path: "qem/x", status: 409, body: { error } });
    const failure = (await failureOf(get("qem/x"))) as ServerException;
    expect(failure.constructor).toBe(errorClass);
    expect(failure.getMessage()).toBe("Non");
    expect(failure.getErrorData()).toMatchObject({ code: 5, responseStatus: 409 });
  });

  it.each([
    ["an error without a type", 404, { error: { message: "Non" } }, true],
    ["an error in a word", 404, { status: 404, error: "Not Found" }, true],
    ["other JSON", 404, { message: "Non" }, true],
    ["a page", 404, "<h1>Not Found</h1>", true],
    ["other JSON about a refusal", 403, { message: "Non (404)" }, false],
  ])(
    "whose answer is %s tells by its status what doesn't exist",
    async (_, status, body, isGone) => {
      await addFault({ path: "qem/x", status, body });
      expect(isNotFound(await failureOf(get("qem/x")))).toBe(isGone);
    },
  );

  it("names the fields that the server refused", async () => {
    const validationErrors = [{ field: "zip", message: "Code postal incorrect" }];
    const error = { type: "VALIDATION", message: "Non", metaData: { validationErrors } };
    await addFault({ path: "qem/x", status: 400, body: { error } });
    const failure = (await failureOf(get("qem/x"))) as ValidationServerError;
    expect(failure.getValidationErrors()).toEqual(validationErrors);
  });

  it("tells a missing answer from one that can't be read", async () => {
    await addFault({ path: "qem/x", drop: "before" });
    const lost = (await failureOf(get("qem/x"))) as NetworkError;
    expect(lost).toBeInstanceOf(NetworkError);
    expect(lost.getMessage()).toMatch(/^NetworkError in request to http.*__=\d+ : Status= \(0\)/);

    await addFault({ path: "qem/x", delay: 300, status: 200 });
    expect(await failureOf(get("qem/x", { timeout: 50 }))).toBeInstanceOf(NetworkError);

    config.setValue("nuvel.io.longestSilence", 50);
    await addFault({ path: "qem/x", delay: 300, status: 200 });
    expect(await failureOf(post("qem/x"))).toBeInstanceOf(NetworkError);
    config.setValue("nuvel.io.longestSilence", null);

    await addFault({ path: "qem/x", status: 502, body: "<h1>Bad gateway</h1>" });
    expect(await failureOf(get("qem/x"))).toBeInstanceOf(IllegalArgumentError);
  });

  it("hands other JSON over as it is, with an error", async () => {
    const body = { objectErrorList: [{ field: "email", defaultMessage: "Déjà utilisé" }] };
    await addFault({ path: "qem/x", status: 400, body });
    const failure = (await failureOf(get("qem/x"))) as AnsweredRequest;
    expect(failure).toBeInstanceOf(Error);
    expect(failure.responseJSON).toEqual(body);
    expect(JSON.parse(failure.responseText)).toEqual(body);
  });

  it("tells when the client must be updated", async () => {
    const listener = vi.fn();
    onClientNeedUpdate().addOnce(listener);
    await addFault({ path: "qem/x", status: HttpStatus.CLIENT_NEED_UPDATE, body: {} });
    await failureOf(get("qem/x"));
    expect(listener).toHaveBeenCalledWith(HttpStatus.CLIENT_NEED_UPDATE);
  });

  it("that a callback took does not come up again at the end of the chain", async () => {
    await addFault({ path: "qem/x", drop: "before", times: 2 });
    const onFailure = vi.fn();
    await get("qem/x", () => undefined, onFailure);
    expect(onFailure).toHaveBeenCalledWith(expect.any(NetworkError));
    await expect(get("qem/x", () => undefined)).rejects.toBeInstanceOf(NetworkError);
  });
});

it("posts form fields through a frame as they are", async () => {
  const submitted: [string, FormDataEntryValue][] = [];
  const submit = vi.spyOn(HTMLFormElement.prototype, "submit");
  submit.mockImplementation(function (this: HTMLFormElement) {
    submitted.push(...new FormData(this));
    this.ownerDocument.location.replace(this.action);
  });
  const fields = { 'a"><b>': "1 & 2", submit: "" };
  await expect(postViaIFrame(`${baseUrl}qem/session/state`, fields)).resolves.toBeNull();
  expect(Object.fromEntries(submitted)).toEqual(fields);
  expect(document.querySelector("iframe")).toBeNull();
});
