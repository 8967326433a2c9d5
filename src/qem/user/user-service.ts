import { register } from "@/nuvel/core/registry";
import { UUID } from "@/nuvel/core/uuid";
import { get, type OnFailure, type OnSuccess, post } from "../core/ajax";
import { paths } from "../core/paths";
import { session } from "../core/session";
import { userAddressService } from "./address-service";
import { processesSaveUserFailure, processLoginFailure } from "./failures";
import { User } from "./user";

type OnMessages = (messages: string[]) => void;

/** Logs customers in and out and keeps their accounts. */
export class UserService {
  static {
    register(this, "qem.user.UserService");
  }

  login(login: string, password: string, onSuccess: OnSuccess<User>, onFailure?: OnMessages): void {
    const options = { map: User.fromObject, once: UUID.randomUUID() };
    changeCustomer(() => post(paths.user.login, { login, password }, options), true).done(
      onSuccess,
      (error) => onFailure?.(processLoginFailure(error)),
    );
  }

  logout(onSuccess: () => void, onFailure?: OnFailure): void {
    changeCustomer(() => post(paths.user.logout), false).done(() => onSuccess(), onFailure);
  }

  loadUser(onSuccess: OnSuccess<User>, onFailure?: OnMessages): void {
    get(paths.user.current, { map: User.fromObject }).done(onSuccess, (error) =>
      onFailure?.(processLoginFailure(error)),
    );
  }

  /** Saves the account of the customer who is logged in, or registers a new one and logs it in. */
  saveUser(
    user: User,
    onSuccess: OnSuccess<User>,
    onFailure?: (reason: ReturnType<typeof processesSaveUserFailure>) => void,
  ): void {
    const options = { map: User.fromObject, once: UUID.randomUUID() };
    const save = () => post(paths.user.current, user, options);
    (session.isAuthenticated() ? save() : changeCustomer(save, true)).done(onSuccess, (error) =>
      onFailure?.(processesSaveUserFailure(error)),
    );
  }

  /** Resolves with the address to which the reminder went. */
  lostPassword(login: string): Promise<string> {
    return post(paths.user.lostPassword, { login });
  }
}

/** The session is then somebody else's: screens ask it who is logged in. */
function changeCustomer<T>(request: () => Promise<T>, isLoggedIn: boolean): Promise<T> {
  return session.changeCustomer(async () => {
    const result = await request();
    userAddressService.clear();
    return result;
  }, isLoggedIn);
}

export const userService = new UserService();
