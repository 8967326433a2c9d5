export { Country, UserAddress } from "./address";
export { UserAddressService, userAddressService } from "./address-service";
export { UserPreferencesService, userPreferencesService } from "./preferences-service";
export { User, UserPassword } from "./user";
export { UserService, userService } from "./user-service";
