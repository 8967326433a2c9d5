/** In the order in which they are listed. */
const ORIGINS = ["USER", "FACEBOOK", "ICS", "QEM"] as const;

interface UserEventRecord {
  readonly id: number;
  readonly origin: (typeof ORIGINS)[number];
  readonly originName?: string | null;
  /** Milliseconds since 1970. */
  readonly startDate: number;
  readonly endDate?: number | null;
  readonly description?: string | null;
  readonly highlighted?: boolean;
  readonly hasPicture?: boolean;
}

/** A date that the user wants to see in their calendars. */
export class UserEvent {
  static {
    nuvel.register(this, "qem.calendar.UserEvent");
  }

  constructor(private readonly record: UserEventRecord) {}

  static fromObject(record: UserEventRecord): UserEvent {
    return new UserEvent(record);
  }

  static fromObjects(records: readonly UserEventRecord[]): UserEvent[] {
    return records.map(UserEvent.fromObject);
  }

  getId(): number {
    return this.record.id;
  }

  getOrigin(): UserEventRecord["origin"] {
    return this.record.origin;
  }

  getOriginName(): string {
    return this.record.originName ?? "";
  }

  getStartDate(): number {
    return this.record.startDate;
  }

  getEndDate(): number | null {
    return this.record.endDate ?? null;
  }

  getDescription(): string {
    return this.record.description ?? "";
  }

  isHighlighted(): boolean {
    return this.record.highlighted ?? false;
  }

  hasPicture(): boolean {
    return this.record.hasPicture ?? false;
  }
}

type Key = (event: UserEvent) => number | string;

const start = (event: UserEvent) => event.getStartDate();
const end = (event: UserEvent) => event.getEndDate() ?? event.getStartDate();
const inAnyYear = (getTime: typeof start) => (event: UserEvent) =>
  new Date(getTime(event)).setFullYear(1970);

/** Description and id settle what the keys leave equal. */
function orderBy(...keys: Key[]): (a: UserEvent, b: UserEvent) => number {
  const all: Key[] = [...keys, (event) => event.getDescription(), (event) => event.getId()];
  return (a, b) => {
    for (const key of all) {
      const [x, y] = [key(a), key(b)];
      if (x !== y) return x < y ? -1 : 1;
    }
    return 0;
  };
}

export const UserEvents = {
  sortByOrigin: orderBy(
    (event) => ORIGINS.indexOf(event.getOrigin()),
    (event) => (event.getOrigin() === "QEM" ? event.getOriginName().toLowerCase() : ""),
    start,
    end,
  ),
  sortByDate: orderBy(inAnyYear(start), inAnyYear(end)),
  sortByEndDate: orderBy(inAnyYear(end), inAnyYear(start)),
  sortByHighlight: orderBy((event) => Number(event.isHighlighted()), start, end),
  sortByPicture: orderBy((event) => Number(event.hasPicture()), start, end),
};
