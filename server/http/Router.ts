import type { Answer } from "./Answer";
import type { Call } from "./Call";

export type Handler = (call: Call) => Answer | Promise<Answer>;

interface Route {
  readonly method: string;
  readonly pattern: RegExp;
  readonly names: readonly string[];
  /** How much the pattern leaves open. */
  readonly looseness: number;
  readonly handler: Handler;
}

export interface Match {
  readonly handler: Handler;
  readonly params: Readonly<Record<string, string>>;
}

/**
 * Finds handlers by method and path. In a pattern ":name" stands for one segment and ":name*" for
 * one or more; a query is ignored. Of several matching routes the one that leaves the least open wins.
 */
export class Router {
  readonly #routes: Route[] = [];

  get(pattern: string, handler: Handler): void {
    this.add("GET", pattern, handler);
  }

  post(pattern: string, handler: Handler): void {
    this.add("POST", pattern, handler);
  }

  put(pattern: string, handler: Handler): void {
    this.add("PUT", pattern, handler);
  }

  delete(pattern: string, handler: Handler): void {
    this.add("DELETE", pattern, handler);
  }

  add(method: string, pattern: string, handler: Handler): void {
    const names: string[] = [];
    let looseness = 0;
    const path = pattern.replace(/^\/+/, "").replace(/\?.*$/, "");
    const source = path
      .split("/")
      .map((segment) => {
        const [, name, rest] = /^:(\w+)(\*?)$/.exec(segment) ?? [];
        if (name === undefined) return segment.replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
        names.push(name);
        looseness += rest ? 10 : 1;
        return rest ? "(.+)" : "([^/]+)";
      })
      .join("/");
    const route = { method, pattern: new RegExp(`^${source}$`), names, looseness, handler };
    const place = this.#routes.findIndex((other) => other.looseness > looseness);
    this.#routes.splice(place < 0 ? this.#routes.length : place, 0, route);
  }

  find(method: string, path: string): Match | undefined {
    for (const route of this.#routes) {
      if (route.method !== method) continue;
      const found = route.pattern.exec(path);
      if (!found) continue;
      const params: Record<string, string> = {};
      route.names.forEach((name, i) => {
        params[name] = found[i + 1] ?? "";
      });
      return { handler: route.handler, params };
    }
    return undefined;
  }
}
