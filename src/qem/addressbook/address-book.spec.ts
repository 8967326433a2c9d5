/*
 * Loads an address book from a prepared response and checks its sorting and its group filter.
 */
import "../testing/late";
import { expect, it } from "vitest";
import { addFault, useShop } from "../testing/shop";
import { AddressBook, AddressBookGroup } from ".";

useShop();

it("lists the contacts of a group by first name, last name and address", async () => {
  const book = new AddressBook();
  expect(() => book.getEntries()).toThrow("Entries not loaded yet");
  // Entry 3 precedes 2 by its address, and Bert comes last although Alt sorts before Zed. Group 4
  // matches both 4 and "4".
  const body = [
    { id: 1, firstName: "Bert", lastName: "Alt", groupId: 4 },
    { id: 2, firstName: "Anna", lastName: "Zed", email: "z@example.org", groupId: "4" },
    { id: 3, firstName: "Anna", lastName: "Zed", email: "a@example.org" },
  ];
  await addFault({ path: "qem/addressbook/entries", status: 200, body });
  await book.load();
  const ids = (group?: AddressBookGroup | null) =>
    book.getEntries(group).map((each) => each.getId());
  expect([ids(), ids(new AddressBookGroup(4)), ids(null)]).toEqual([[3, 2, 1], [2, 1], [3]]);
});
