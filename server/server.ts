import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import { type AddressInfo, isIP } from "node:net";
import { ServerErrorType } from "../src/qem/records/session";
import { resolveDevicePath } from "./device/routes";
import { type Answer, empty, json } from "./http/Answer";
import { Call } from "./http/Call";
import { badRequest, Failure } from "./http/Failure";
import { answerOf, delayOf, type Fault, Faults, readFault } from "./http/Faults";
import { Repeats } from "./http/Repeats";
import { send } from "./http/send";
import { Platform, type PlatformOptions } from "./Platform";
import { sampleCustomer } from "./shop/sampleCustomer";

const FAULTS = "test/faults";

export interface ServerOptions extends PlatformOptions {
  /** 0 takes a free one. Saved designs hold absolute URLs, so a data folder wants to keep its port. */
  readonly port?: number;
}

export interface RunningServer {
  /** With a slash at its end. */
  readonly url: string;
  /** How to log in, in words. */
  readonly account: string;
  /** Failures that tests ask for; over HTTP under "test/faults". */
  readonly faults: { add(fault: Fault): void; clear(): void };
  /** Cuts all connections, forgets everything in memory and starts again from the data folder. */
  restart(): Promise<void>;
  close(): Promise<void>;
}

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const faults = new Faults();
  /** Requests that are being carried out. */
  const running = new Set<Promise<void>>();

  const listen = (port: number): Promise<Server> => {
    const server = createServer((request, response) => {
      const work = answer(request, response).catch((error) => {
        console.error(`${request.method} ${request.url} got no answer:`, error);
        response.destroy();
      });
      running.add(work);
      work.finally(() => running.delete(work));
    });
    return new Promise((resolve, reject) => {
      server.once("error", reject);
      // For the local machine alone.
      server.listen(port, "127.0.0.1", () => resolve(server));
    });
  };

  const close = async () => {
    const closed = new Promise((resolve) => server.close(resolve));
    server.closeAllConnections();
    await closed;
    await Promise.all(running);
    await platform.settled();
  };

  const restart = async () => {
    await close();
    platform = await Platform.open(options);
    repeats = new Repeats();
    server = await listen(usedPort);
  };

  const answer = async (request: IncomingMessage, response: ServerResponse) => {
    const method = request.method ?? "GET";
    const url = request.url ?? "/";
    const start = url.indexOf("?") < 0 ? url.length : url.indexOf("?");
    // Clients join URLs that end with a slash and paths that begin with one.
    const asked = url
      .slice(0, start)
      .replace(/^\/+/, "")
      .replace(/\/{2,}/g, "/");
    const path = resolveDevicePath(asked, request.headers.host ?? "");
    const fault = path.startsWith(FAULTS) ? undefined : faults.take(method, path);
    if (fault?.delay) await delayOf(fault, response);
    if (fault?.restart) {
      // Not awaited: it waits for this very request to end.
      restart().catch((error) => console.error("The server could not start again:", error));
      return;
    }
    if (fault?.drop === "before") {
      request.socket.destroy();
      return;
    }
    const call = new Call(request, method, decode(path), new URLSearchParams(url.slice(start)));
    const faked = fault && answerOf(fault);
    const reply = faked ? { answer: faked, cookies: [] } : await repeats.replyTo(call, carryOut);
    if (fault?.drop === "after") request.socket.destroy();
    else await send(request, response, reply.answer, reply.cookies);
  };

  const carryOut = async (call: Call): Promise<Answer> => {
    try {
      checkHost(call);
      checkOrigin(call);
      if (options.forTests && call.path === FAULTS) return await changeFaults(call, faults);
      return await platform.answer(call);
    } catch (error) {
      if (error instanceof Failure) return error.toAnswer();
      if (call.request.errored) return empty; // The client has gone: nobody is there to read it.
      if ((error as NodeJS.ErrnoException).code === "ENAMETOOLONG") {
        return badRequest("A name in this address is too long").toAnswer();
      }
      console.error(`${call.method} ${call.path} failed:`, error);
      const message = "Une erreur inattendue s’est produite sur le serveur.";
      return json({ error: { type: ServerErrorType.UNEXPECTED, message } }, 500);
    }
  };

  let platform = await Platform.open(options);
  let repeats = new Repeats();
  let server = await listen(options.port ?? 0);
  const usedPort = (server.address() as AddressInfo).port;
  const url = `http://localhost:${usedPort}/`;
  const account = `Sample account: ${sampleCustomer.email}, password ${sampleCustomer.password}`;
  return { url, account, faults, restart, close };
}

/** Another site can point its own name at this machine, and would then be of one origin with the shop. */
function checkHost(call: Call): void {
  const name = call.host.replace(/:\d+$/, "").replace(/^\[|\]$/g, "");
  if (/(^|\.)localhost$/.test(name) || isIP(name)) return;
  throw new Failure(421, "FOREIGN_HOST", `This server doesn't answer for ${name}`);
}

/**
 * Pages of other sites may link to this one and show its pictures, but change nothing. Browsers name the page's
 * origin with each request that could; the containers' own programs name none.
 */
function checkOrigin({ method, host, request }: Call): void {
  const { origin } = request.headers;
  if (["GET", "HEAD"].includes(method) || !origin) return;
  if (origin.replace(/^https?:\/\//, "") === host) return;
  throw new Failure(403, "FOREIGN_ORIGIN", `Pages of ${origin} may change nothing here`);
}

/** A path with damaged escapes names nothing that there is. */
function decode(path: string): string {
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}

/** POST adds the fault in its body, DELETE takes all away. */
async function changeFaults(call: Call, faults: Faults): Promise<Answer> {
  if (call.method === "POST") faults.add(readFault(await call.json()));
  else if (call.method === "DELETE") faults.clear();
  else throw badRequest(`${call.method} ${FAULTS} is not served`);
  return empty;
}
