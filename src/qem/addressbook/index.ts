export { AddressBook, AddressBookEntry, AddressBookGroup } from "./address-book";
