import type { Call, Reply } from "./PlayedNetwork";

type CartItemRecord = ReturnType<qem.cart.CartItem["toObject"]>;

export interface PlayedSession {
  readonly id: string;
  readonly clientId: string;
  readonly userId: string | null;
}

interface PlayedCart {
  userId?: string;
  items: readonly CartItemRecord[];
  shipping: number | null;
  payment: number | null;
  orderId: string | null;
}

/** Of the next request whose path begins so: before or after the server has done its work, by a refusal, or with the session. */
export interface Failure {
  readonly path: string;
  readonly how: "lostBefore" | "lostAfter" | "502" | "504" | "refused" | "lostSession";
}

export type Route = (call: Call, id: string) => unknown;

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly type = "REFUSED",
  ) {
    super("Plus tard.");
  }
}

const PROXY_PAGE = "<h1>The server is silent</h1>";

/**
 * A small platform server inside the page, for one browser whose windows share a session. An account is there as soon as
 * somebody logs in. Features add their routes: a number that ends a path is its `id`.
 */
export class PlayedShop {
  private lastId = 0;
  session: PlayedSession = this.createSession();
  readonly carts = new Map<string, PlayedCart>();
  /** Of one piece, in euros. */
  price = 1;
  /** Of every customer. */
  street = "1";
  /** Each hits one request. */
  failures: Failure[] = [];
  private readonly given = new Map<string, Reply>();

  readonly routes: Record<string, Route> = {
    "GET qem/session/state": () => ({
      ...this.session,
      authenticated: this.session.userId !== null,
      oneOrderUser: false,
      maxInactiveInterval: 0,
      opId: "mervale",
      csrfHeaderName: null,
      csrfToken: null,
    }),
    "POST qem/user/login": ({ body }) => {
      this.logIn(body.login);
      return this.describeUser();
    },
    "POST qem/user/logout": () => this.logOut(),
    "GET qem/user/current": () => this.describeUser(),
    "GET qem/user/billingAddress": () => this.describeUser().address,
    "GET qem/user/shippingAddress": () => this.describeUser().address,
    "GET qem/cart": () => ({ items: this.cart.items, shipping: null, payment: null }),
    "DELETE qem/cart": () => {
      Object.assign(this.cart, { items: [], shipping: null, payment: null, orderId: null });
    },
    "POST qem/cart/item": ({ body }) => {
      const item = { ...body, id: ++this.lastId };
      this.cart.items = [...this.cart.items, item];
      return item;
    },
    "PUT qem/cart/items": ({ body }, id) => {
      const item = { ...body, id: Number(id) };
      this.cart.items = this.cart.items.map((each) => (each.id === item.id ? item : each));
      return item;
    },
    "POST qem/cart/validate": () => [],
    "POST qem/cart/coupons": () => [],
    "POST qem/cart/options": () => null,
    "POST qem/cart/shipping": ({ body }) => {
      this.cart.shipping = body.id;
    },
    "POST qem/cart/payment": ({ body }) => {
      this.cart.payment = body.id;
    },
    "POST qem/cart/price": ({ body }) => ({
      totalPrice: this.addPrices(body.items),
      itemPrices: {},
      productPrices: {},
      taxComponents: [],
      deliveryPeriod: { minimum: 1, maximum: 2 },
      rejectedCoupons: [],
    }),
  };

  addPrices(items: readonly { readonly quantity: number }[]): number {
    return items.reduce((sum, { quantity }) => sum + quantity * this.price, 0);
  }

  createId(): string {
    return String(++this.lastId);
  }

  private createSession(): PlayedSession {
    return { id: `session-${this.createId()}`, clientId: this.createId(), userId: null };
  }

  /** The visitor's cart goes along, unless it is another customer's. */
  logIn(userId: string): void {
    const isOpen = (this.cart.userId ?? userId) === userId;
    const clientId = isOpen ? this.session.clientId : this.createId();
    this.session = { ...this.session, userId, clientId };
    this.cart.userId = userId;
  }

  logOut(): void {
    this.session = { ...this.session, userId: null, clientId: this.createId() };
  }

  loseSession(): void {
    this.session = this.createSession();
  }

  requireUser(): string {
    if (this.session.userId === null) throw new Refusal(401, "UNAUTHORIZED");
    return this.session.userId;
  }

  get cart(): PlayedCart {
    const { clientId } = this.session;
    const cart = this.carts.get(clientId) ?? {
      items: [],
      shipping: null,
      payment: null,
      orderId: null,
    };
    this.carts.set(clientId, cart);
    return cart;
  }

  private describeUser() {
    const id = this.requireUser();
    const [person = ""] = id.split(" ");
    const country = { id: "FR", title: "France" };
    const address = { id: person.charCodeAt(0), city: person, street: this.street, country };
    return { id, email: person, address, shippingAddress: null, password: null };
  }

  answer(call: Call): Reply {
    const place = this.failures.findIndex(({ path }) => call.path.startsWith(path));
    const [failure] = place < 0 ? [] : this.failures.splice(place, 1);
    if (failure?.how === "lostBefore") return { status: 0 };
    if (failure?.how === "lostSession") this.loseSession();
    if (failure?.how === "502") return { status: 502, body: PROXY_PAGE };
    if (failure?.how === "refused") {
      return { status: 200, body: { successful: false, orderId: null, error: "Plus tard." } };
    }
    const reply = this.carryOutOnce(call);
    if (failure?.how === "lostAfter") return { status: 0 };
    return failure?.how === "504" ? { status: 504, body: PROXY_PAGE } : reply;
  }

  private carryOutOnce(call: Call): Reply {
    const name = call.query.get("requestId");
    const known = name && this.given.get(name);
    if (known) return known;
    const reply = this.carryOut(call);
    if (name && reply.status < 400) this.given.set(name, reply);
    return reply;
  }

  private carryOut(call: Call): Reply {
    const [, path = "", id = ""] = /^(.*?)(?:\/(\d+))?$/.exec(call.path) ?? [];
    const route = this.routes[`${call.method} ${path}`];
    if (!route) throw new Error(`The played server has no ${call.method} ${call.path}`);
    try {
      return { status: 200, body: route(call, id) ?? null };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      const { status, type, message } = error;
      return { status, body: { error: { type, message } } };
    }
  }
}
