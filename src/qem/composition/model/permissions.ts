export const Operation = {
  MOVE: "MOVE",
  RESIZE: "RESIZE",
  ROTATE: "ROTATE",
  CROP: "CROP",
  TURN: "TURN",
  CHANGE_PICTURE: "CHANGE_PICTURE",
  ADD_PICTURES: "ADD_PICTURES",
  ADD_TEXTS: "ADD_TEXTS",
  ADD_CLIPARTS: "ADD_CLIPARTS",
  ADD_STATIC_SVG: "ADD_STATIC_SVG",
} as const;
export type Operation = (typeof Operation)[keyof typeof Operation];

/** Only what was set explicitly; everything else is allowed. */
export type PermissionsRecord = Readonly<Partial<Record<Operation, boolean>>>;

/** What the customer may do with a view, page, layer or element. */
export class Permissions extends nuvel.Object {
  constructor(private entries: PermissionsRecord = {}) {
    super();
  }

  static fromObject(record?: PermissionsRecord | null): Permissions {
    const stored = Object.values(Operation).filter((name) => typeof record?.[name] === "boolean");
    return new Permissions(Object.fromEntries(stored.map((name) => [name, record?.[name]])));
  }

  isAllowed(operation: Operation): boolean {
    return this.entries[operation] ?? true;
  }

  setAllowed(operation: Operation, isAllowed: boolean): this {
    return this.setExplicitPermissions({ ...this.entries, [operation]: isAllowed });
  }

  forbid(operation: Operation): this {
    return this.setAllowed(operation, false);
  }

  set(other: Permissions): this {
    return this.setExplicitPermissions(other.entries);
  }

  getExplicitPermissions(): PermissionsRecord {
    return this.entries;
  }

  setExplicitPermissions(entries: PermissionsRecord): this {
    if (nuvel.equals(entries, this.entries)) return this;
    this.entries = entries;
    return this.change();
  }

  clone(): Permissions {
    return new Permissions(this.entries);
  }

  toObject(): PermissionsRecord {
    return this.entries;
  }
}
