/**
 * Holds the contacts that the server sends, wrapped in objects that turn absent fields into empty
 * texts or null. A load has to finish before entries can be read. Reading filters by group and
 * sorts a new array, so a caller may reorder the result freely.
 */
type Id = number | string;

interface EntryRecord {
  readonly id: Id;
  readonly firstName?: string | null;
  readonly lastName?: string | null;
  readonly email?: string | null;
  readonly groupId?: Id | null;
}

export class AddressBookGroup {
  static {
    nuvel.register(this, "qem.addressbook.AddressBookGroup");
  }

  constructor(private readonly id: Id) {}

  static fromObject({ id }: { readonly id: Id }): AddressBookGroup {
    return new AddressBookGroup(id);
  }

  getId(): Id {
    return this.id;
  }
}

export class AddressBookEntry {
  static {
    nuvel.register(this, "qem.addressbook.AddressBookEntry");
  }

  constructor(private readonly record: EntryRecord) {}

  static fromObject(record: EntryRecord): AddressBookEntry {
    return new AddressBookEntry(record);
  }

  getId(): Id {
    return this.record.id;
  }

  getFirstName(): string {
    return this.record.firstName ?? "";
  }

  getLastName(): string {
    return this.record.lastName ?? "";
  }

  getEmail(): string {
    return this.record.email ?? "";
  }

  getGroupId(): Id | null {
    return this.record.groupId ?? null;
  }
}

/** The user's contacts. */
export class AddressBook {
  static {
    nuvel.register(this, "qem.addressbook.AddressBook");
  }

  /**
   * Null until a load has succeeded; a later load that fails leaves the earlier entries in place.
   */
  private entries: Map<Id, AddressBookEntry> | null = null;

  async load(): Promise<void> {
    const records = await qem.get<EntryRecord[]>("qem/addressbook/entries");
    // Of two records with the same id the later one wins, but 4 and "4" are different keys.
    this.entries = new Map(records.map((each) => [each.id, AddressBookEntry.fromObject(each)]));
  }

  /** All of them, those of a group, or with null those without a group. */
  getEntries(group?: AddressBookGroup | Id | null): AddressBookEntry[] {
    if (!this.entries) throw new nuvel.IllegalStateError("Entries not loaded yet");
    // Undefined lets everything through, while null matches entries without a group, as both sides
    // then compare as undefined. Ids are compared as text, so group 4 finds an entry with "4".
    const wanted = group instanceof AddressBookGroup ? group.getId() : group;
    return [...this.entries.values()]
      .filter(
        (entry) => wanted === undefined || entry.getGroupId()?.toString() === wanted?.toString(),
      )
      .sort(
        (a, b) =>
          compareTexts(a.getFirstName(), b.getFirstName()) ||
          compareTexts(a.getLastName(), b.getLastName()) ||
          compareTexts(a.getEmail(), b.getEmail()),
      );
  }
}

/** By character codes, so that the order is the same in every language. */
const compareTexts = (a: string, b: string): number => (a < b ? -1 : Number(a > b));
