import { UUID } from "@/nuvel/core/uuid";
import { NotFoundError, ServerException } from "./server-errors";

/** How something is sent to the server, which tells what it has made of it. */
interface Sending<Answer> {
  /** The request must carry the name, by which the server knows its repetition. */
  create(name: string): Promise<Answer>;
  /** Brings what the server has created already to the present state. */
  update(created: Answer): Promise<Answer>;
}

/**
 * Creates things on the server that must not be there twice, though an answer is lost: all tries for one source have
 * one name.
 */
export class Creations {
  /** Of those that were sent and are not yet known to be there as they should. */
  private names = new WeakMap<object, string>();

  async create<Answer>(source: object, sending: Sending<Answer>): Promise<Answer> {
    const earlier = this.names.get(source);
    const name = earlier ?? UUID.randomUUID();
    this.names.set(source, name);
    let created: Answer;
    try {
      created = await sending.create(name);
    } catch (error) {
      // The server's refusal tells that this try has done nothing, but not what an earlier one has. A proxy's page tells
      // no more than a lost connection.
      if (!earlier && error instanceof ServerException) this.names.delete(source);
      throw error;
    }
    if (earlier) {
      try {
        created = await sending.update(created);
      } catch (error) {
        // The next try must find again what is there.
        if (!(error instanceof NotFoundError)) throw error;
        // Somebody has deleted it since.
        this.names.delete(source);
        return this.create(source, sending);
      }
    }
    this.names.delete(source);
    return created;
  }

  /** For when all that was created is gone. */
  forget(): void {
    this.names = new WeakMap();
  }
}
