import { ListenerList } from "@/nuvel/core/listener-list";
import { toObject } from "@/nuvel/core/values";
import { limitSilence } from "@/nuvel/io/limit-silence";
import { HttpStatus, REQUEST_ID } from "../records/session";
import { csrf } from "./csrf";
import { NetworkError, ServerErrorFactory, ServerException } from "./server-errors";
import { getAbsoluteUrl, isServerUrl } from "./urls";

/** The version of these libraries, by which the server knows outdated clients. */
export const clientVersion = "1.0.0";

/** Makes every uncached URL a new one, so that no cache on the way answers in the server's place. */
export let requestCounter = 0;

export function setRequestCounter(count: number): void {
  requestCounter = count;
}

const clientDisabled = new ListenerList<number>();
const clientNeedUpdate = new ListenerList<number>();

/** Told the status by which the server says that this client version is switched off. */
export const onClientDisabled = (): ListenerList<number> => clientDisabled;

/** Told the status by which the server says that this client version must be updated. */
export const onClientNeedUpdate = (): ListenerList<number> => clientNeedUpdate;

export type HttpMethod = "GET" | "HEAD" | "POST" | "PUT" | "DELETE";

export interface RequestOptions<Answer = unknown, Result = Answer> {
  /** Asks the offline data on the device instead of the server. */
  readonly local?: boolean;
  /** 0 for none; the current version when absent. */
  readonly apiVersion?: number | null;
  readonly withCredentials?: boolean;
  readonly cache?: boolean;
  /**
   * The name of a write that must not happen twice. Browsers repeat a request unasked when its connection breaks, and
   * the server knows a repetition by its name.
   */
  readonly once?: string;
  /** Milliseconds for the whole request; 0 means none, so that only a lost connection ends it. */
  readonly timeout?: number;
  readonly dataType?: "json" | "text";
  readonly map?: (answer: Answer) => Result;
}

export type OnSuccess<Result> = (result: Result) => void;
export type OnFailure = (error: unknown) => void;

/** Sends a request to the platform server, or to another service by its whole URL. */
export async function ajax<Answer = unknown, Result = Answer>(
  path: string,
  method: HttpMethod,
  body: unknown = null,
  givenOptions?: RequestOptions<Answer, Result> | null,
): Promise<Result> {
  const options = givenOptions ?? {};
  const { token } = csrf;
  try {
    return await send(path, method, body, options);
  } catch (error) {
    if (method === "GET" || !isForbidden(error)) throw error;
    // The session has run out, as while the device slept, or its token never came: nothing was done yet.
    // Without a new one, why it didn't come says more than the refusal.
    await csrf.renew();
    if (csrf.token === token) throw error;
    return send(path, method, body, options);
  }
}

/** Whatever the answer holds: some servers refuse with a page, or without a word. */
function isForbidden(error: unknown): boolean {
  if (error instanceof ServerException) return error.getErrorData().responseStatus === 403;
  return (error as { status?: unknown } | null)?.status === 403;
}

async function send<Answer, Result>(
  path: string,
  method: HttpMethod,
  body: unknown,
  options: RequestOptions<Answer, Result>,
): Promise<Result> {
  const { local = false, apiVersion = null, timeout = 0, dataType = "json", map } = options;
  let url = getAbsoluteUrl(path, local, apiVersion);
  const addParameter = (name: string, value: unknown) => {
    url += `${url.includes("?") ? "&" : "?"}${name}=${value}`;
  };
  if (options.cache !== true && (method === "GET" || method === "HEAD")) {
    addParameter("__", ++requestCounter);
  }
  // No header: a server elsewhere would have to allow it.
  if (options.once) addParameter(REQUEST_ID, options.once);

  const request = new XMLHttpRequest();
  request.open(method, url);
  request.withCredentials = options.withCredentials !== false;
  if (timeout) request.timeout = timeout;
  // Without a body, listening to the upload would make browsers ask other servers for permission first.
  else limitSilence(request, body != null ? request.upload : undefined);
  if (dataType === "json") request.setRequestHeader("Accept", "application/json, */*; q=0.01");
  if (body != null) request.setRequestHeader("Content-Type", "application/json");
  for (const [name, value] of Object.entries(getDeviceHeaders())) {
    if (value != null) request.setRequestHeader(name, value);
  }
  // The token belongs to the platform server alone: other services must never see it.
  if (csrf.headerName && csrf.token && isServerUrl(url)) {
    request.setRequestHeader(csrf.headerName, csrf.token);
  }

  const answer = await new Promise<Answer>((resolve, reject) => {
    request.onloadend = () => {
      const { status, responseText } = request;
      if (status >= 200 && status < 300) {
        try {
          resolve(dataType === "json" ? JSON.parse(responseText || "null") : responseText);
          return;
        } catch {
          // An answer that is no JSON fails like any other that can't be read.
        }
      }
      reject(toFailure(request, url));
    };
    request.send(body != null ? JSON.stringify(toObject(body)) : null);
  });
  return map ? map(answer) : (answer as unknown as Result);
}

/** Only the phone application's own page says which version of it holds the page. */
function getDeviceHeaders(): Readonly<Record<string, string | null>> {
  const versionCode = sessionStorage.getItem("vrx.android.app.versionCode");
  if (versionCode === null) return {};
  return {
    "X-Client-Version": clientVersion,
    "VRX-Device": sessionStorage.getItem("vrx.device"),
    "VRX-Platform": sessionStorage.getItem("vrx.platform"),
    "VRX-Version": sessionStorage.getItem("vrx.version"),
    "VRX-Android-App-VersionCode": versionCode,
    "VRX-Android-App-Id": sessionStorage.getItem("vrx.android.app.id"),
  };
}

function toFailure(request: XMLHttpRequest, url: string): unknown {
  const { status, statusText, responseText } = request;
  if (status === HttpStatus.CLIENT_DISABLED) clientDisabled.trigger(status);
  else if (status === HttpStatus.CLIENT_NEED_UPDATE) clientNeedUpdate.trigger(status);
  if (status === 0) {
    return new NetworkError(
      `NetworkError in request to ${url} : Status=${statusText} (${status}), Response: ${responseText}`,
    );
  }
  return ServerErrorFactory.createFromXHRError(request);
}

/**
 * Older callers pass callbacks in place of the options and end the returned promise with `done()`. A failure
 * that their callback took must not come up there once more.
 */
function withCallbacks<Result>(
  promise: Promise<Result>,
  onSuccess?: OnSuccess<Result> | null,
  onFailure?: OnFailure | null,
): Promise<Result | undefined> {
  return promise.then(
    (result) => {
      onSuccess?.(result);
      return result;
    },
    (error) => {
      if (!onFailure) throw error;
      onFailure(error);
      return undefined;
    },
  );
}

export function get<Answer = unknown, Result = Answer>(
  path: string,
  options?: RequestOptions<Answer, Result> | null,
): Promise<Result>;
export function get<Answer = unknown>(
  path: string,
  onSuccess: OnSuccess<Answer>,
  onFailure?: OnFailure,
): Promise<Answer | undefined>;
export function get<Answer, Result>(
  path: string,
  options?: RequestOptions<Answer, Result> | OnSuccess<Result> | null,
  onFailure?: OnFailure,
): Promise<Result | undefined> {
  return typeof options === "function"
    ? withCallbacks(ajax<Answer, Result>(path, "GET"), options, onFailure)
    : ajax(path, "GET", null, options);
}

export function post<Answer = unknown, Result = Answer>(
  path: string,
  body?: unknown,
  options?: RequestOptions<Answer, Result> | null,
): Promise<Result>;
export function post<Answer = unknown, Result = Answer>(
  path: string,
  body: unknown,
  onSuccess: OnSuccess<Result>,
  onFailure?: OnFailure,
  map?: (answer: Answer) => Result,
): Promise<Result | undefined>;
export function post<Answer, Result>(
  path: string,
  body?: unknown,
  options?: RequestOptions<Answer, Result> | OnSuccess<Result> | null,
  onFailure?: OnFailure,
  map?: (answer: Answer) => Result,
): Promise<Result | undefined> {
  return typeof options === "function"
    ? withCallbacks(ajax<Answer, Result>(path, "POST", body, { map }), options, onFailure)
    : ajax(path, "POST", body, options);
}

export function put<Answer = unknown, Result = Answer>(
  path: string,
  body?: unknown,
  options?: RequestOptions<Answer, Result> | null,
): Promise<Result> {
  return ajax(path, "PUT", body, options);
}

export function del<Answer = unknown>(
  path: string,
  onSuccess?: OnSuccess<Answer>,
  onFailure?: OnFailure,
): Promise<Answer | undefined> {
  return withCallbacks(ajax<Answer>(path, "DELETE"), onSuccess, onFailure);
}
