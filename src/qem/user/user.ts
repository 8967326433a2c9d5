import { register } from "@/nuvel/core/registry";
import type { UserRecord } from "../records/account";
import { UserAddress } from "./address";

type PasswordRecord = NonNullable<UserRecord["password"]>;

/** A change of the password, sent along with the account. */
export class UserPassword {
  static {
    register(this, "qem.user.UserPassword");
  }

  constructor(
    public newPassword: string,
    public confirmPassword: string,
  ) {}

  toObject(): PasswordRecord {
    return { newPassword: this.newPassword, confirmPassword: this.confirmPassword };
  }

  /** A missing text reads "null", which callers know from the passwords of older servers. */
  static fromObject(record: Partial<PasswordRecord>): UserPassword {
    const { newPassword = null, confirmPassword = null } = record;
    return new UserPassword(String(newPassword), String(confirmPassword));
  }

  static fromObjects(records: readonly Partial<PasswordRecord>[]): UserPassword[] {
    return records.map(UserPassword.fromObject);
  }
}

/** A customer's account. Forms write into its fields. */
export class User {
  static {
    register(this, "qem.user.User");
  }

  externalUserHandleId: string | null;

  constructor(
    public id: string,
    public email: string,
    /** What the forms show and edit. */
    public plainEmail: string,
    public active: number,
    public name: string,
    public firstname: string,
    public lastname: string,
    public salutation: string | null,
    public acceptNewsletter: boolean,
    public acceptPromotion: boolean,
    /** Made for one order, without a password. */
    public oneOrderUser: boolean,
    /** For billing, and for shipping when there is no other. */
    public address: UserAddress,
    public shippingAddress: UserAddress | null,
    public password: UserPassword | null,
    externalUserHandleId?: string | number | null,
  ) {
    this.externalUserHandleId = externalUserHandleId == null ? null : String(externalUserHandleId);
  }

  /** The customer's name in the operator's own shop, where there is one. */
  getExternalUserHandleId(): string | null {
    return this.externalUserHandleId;
  }

  toObject(): object {
    return {
      id: this.id,
      email: this.email,
      plainEmail: this.plainEmail,
      active: this.active,
      name: this.name,
      firstname: this.firstname,
      lastname: this.lastname,
      salutation: this.salutation,
      acceptNewsletter: this.acceptNewsletter,
      acceptPromotion: this.acceptPromotion,
      oneOrderUser: this.oneOrderUser,
      address: this.address,
      shippingAddress: this.shippingAddress,
      password: this.password,
    };
  }

  static fromObject(record: UserRecord): User {
    const { address, shippingAddress, password } = record;
    const text = (value: unknown) => String(value ?? "");
    return new User(
      text(record.id),
      text(record.email),
      text(record.plainEmail),
      Number(record.active),
      text(record.name),
      text(record.firstname),
      text(record.lastname),
      text(record.salutation),
      Boolean(record.acceptNewsletter),
      Boolean(record.acceptPromotion),
      Boolean(record.oneOrderUser),
      UserAddress.fromObject(address),
      shippingAddress && UserAddress.fromObject(shippingAddress),
      password && UserPassword.fromObject(password),
      record.externalUserHandleId,
    );
  }

  static fromObjects(records: readonly UserRecord[]): User[] {
    return records.map(User.fromObject);
  }
}
