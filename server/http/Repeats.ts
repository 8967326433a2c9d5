import { REQUEST_ID } from "../../src/qem/records/session";
import { RecentBytes } from "../storage/RecentBytes";
import type { Answer } from "./Answer";
import type { Call } from "./Call";

export interface Reply {
  readonly answer: Answer;
  readonly cookies: readonly string[];
}

/**
 * Browsers repeat a request unasked when its connection breaks, and customers press again. One that has a name is
 * carried out once, and its repetition gets the answer that was lost.
 */
export class Repeats {
  readonly #running = new Map<string, Promise<Reply>>();
  /** As JSON. */
  readonly #given = new RecentBytes(64 * 1024 * 1024);

  async replyTo(call: Call, carryOut: (call: Call) => Promise<Answer>): Promise<Reply> {
    const reply = async () => ({ answer: await carryOut(call), cookies: call.cookiesToSet });
    const id = call.query.get(REQUEST_ID);
    if (call.method !== "POST" || !id) return await reply();
    // One whose connection broke on the way is never carried out, and has no answer for its repetition.
    const isWhole = await call.bytes().then(
      () => true,
      () => false,
    );
    if (!isWhole) return await reply();
    // The answer to a login opens the session: whoever has read the URL must not get it.
    const key = `${id} ${call.request.headers.cookie}`;
    const known = this.#given.get(key);
    if (known) return JSON.parse(new TextDecoder().decode(known));
    const running = this.#running.get(key) ?? reply();
    this.#running.set(key, running);
    try {
      const given = await running;
      // What was refused has changed nothing, and may be possible by now.
      if (given.answer.status < 400) this.#given.set(key, Buffer.from(JSON.stringify(given)));
      return given;
    } finally {
      this.#running.delete(key);
    }
  }
}
