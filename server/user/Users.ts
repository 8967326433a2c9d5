/*
 * Keeps customer accounts with their address books and checks what clients send before it is
 * stored. A stored account isn't altered in place: a method reads it, builds a changed copy and
 * puts that back whole under the same id. Two ids in the account point into its address list, so
 * whatever changes the list must keep both pointing at entries. `save` lets an e-mail address
 * belong to one account with a password, while accounts made for one order may share it.
 */
import { randomInt, randomUUID } from "node:crypto";
import type { AddressRecord, UserRecord } from "../../src/qem/records/account";
import type { CheckoutOptionsRecord } from "../../src/qem/records/checkout";
import { isRecord } from "../http/Call";
import { badRequest, Failure, type FieldError, invalid, notFound } from "../http/Failure";
import { sampleCustomer } from "../shop/sampleCustomer";
import type { Records } from "../storage/Records";
import { problemsOf, readAddress, textOf } from "./addresses";
import { hashPassword, isPassword } from "./passwords";

export interface StoredUser {
  readonly id: string;
  readonly email: string;
  /** Salted hash; null for an account that was made for one order and can't log in again. */
  readonly password: string | null;
  readonly salutation: string;
  readonly firstname: string;
  readonly lastname: string;
  /** Newest first, the billing address among them. */
  readonly addresses: readonly AddressRecord[];
  /**
   * Has to be the id of an entry in `addresses`, as does `shippingId`; `addressOf` throws
   * otherwise.
   */
  readonly billingId: number;
  /** The same as `billingId` unless orders go elsewhere. */
  readonly shippingId: number;
  readonly acceptTracking: boolean;
  readonly options: CheckoutOptionsRecord;
}

const MINIMUM_PASSWORD = 8;

/** Unlike those of any other customer: clients tell by it whose address they have. */
const newAddressId = () => randomInt(1, 2 ** 47);

/** Checked for unknown names, so that the time of the answer doesn't tell them from wrong passwords. */
const nobody = hashPassword(randomUUID());

export class Users {
  constructor(private readonly records: Records<StoredUser>) {}

  async addSampleCustomer(): Promise<void> {
    // Makes the call repeatable: a second one finds the account and adds nothing.
    if (this.#withPassword(sampleCustomer.email)) return;
    const { email, password, salutation, firstName, lastName } = sampleCustomer;
    await this.save(null, {
      email,
      salutation,
      firstname: firstName,
      lastname: lastName,
      address: sampleCustomer,
      password: { newPassword: password, confirmPassword: password },
    });
  }

  get(id: string): StoredUser {
    const user = this.records.get(id);
    if (!user) throw notFound("Ce compte n’existe plus.");
    return user;
  }

  isOneOrderUser(id: string | null): boolean {
    // An unknown id gives false, since the password of a missing record is undefined and not null.
    return id !== null && this.records.get(id)?.password === null;
  }

  async logIn(login: string, password: string): Promise<StoredUser> {
    const user = this.#withPassword(login);
    const right = await isPassword(password, user?.password ?? (await nobody));
    // Both cases get the same failure, so the message doesn't tell whether the account exists.
    if (!user || !right) {
      throw new Failure(401, "LOGIN", "L’adresse e-mail ou le mot de passe est incorrect.");
    }
    return user;
  }

  /** Saves the account of `id`, or registers a new one without. */
  async save(id: string | null, given: Readonly<Record<string, unknown>>): Promise<StoredUser> {
    const password = isRecord(given["password"]) ? given["password"] : {};
    // An empty password means that none was given: an existing account keeps its hash, and a new
    // one becomes an account for one order.
    const newPassword = typeof password["newPassword"] === "string" ? password["newPassword"] : "";
    // First of all: between the checks and the saving nothing may wait, or an address is taken twice.
    const hash = newPassword === "" ? null : await hashPassword(newPassword);
    const old = id === null ? undefined : this.get(id);
    const email = textOf(given["plainEmail"]) || textOf(given["email"]);
    // The billing address keeps its id when an account is saved again, so the new version takes
    // the place of the old one below.
    const address = readAddress(given["address"], old?.billingId ?? newAddressId());

    // Only a name is demanded here, besides a postal code that fits the country if there is one.
    // The prefix leads clients to the field within the nested address.
    const problems: FieldError[] = problemsOf(address, false).map(({ field, message }) => ({
      field: `address.${field}`,
      message,
    }));
    if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) {
      problems.push({ field: "email", message: "Veuillez indiquer une adresse e-mail valable." });
    }
    // A missing confirmation counts as empty, so saving without any password passes.
    const confirmed = (password["confirmPassword"] ?? "") === newPassword;
    if (newPassword !== "" && newPassword.length < MINIMUM_PASSWORD) {
      const message = `Le mot de passe doit contenir au moins ${MINIMUM_PASSWORD} caractères.`;
      problems.push({ field: "password.newPassword", message });
    } else if (!confirmed) {
      const message = "Les deux mots de passe sont différents.";
      problems.push({ field: "password.confirmPassword", message });
    }
    const other = this.#withPassword(email);
    // A clash matters only if this account has a password or gets one now. An order without
    // registration may therefore use the e-mail address of a registered customer.
    if (other && other.id !== id && (newPassword !== "" || old?.password)) {
      const message = "Un compte existe déjà avec cette adresse e-mail.";
      problems.push({ field: "email", message });
    }
    // Problems are collected up to here, so that the client gets them all in one answer.
    if (problems.length > 0) throw invalid(...problems);

    // The billing address moves to the front and its former version is dropped: with billing id 7,
    // a list of 9 and 7 becomes the new 7, then 9. Of `shippingAddress` only its presence counts:
    // without it orders go to the billing address, with it the earlier choice stays. Earlier
    // options win over the defaults, but the two consents come from this request alone, so leaving
    // one out withdraws it.
    const user: StoredUser = {
      id: id ?? randomUUID(),
      email,
      password: hash ?? old?.password ?? null,
      salutation: textOf(given["salutation"]),
      firstname: textOf(given["firstname"]),
      lastname: textOf(given["lastname"]),
      addresses: [address, ...(old?.addresses ?? []).filter(({ id }) => id !== address.id)],
      billingId: address.id,
      shippingId: given["shippingAddress"] ? (old?.shippingId ?? address.id) : address.id,
      acceptTracking: old?.acceptTracking ?? false,
      options: {
        imageEnhancement: true,
        intoAlbum: false,
        ...old?.options,
        acceptNewsletters: given["acceptNewsletter"] === true,
        acceptPromotion: given["acceptPromotion"] === true,
      },
    };
    await this.records.put(user.id, user);
    return user;
  }

  async change(id: string, changes: Partial<StoredUser>): Promise<void> {
    // The merge is shallow: `addresses` or `options` must be given whole, or their other content
    // is lost. An unknown id fails in `get` before anything is written.
    await this.records.put(id, { ...this.get(id), ...changes });
  }

  billingAddress(id: string): AddressRecord {
    const user = this.get(id);
    return addressOf(user, user.billingId);
  }

  shippingAddress(id: string): AddressRecord {
    const user = this.get(id);
    return addressOf(user, user.shippingId);
  }

  /** Accounts begin without a full address. */
  checkAddresses(id: string): void {
    checked(this.billingAddress(id));
    checked(this.shippingAddress(id));
  }

  async saveBillingAddress(id: string, given: unknown): Promise<AddressRecord> {
    const user = this.get(id);
    // The id comes from the account and not from the client, so this can replace no other entry.
    const address = checked(readAddress(given, user.billingId));
    await this.change(id, { addresses: replaced(user.addresses, address) });
    return address;
  }

  /** Orders go to the saved address from now on. One that was made from the billing address is a new one. */
  async saveShippingAddress(id: string, given: unknown): Promise<AddressRecord> {
    const user = this.get(id);
    // Address ids begin at 1, so 0 matches none; neither does the NaN that a missing id becomes.
    const givenId = isRecord(given) ? Number(given["id"]) : 0;
    const known = user.addresses.some((address) => address.id === givenId);
    const address = checked(
      readAddress(given, known && givenId !== user.billingId ? givenId : newAddressId()),
    );
    const addresses = replaced(user.addresses, address);
    await this.change(id, { addresses, shippingId: address.id });
    return address;
  }

  /**
   * Switching on keeps an address that already deviates, or else takes the first one that isn't
   * the billing address. With addresses 7 and 9 and billing id 7, on leads to 9 and off back to 7.
   * If there is only the billing address, switching on changes nothing.
   */
  async setDeviatingShipping(id: string, active: boolean): Promise<AddressRecord> {
    const { addresses, billingId, shippingId } = this.get(id);
    const other = addresses.find((address) => address.id !== billingId)?.id ?? billingId;
    const next = shippingId === billingId ? other : shippingId;
    await this.change(id, { shippingId: active ? next : billingId });
    return this.shippingAddress(id);
  }

  /** The address book, without the billing address. */
  addressBook(id: string): readonly AddressRecord[] {
    const { addresses, billingId } = this.get(id);
    return addresses.filter((address) => address.id !== billingId);
  }

  async deleteAddress(id: string, addressId: number): Promise<void> {
    const { addresses, billingId, shippingId } = this.get(id);
    if (addressId === billingId)
      throw badRequest("L’adresse de facturation ne peut être supprimée.");
    const left = addresses.filter((address) => address.id !== addressId);
    if (left.length === addresses.length) throw notFound("Cette adresse n’existe plus.");
    // Orders fall back to the billing address when their own is deleted, so `shippingId` doesn't
    // point at a missing entry.
    const next = shippingId === addressId ? billingId : shippingId;
    await this.change(id, { addresses: left, shippingId: next });
  }

  /**
   * Goes through the accounts one by one and ignores case and surrounding spaces. Accounts for one
   * order are passed over, which is why they can neither log in nor block an e-mail address.
   */
  #withPassword(login: string): StoredUser | undefined {
    const email = login.trim().toLowerCase();
    for (const user of this.records.values()) {
      if (user.password !== null && user.email.toLowerCase() === email) return user;
    }
    return undefined;
  }
}

/**
 * The account as clients get it. The hash stays behind, and a null shipping address means that
 * orders go to the billing address.
 */
export function recordOf(user: StoredUser): UserRecord {
  const deviating = user.shippingId !== user.billingId;
  return {
    id: user.id,
    email: user.email,
    plainEmail: user.email,
    active: 1,
    name: `${user.firstname} ${user.lastname}`.trim(),
    firstname: user.firstname,
    lastname: user.lastname,
    salutation: user.salutation,
    acceptNewsletter: user.options.acceptNewsletters,
    acceptPromotion: user.options.acceptPromotion,
    oneOrderUser: user.password === null,
    address: addressOf(user, user.billingId),
    shippingAddress: deviating ? addressOf(user, user.shippingId) : null,
    password: null,
  };
}

function addressOf(user: StoredUser, id: number): AddressRecord {
  const address = user.addresses.find((address) => address.id === id);
  // A plain error and no `Failure`: the stored account contradicts itself, which no input of the
  // client explains.
  if (!address) throw new Error(`The account ${user.id} has no address ${id}`);
  return address;
}

/**
 * Demands all that an order needs, and hands the address back so that calls can be nested.
 */
function checked(address: AddressRecord): AddressRecord {
  const problems = problemsOf(address, true);
  if (problems.length > 0) throw invalid(...problems);
  return address;
}

/** In its old place, or in front when it is new. */
function replaced(
  addresses: readonly AddressRecord[],
  address: AddressRecord,
): readonly AddressRecord[] {
  const place = addresses.findIndex(({ id }) => id === address.id);
  // `with` returns a copy, so the list of the stored account stays as it is.
  return place < 0 ? [address, ...addresses] : addresses.with(place, address);
}
