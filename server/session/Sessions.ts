import { createHash, createHmac, randomBytes, randomUUID, timingSafeEqual } from "node:crypto";
import { isDeepStrictEqual } from "node:util";
import type { SessionStateRecord } from "../../src/qem/records/session";
import type { Call } from "../http/Call";
import { Failure, unauthorized } from "../http/Failure";
import type { Records } from "../storage/Records";

export interface Session {
  readonly id: string;
  /** Hash of the cookie's value: whoever can read the files can't take a session over. */
  readonly key: string;
  readonly clientId: string;
  readonly csrfToken: string;
  readonly userId: string | null;
  readonly locale: string;
  /** Where the customer wants to pick an order up. */
  readonly shopLocationId: string | null;
  /** Whose albums the online storage shows. */
  readonly albumAccount: string | null;
}

/** Whoever uses the browser next finds nothing of the customer before. */
const nobody = { userId: null, shopLocationId: null, albumAccount: null };

const CSRF_HEADER = "X-CSRF-Token";

/** Milliseconds for which requests that left before a login may still come with the old cookie. */
const STRAGGLER_TIME = 5000;

const createSecret = () => randomBytes(32).toString("base64url");

const isSecret = (text: string) => /^[\w-]{43}$/.test(text);

const hash = (text: string) => createHash("sha256").update(text).digest("hex");

/** Most visitors only look: what there is to know of their session follows from its cookie. */
function emptySession(secret: string): Session {
  const derive = (name: string) => createHmac("sha256", secret).update(name).digest("hex");
  return {
    id: derive("id"),
    key: hash(secret),
    clientId: derive("client"),
    csrfToken: derive("token"),
    locale: "fr_FR",
    ...nobody,
  };
}

/** Keeps the sessions that hold anything, such as a login. */
export class Sessions {
  readonly #byKey = new Map<string, string>();
  readonly #justReplaced = new Set<string>();

  constructor(
    private readonly records: Records<Session>,
    private readonly operatorId: string,
    /** Whether the cart of a client id belongs to no customer. */
    private readonly isOpen: (clientId: string) => boolean,
  ) {
    for (const session of records.values()) this.#byKey.set(session.key, session.id);
  }

  find(call: Call): Session | undefined {
    const secret = call.cookie(cookieName(call)) ?? "";
    if (!isSecret(secret)) return undefined;
    const known = this.records.get(this.#byKey.get(hash(secret)) ?? "");
    if (known) return known;
    // After a login its session has another cookie, and its cart an owner.
    const session = emptySession(secret);
    return this.records.get(session.id) || !this.isOpen(session.clientId) ? undefined : session;
  }

  /** The caller's session; a new one when its cookie names none. */
  async of(call: Call): Promise<Session> {
    const known = this.find(call);
    if (known) return known;
    const secret = createSecret();
    // The answer to a straggler must not push the cookie of the login out.
    const isStraggler = this.#justReplaced.has(hash(call.cookie(cookieName(call)) ?? ""));
    if (!isStraggler) call.setCookie(cookieName(call), secret);
    return emptySession(secret);
  }

  /** Whoever knew the old cookie, or shared the cart, has no part in the login. */
  async logIn(call: Call, session: Session, userId: string, clientId: string): Promise<void> {
    const secret = createSecret();
    const isOther = session.userId !== null && session.userId !== userId;
    await this.change(session, { ...(isOther && nobody), key: hash(secret), userId, clientId });
    this.#byKey.delete(session.key);
    this.#justReplaced.add(session.key);
    setTimeout(() => this.#justReplaced.delete(session.key), STRAGGLER_TIME).unref();
    call.setCookie(cookieName(call), secret);
    await this.logOut((other) => other.clientId === clientId && other.userId !== userId);
  }

  /** The sessions go on with a new cart: the old one holds designs and pictures of the customer. */
  async logOut(isMeant: (session: Session) => boolean): Promise<void> {
    for (const session of [...this.records.values()].filter(isMeant)) {
      await this.change(session, { ...nobody, clientId: randomUUID() });
    }
  }

  /** Keeps id and CSRF token: a client that sees another id takes it for a new session. */
  async change(session: Session, changes: Partial<Session>): Promise<Session> {
    const old = this.records.get(session.id) ?? session;
    const changed = { ...old, ...changes };
    if (isDeepStrictEqual(changed, old)) return old;
    this.#byKey.set(changed.key, session.id);
    await this.records.put(session.id, changed);
    return changed;
  }

  async requireUser(call: Call): Promise<Session & { readonly userId: string }> {
    const session = await this.of(call);
    const { userId } = session;
    if (userId === null) throw unauthorized();
    return { ...session, userId };
  }

  /** Requests that change something prove that they come from a page that could read the session's state. */
  checkToken(call: Call): void {
    const given = Buffer.from(String(call.request.headers[CSRF_HEADER.toLowerCase()] ?? ""));
    const token = Buffer.from(this.find(call)?.csrfToken ?? "");
    if (token.length === 0 || given.length !== token.length || !timingSafeEqual(given, token)) {
      throw new Failure(
        403,
        "FORBIDDEN",
        `The header ${CSRF_HEADER} must carry the session's token`,
      );
    }
  }

  stateOf(session: Session, oneOrderUser: boolean): SessionStateRecord {
    return {
      id: session.id,
      clientId: session.clientId,
      authenticated: session.userId !== null,
      oneOrderUser,
      maxInactiveInterval: 1800,
      opId: this.operatorId,
      csrfHeaderName: CSRF_HEADER,
      csrfToken: session.csrfToken,
    };
  }
}

/** Browsers share cookies between the ports of a host; two servers must not log each other out. */
const cookieName = ({ host }: Call) => `session-${/:(\d+)$/.exec(host)?.[1] ?? 80}`;
