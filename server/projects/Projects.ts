import { randomUUID } from "node:crypto";
import type { CartItemRecord } from "../../src/qem/records/cart";
import type { ProjectDescriptorRecord } from "../../src/qem/records/projects";
import { Failure, notFound } from "../http/Failure";
import type { Files } from "../storage/Files";
import type { Records } from "../storage/Records";

export interface StoredProject {
  readonly userId: string;
  readonly descriptor: ProjectDescriptorRecord;
  /** Name of the file with the design and its thumbnail. */
  readonly content: string;
}

export interface ProjectContent {
  readonly cartItem: CartItemRecord;
  readonly thumbnailDataUrl: string | null;
}

interface ContentFile {
  readonly name: string;
  readonly size: number;
}

/** The saved designs of logged-in customers. */
export class Projects {
  constructor(
    private readonly records: Records<StoredProject>,
    private readonly contents: Files,
  ) {}

  /** Newest first. */
  listOf(userId: string): readonly ProjectDescriptorRecord[] {
    return [...this.records.values()]
      .filter((project) => project.userId === userId)
      .map(({ descriptor }) => descriptor)
      .sort((a, b) => b.lastModified - a.lastModified);
  }

  /** Designs of other customers don't exist for this one. */
  get(userId: string, id: string): StoredProject {
    const project = this.records.get(id);
    if (project?.userId !== userId) throw notFound("Ce projet n’existe plus.");
    return project;
  }

  /**
   * For whoever changes a design. Somebody may have logged in from another window of the browser meanwhile: told that
   * the design doesn't exist, the client would store it in their account.
   */
  #own(userId: string, id: string): StoredProject {
    const owner = this.records.get(id)?.userId;
    if (owner === undefined || owner === userId) return this.get(userId, id);
    throw new Failure(
      403,
      "OTHER_ACCOUNT",
      "Ce projet se trouve dans un autre compte que celui qui est connecté. Reconnectez-vous à cet autre compte, ou enregistrez le projet ici sous un nouveau nom.",
    );
  }

  async content(userId: string, id: string): Promise<ProjectContent> {
    const { content } = this.get(userId, id);
    return (await this.contents.readJson(content)) as ProjectContent;
  }

  /** The request's id is the project's, too. So its repetition finds the project, also when this server was killed. */
  async create(
    userId: string,
    name: string,
    description: string,
    content: ProjectContent,
    requestId: string | null = null,
  ): Promise<ProjectDescriptorRecord> {
    const known = this.records.get(requestId ?? "");
    if (known?.userId === userId) return known.descriptor;
    const id = requestId && !known ? requestId : randomUUID();
    return await this.#put(userId, { id, name, description }, content, await this.#write(content));
  }

  async save(
    userId: string,
    id: string,
    content: ProjectContent,
  ): Promise<ProjectDescriptorRecord> {
    this.#own(userId, id);
    const file = await this.#write(content);
    // Read only now: the project may have been renamed, saved or deleted meanwhile.
    if (!this.records.get(id)) await this.contents.delete(file.name);
    const old = this.#own(userId, id);
    const descriptor = await this.#put(userId, old.descriptor, content, file);
    await this.contents.delete(old.content);
    return descriptor;
  }

  async describe(
    userId: string,
    id: string,
    texts: Partial<Pick<ProjectDescriptorRecord, "name" | "description">>,
  ): Promise<void> {
    const project = this.#own(userId, id);
    await this.records.put(id, { ...project, descriptor: { ...project.descriptor, ...texts } });
  }

  async delete(userId: string, id: string): Promise<void> {
    const { content } = this.#own(userId, id);
    await this.records.delete(id);
    await this.contents.delete(content);
  }

  async #write(content: ProjectContent): Promise<ContentFile> {
    const text = JSON.stringify(content);
    const name = randomUUID();
    await this.contents.write(name, text);
    return { name, size: Buffer.byteLength(text) };
  }

  async #put(
    userId: string,
    texts: Pick<ProjectDescriptorRecord, "id" | "name" | "description">,
    content: ProjectContent,
    file: ContentFile,
  ): Promise<ProjectDescriptorRecord> {
    const { productId, groupId, options } = content.cartItem;
    const descriptor: ProjectDescriptorRecord = {
      ...texts,
      productId,
      productGroupId: groupId ?? null,
      available: true,
      options,
      // Not before the moment of saving: a design that was changed later counts as unsaved.
      lastModified: Date.now(),
      expiration: -1,
      sizeInBytes: file.size,
    };
    await this.records.put(texts.id, { userId, descriptor, content: file.name });
    return descriptor;
  }
}
