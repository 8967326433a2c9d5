import { FatalError, IllegalArgumentError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { UUID } from "@/nuvel/core/uuid";
import { del, get, type OnFailure, type OnSuccess, post } from "../core/ajax";
import { paths } from "../core/paths";
import { Country, UserAddress } from "./address";
import { processesSaveFailure } from "./failures";

type OnSaveFailure = (reason: ReturnType<typeof processesSaveFailure>) => void;

/** The customer's address book, kept in step with the server's. */
export class UserAddressService {
  static {
    register(this, "qem.user.UserAddressService");
  }

  /** In the server's order, new ones first. */
  userAddresses: readonly UserAddress[] = [];
  addressesLoaded = false;

  /** Each address's place in the list, by its id. */
  get userAddressesIndex(): Readonly<Record<number, number>> {
    return Object.fromEntries(this.userAddresses.map((address, index) => [address.id, index]));
  }

  /** The next customer on this device must not see the addresses of the last. */
  clear(): void {
    this.userAddresses = [];
    this.addressesLoaded = false;
  }

  loadAddresses(onSuccess: () => void): void {
    if (this.addressesLoaded) {
      onSuccess();
      return;
    }
    get(paths.user.addresses, { map: UserAddress.fromObjects }).done(
      (addresses) => {
        this.userAddresses = addresses;
        this.addressesLoaded = true;
        onSuccess();
      },
      (error) => {
        throw new FatalError("Could not load user addresses", error);
      },
    );
  }

  deleteUserAddress(
    id: number,
    onSuccess?: OnSuccess<number>,
    onFailure?: OnSuccess<number>,
  ): void {
    del(
      paths.user.deleteAddress(id),
      () => {
        if (!this.userAddresses.some((address) => address.id === id)) {
          throw new IllegalArgumentError(`There is no user address with id '${id}'`);
        }
        this.userAddresses = this.userAddresses.filter((address) => address.id !== id);
        onSuccess?.(id);
      },
      () => onFailure?.(id),
    ).done();
  }

  saveUserAddress(
    address: UserAddress,
    onSuccess: OnSuccess<UserAddress>,
    onFailure?: OnSaveFailure,
  ): void {
    const once = UUID.randomUUID();
    post(paths.user.saveAddress, address, { map: UserAddress.fromObject, once }).done(
      (saved) => {
        this.keep(saved);
        onSuccess(saved);
      },
      (error) => onFailure?.(processesSaveFailure(error)),
    );
  }

  loadCountries(onSuccess: OnSuccess<Country[]>, onFailure?: OnFailure): void {
    get(paths.user.countries, { map: Country.fromObjects }).done(onSuccess, onFailure);
  }

  loadSalutations(onSuccess: OnSuccess<string[]>, onFailure?: OnFailure): void {
    get<string[]>(paths.user.salutations).done(onSuccess, onFailure);
  }

  loadUserShippingAddress(onSuccess: OnSuccess<UserAddress>, onFailure?: OnFailure): void {
    get(paths.user.shippingAddress, { map: UserAddress.fromObject }).done(onSuccess, onFailure);
  }

  getUserBillingAddress(onSuccess: OnSuccess<UserAddress>, onFailure?: OnFailure): void {
    get(paths.user.billingAddress, { map: UserAddress.fromObject }).done(onSuccess, onFailure);
  }

  saveUserBillingAddress(
    address: UserAddress,
    onSuccess: OnSuccess<UserAddress>,
    onFailure?: OnSaveFailure,
  ): void {
    post(
      paths.user.billingAddress,
      address,
      onSuccess,
      (error) => onFailure?.(processesSaveFailure(error)),
      UserAddress.fromObject,
    ).done();
  }

  /** Calls back with the address to which orders go from now on. */
  setDeviatingShippingAddressActive(
    active: boolean,
    onSuccess: OnSuccess<UserAddress>,
    onFailure?: OnFailure,
  ): void {
    const path = paths.user.deviatingShippingAddress;
    post(path, { active }, { map: UserAddress.fromObject }).done(onSuccess, onFailure);
  }

  private keep(saved: UserAddress): void {
    const place = this.userAddresses.findIndex((address) => address.id === saved.id);
    this.userAddresses =
      place < 0 ? [saved, ...this.userAddresses] : this.userAddresses.with(place, saved);
  }
}

export const userAddressService = new UserAddressService();
