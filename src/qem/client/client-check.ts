import { config } from "@/nuvel/core/config";
import { cookies } from "@/nuvel/core/cookies";
import { ConfigurationError } from "@/nuvel/core/errors";
import "@/nuvel/core/async/promise-done";
import { register } from "@/nuvel/core/registry";
import { get as getFromServer } from "../core/ajax";
import { CheckDialog } from "./check-dialog";
import { type Client, get } from "./client";

/** Thirty days in minutes. */
const LAST_CLIENT_EXPIRY = 43_200;

export interface ClientCheckOptions {
  /** Kinds, the preferred first; the settings name them when absent. */
  readonly clients?: readonly string[];
  /** The kind to take without asking; the settings may name it when absent. */
  readonly enforcedClient?: string | null;
  readonly needCanvas2D?: boolean;
}

/** Decides which client runs the editors, and asks the user where the choice is theirs. */
export class ClientCheck {
  static {
    register(this, "qem.client.ClientCheck");
  }

  static readonly INSTALLING_CLIENT_COOKIE = "qem.client.installing";
  static readonly CURRENT_CLIENT_COOKIE = "qem.client.current";
  static readonly LAST_CLIENT_COOKIE = "qem.client.last";

  private readonly enforcedClient: Client | null;
  private readonly clients: readonly Client[];
  private readonly needCanvas2D: boolean;
  private running = false;
  private dialog: CheckDialog | null = null;
  /** Null until it was loaded; without any the user is not asked. */
  private markup: string | null = null;

  constructor(
    private readonly callback: (client: Client) => void,
    options: ClientCheckOptions = {},
  ) {
    const { clients, enforcedClient, needCanvas2D = false } = options;
    const kinds = clients ?? config.getStrings("qem.clientCheck.clients", ["HTML"]);
    const enforced = enforcedClient ?? config.getOptString("qem.clientCheck.client");
    this.clients = kinds.flatMap((kind) => get(kind) ?? []);
    this.enforcedClient = enforced ? get(enforced) : null;
    this.needCanvas2D = needCanvas2D;
  }

  /** With `force` the user may choose again. */
  check(force = false): void {
    if (this.enforcedClient) {
      this.callback(this.enforcedClient);
      return;
    }
    if (this.clients.length === 0) {
      throw new ConfigurationError("No clients enabled in configuration");
    }
    const installing = this.findByCookie(ClientCheck.INSTALLING_CLIENT_COOKIE);
    if (installing) {
      this.continueInstallation(installing);
      return;
    }
    const known = force
      ? null
      : (this.findByCookie(ClientCheck.CURRENT_CLIENT_COOKIE) ??
        this.findByCookie(ClientCheck.LAST_CLIENT_COOKIE));
    if (known) this.installationFinished(known);
    else this.openDialog().done();
  }

  private findByCookie(name: string): Client | null {
    const kind = cookies.get(name);
    return this.clients.find((client) => client.getType() === kind) ?? null;
  }

  /** The page was left or reloaded for the installation: has it worked? */
  private continueInstallation(client: Client): void {
    client.reset();
    client.check((available) => {
      if (available) {
        this.installationFinished(client);
        return;
      }
      cookies.remove(ClientCheck.INSTALLING_CLIENT_COOKIE, { path: "/" });
      this.openDialog().done();
    }, this.needCanvas2D);
  }

  /** The client can run now: remembers it and passes it on. */
  installationFinished(client: Client): void {
    const { INSTALLING_CLIENT_COOKIE, CURRENT_CLIENT_COOKIE, LAST_CLIENT_COOKIE } = ClientCheck;
    const expires = config.getInt("qem.clientCheck.lastClientExpiry", LAST_CLIENT_EXPIRY);
    cookies.remove(INSTALLING_CLIENT_COOKIE, { path: "/" });
    cookies.set(CURRENT_CLIENT_COOKIE, client.getType(), { path: "/" });
    cookies.set(LAST_CLIENT_COOKIE, client.getType(), { path: "/", expires });
    this.callback(client);
  }

  private async openDialog(): Promise<void> {
    this.markup ??= await loadMarkup();
    if (this.markup && !this.dialog) {
      this.dialog = new CheckDialog(this.markup, this.clients);
      this.dialog.onRetry().add(this.runChecks, this);
      this.dialog.onChoose().add(this.choose, this);
      this.dialog.onCancel().add(this.cancel, this);
    }
    this.dialog?.open();
    this.runChecks();
  }

  private cancel(): void {
    this.running = false;
    this.dialog?.destroy();
    this.dialog = null;
  }

  private choose(client: Client): void {
    this.cancel();
    this.installationFinished(client);
  }

  private runChecks(): void {
    this.running = true;
    this.dialog?.showStart();
    for (const client of this.clients) client.reset();
    for (const client of this.clients) {
      client.check((available) => {
        if (!this.running) return;
        this.dialog?.showResult(client, available);
        if (this.clients.every((other) => other.isChecked())) this.finishChecks();
      }, this.needCanvas2D);
    }
  }

  /** Chooses by itself where nothing is left to choose. */
  private finishChecks(): void {
    this.running = false;
    this.dialog?.showEnd();
    const available = this.clients.filter((client) => client.isAvailable());
    const comfort = available.find((client) => client.isComfort());
    const standard = available.find((client) => !client.isComfort());
    const isStandardEnabled = this.clients.some((client) => !client.isComfort());
    if (standard && !comfort) this.choose(standard);
    else if (comfort && !isStandardEnabled) this.choose(comfort);
    else if (!this.dialog && available[0]) this.choose(available[0]);
  }
}

async function loadMarkup(): Promise<string> {
  const url = config.getString("qem.clientCheck.dialogUrl", "");
  return url ? getFromServer<string>(url, { dataType: "text", cache: true }) : "";
}
