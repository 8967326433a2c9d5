import { randomUUID } from "node:crypto";
import type {
  CartItemRecord,
  PriceCartItemRecord,
  PriceCartRecord,
} from "../../src/qem/records/cart";
import { notFound } from "../http/Failure";
import type { Files } from "../storage/Files";
import type { Records } from "../storage/Records";

export interface StoredItem extends PriceCartItemRecord {
  /** Name of the file with the whole item as the client sent it. */
  readonly content: string;
  /** Of the request that has added it. */
  readonly requestId?: string;
}

export interface StoredCart {
  readonly clientId: string;
  /** Who has logged in with it. From then on it is closed to everybody else. */
  readonly userId?: string;
  readonly items: readonly StoredItem[];
  readonly nextId: number;
  readonly options: Readonly<Record<string, unknown>>;
  readonly shipping: { readonly id: number } | null;
  readonly payment: { readonly id: number } | null;
  readonly couponCodes: readonly string[];
  /** The order that was started with what is in the cart, or was until a change. */
  readonly orderId: string | null;
}

const empty = {
  items: [],
  options: {},
  shipping: null,
  payment: null,
  couponCodes: [],
  orderId: null,
};

/** One cart for each client id. */
export class Carts {
  constructor(
    private readonly records: Records<StoredCart>,
    private readonly contents: Files,
  ) {}

  get(clientId: string): StoredCart {
    return this.records.get(clientId) ?? { clientId, nextId: 1, ...empty };
  }

  isOpenTo(clientId: string, userId: string | null): boolean {
    return (this.get(clientId).userId ?? userId) === userId;
  }

  async change(clientId: string, change: (cart: StoredCart) => Partial<StoredCart>): Promise<void> {
    const cart = this.get(clientId);
    await this.records.put(clientId, { ...cart, ...change(cart) });
  }

  /** Once for each request. Its repetition finds the item, also when this server was killed. */
  async addOnce(
    clientId: string,
    item: CartItemRecord,
    requestId: string | null,
  ): Promise<CartItemRecord> {
    const known = this.get(clientId).items.find((each) => each.requestId === requestId);
    if (requestId !== null && known) return await this.read(known);
    const [added = item] = await this.add(clientId, [item], () => false, requestId ?? undefined);
    return added;
  }

  /** Equal items stay apart: each gets an id of its own. Those that `isReplaced` names go in the same step. */
  async add(
    clientId: string,
    given: readonly CartItemRecord[],
    isReplaced: (item: StoredItem) => boolean,
    requestId?: string,
  ): Promise<readonly CartItemRecord[]> {
    const contents = await Promise.all(given.map((item) => this.#write(item)));
    const cart = this.get(clientId);
    const added = given.map((item, i) => ({ ...item, id: cart.nextId + i }));
    await this.change(clientId, ({ items, nextId }) => ({
      items: [
        ...items.filter((item) => !isReplaced(item)),
        ...added.map((item, i) => ({ ...entryOf(item, contents[i]!), requestId })),
      ],
      nextId: nextId + added.length,
    }));
    await this.#discard(cart, cart.items.filter(isReplaced));
    return added;
  }

  async replace(clientId: string, id: number, item: CartItemRecord): Promise<CartItemRecord> {
    const old = this.#entry(clientId, id);
    const { requestId } = old;
    const entry = { ...entryOf({ ...item, id }, await this.#write(item)), requestId };
    await this.change(clientId, ({ items }) => ({
      items: items.map((other) => (other.id === id ? entry : other)),
    }));
    await this.#discard(this.get(clientId), [old]);
    return { ...item, id };
  }

  async item(clientId: string, id: number): Promise<CartItemRecord> {
    return await this.read(this.#entry(clientId, id));
  }

  async read({ id, content }: StoredItem): Promise<CartItemRecord> {
    return { ...((await this.contents.readJson(content)) as CartItemRecord), id };
  }

  async clear(clientId: string): Promise<void> {
    const cart = this.get(clientId);
    await this.change(clientId, () => empty);
    await this.#discard(cart, cart.items);
  }

  async #write(item: CartItemRecord): Promise<string> {
    const name = randomUUID();
    await this.contents.write(name, JSON.stringify(item));
    return name;
  }

  /** An order that was made from the cart still refers to what was in it. */
  async #discard({ orderId }: StoredCart, items: readonly StoredItem[]): Promise<void> {
    if (orderId === null) for (const { content } of items) await this.contents.delete(content);
  }

  #entry(clientId: string, id: number): StoredItem {
    const entry = this.get(clientId).items.find((item) => item.id === id);
    if (!entry) throw notFound("Cet article n’est plus dans le panier.");
    return entry;
  }
}

function entryOf(item: CartItemRecord, content: string): StoredItem {
  const { id, productId, quantity, options } = item;
  return { id, productId, quantity, options, content };
}

export const idsOf = ({ items }: StoredCart): readonly number[] => items.map(({ id }) => id);

export function priceCartOf(cart: StoredCart): PriceCartRecord {
  const { items, options, couponCodes, shipping, payment } = cart;
  return { items, options, couponCodes, shipping, payment };
}
