import { promiseCallbacks } from "@/nuvel/core/async/cancelable-promise";
import { config } from "@/nuvel/core/config";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import { getLocale } from "@/nuvel/core/text/messages";
import type { SessionStateRecord } from "../records/session";
import { get, type OnFailure, type OnSuccess } from "./ajax";
import { csrf } from "./csrf";
import { paths } from "./paths";

/** Milliseconds. A timer with a longer one fires at once. */
const LONGEST_DELAY = 2 ** 31 - 1;

/** The platform server's session, as far as this client knows it. */
export class Session {
  static {
    register(this, "qem.core.Session");
  }

  /** Prices belong to a session. The catalogue, which holds them, sets this. */
  renewPrices: () => Promise<unknown> = async () => undefined;

  private state: SessionStateRecord | null = null;
  private opened = false;
  private updatingPromise: Promise<this> | null = null;
  private keepAliveTimer: ReturnType<typeof setInterval> | null = null;
  private isChangingCustomer = false;

  async open(): Promise<this> {
    await this.update();
    this.opened = true;
    return this;
  }

  isOpen(): boolean {
    return this.opened;
  }

  /**
   * Triggered when the session has passed from one customer to another, or to nobody. That may have happened in another
   * window, and shows with the next update.
   */
  onClientChanged(): ListenerList<void> {
    return listOf(this, "onClientChanged");
  }

  /** Asks the server for the state again; calls made meanwhile share one request. */
  update(onSuccess?: OnSuccess<this>, onFailure?: OnFailure): Promise<this> {
    return promiseCallbacks(
      this.updatingPromise ?? this.share(this.readState()),
      onSuccess,
      onFailure,
    );
  }

  /**
   * For the request that logs a customer in or out. It meets no state request on its way: with the cookie of
   * before, that would begin another session. Whoever asks meanwhile gets the state after it. Where that doesn't
   * come, what the server has done still counts.
   */
  async changeCustomer<T>(request: () => Promise<T>, isLoggedIn: boolean): Promise<T> {
    while (this.updatingPromise) await this.updatingPromise.catch(() => undefined);
    this.isChangingCustomer = true;
    const change = request().finally(() => {
      this.isChangingCustomer = false;
    });
    const readState = () => this.readState();
    const state = this.share(change.then(readState, readState));
    state.catch(() => undefined);
    const result = await change;
    try {
      await state;
    } catch (error) {
      console.warn("Unable to read the session after the customer changed:", error);
      if (this.state) this.state = { ...this.state, authenticated: isLoggedIn };
    }
    return result;
  }

  /** Updates wait for a login that is on its way, which may be the very request that needs the token. */
  renewToken(): Promise<this> {
    return this.isChangingCustomer ? this.readState() : this.update();
  }

  private share(state: Promise<this>): Promise<this> {
    this.updatingPromise = state.finally(() => {
      this.updatingPromise = null;
    });
    return this.updatingPromise;
  }

  isAuthenticated(): boolean {
    return this.state?.authenticated ?? false;
  }

  isOneOrderUser(): boolean {
    return this.state?.oneOrderUser ?? false;
  }

  getClientId(): string {
    return this.state?.clientId ?? "";
  }

  getOperatorId(): string {
    return this.state?.opId ?? "";
  }

  getCsrfHeaderName(): string | null {
    return csrf.headerName;
  }

  getCsrfToken(): string | null {
    return csrf.token;
  }

  /** Asks for the state twice within the time after which the server would end the session. */
  enableKeepAlive(): void {
    if (this.keepAliveTimer !== null || !this.state) return;
    const seconds = this.state.maxInactiveInterval / 2;
    if (!(seconds > 0)) return;
    this.keepAliveTimer = setInterval(
      () => {
        this.update().catch((error) => console.warn("Unable to keep the session alive:", error));
      },
      Math.min(seconds * 1000, LONGEST_DELAY),
    );
  }

  /** The catalogue belongs to the session: a new session brings its own. */
  async refreshPortfolio(): Promise<void> {
    await this.update();
  }

  private async readState(): Promise<this> {
    const previous = this.state;
    this.state = await get<SessionStateRecord>(paths.session.state + getClientQuery());
    const { id, clientId, csrfHeaderName, csrfToken } = this.state;
    csrf.headerName = csrfHeaderName || null;
    csrf.token = csrfToken || null;
    if (previous && previous.clientId !== clientId) this.onClientChanged().trigger();
    if (previous?.id && previous.id !== id) {
      console.log(`session switch is detected: oldSessionId=${previous.id} newSessionId=${id}`);
      await this.renewPrices().catch((error) => {
        console.warn("Unable to ask for the prices of the new session:", error);
      });
    }
    return this;
  }
}

function getClientQuery(): string {
  const platform = config.getOptString("qem.platform.id");
  const device = config.getOptString("qem.device.id");
  const version = config.getOptString("qem.app.version");
  if (!platform || !device) return "";
  const locale = getLocale()?.replace("-", "_") ?? "";
  const query = `?platform=${platform}&device=${device}&locale=${locale}`;
  return version ? `${query}&version=${version}` : query;
}

export const session = new Session();
csrf.renew = () => session.renewToken();
