import { REQUEST_ID } from "../../src/qem/records/session";
import { RecentBytes } from "../storage/RecentBytes";
import type { Answer } from "./Answer";
import type { Call } from "./Call";

export interface Reply {
  readonly answer: Answer;
  readonly cookies: readonly string[];
}

/**
 * Browsers repeat a request unasked when its connection breaks. One that has a name is carried out once, and its
 * repetition gets the answer that was lost.
 */
export class Repeats {
  readonly #running = new Map<string, Promise<Reply>>();
  /** As JSON. */
  readonly #given = new RecentBytes(64 * 1024 * 1024);

  async replyTo(call: Call, carryOut: (call: Call) => Promise<Answer>): Promise<Reply> {
    const reply = async () => ({ answer: await carryOut(call), cookies: call.cookiesToSet });
    const id = call.query.get(REQUEST_ID);
    if (call.method !== "POST" || !id) return await reply();
    // The answer to a login opens the session: whoever has read the URL must not get it.
    const key = `${id} ${call.request.headers.cookie}`;
    const given = this.#given.get(key);
    if (given) return JSON.parse(new TextDecoder().decode(given));
    const running = this.#running.get(key) ?? reply();
    this.#running.set(key, running);
    try {
      this.#given.set(key, Buffer.from(JSON.stringify(await running)));
      return await running;
    } finally {
      this.#running.delete(key);
    }
  }
}
