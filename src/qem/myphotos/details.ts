/** A record of the albums service. Its fields are read by the names that the server gives them. */
export class AlbumRecord<Fields extends object> {
  constructor(protected readonly fields: Fields) {}

  static fromObject<Fields, Result>(this: new (fields: Fields) => Result, fields: Fields): Result {
    return new this(fields);
  }

  static fromObjects<Fields, Result>(
    this: new (
      fields: Fields,
    ) => Result,
    list: readonly Fields[] | null | undefined,
  ): Result[] {
    return (list ?? []).map((fields) => new this(fields));
  }

  get<Name extends keyof Fields>(name: Name): Fields[Name] {
    return this.fields[name];
  }

  set<Name extends keyof Fields>(name: Name, value: Fields[Name]): this {
    this.fields[name] = value;
    return this;
  }

  toObject(): Fields {
    return { ...this.fields };
  }
}

export interface CommentFields {
  id: number;
  author: string;
  text: string;
  createTs: number;
}

export class Comment extends AlbumRecord<CommentFields> {
  static {
    nuvel.register(this, "qem.myphotos.Comment");
  }
}

/** What visitors may do with a shared album, by the name of the action. */
export type PermissionFields = Record<string, boolean>;

export class Permission extends AlbumRecord<PermissionFields> {
  static {
    nuvel.register(this, "qem.myphotos.Permission");
  }
}

/** How a shared album looks, by the name of the setting. */
export type CustomizationFields = Record<string, string>;

export class AlbumCustomization extends AlbumRecord<CustomizationFields> {
  static {
    nuvel.register(this, "qem.myphotos.AlbumCustomization");
  }
}

export interface RatingFields {
  average: number;
  count: number;
}

export class Rating extends AlbumRecord<RatingFields> {
  static {
    nuvel.register(this, "qem.myphotos.Rating");
  }
}
