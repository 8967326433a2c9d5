import { loadRetry } from "@/nuvel/core/async/load-retry";
import { Exception, FatalError, IllegalStateError } from "@/nuvel/core/errors";
import { isNotFound } from "../core/server-errors";

/** What was loaded under a URI, and what could not be. */
export class ResourceStore<Resource> {
  private readonly loaded = new Map<string, Resource>();
  private readonly failures = new Map<string, Exception>();
  private readonly loading = new Map<string, Promise<Resource>>();

  /** The subject names the contents in messages. */
  constructor(private readonly subject: string) {}

  /** Callers share one request. What is missing stays so; after another failure it is asked for again. */
  load(key: string, request: () => Promise<Resource>): Promise<Resource> {
    const loaded = this.loaded.get(key);
    if (loaded) return Promise.resolve(loaded);
    const failure = this.failures.get(key);
    if (failure) return Promise.reject(failure);
    const running = this.loading.get(key);
    if (running) {
      return running.catch((cause) => {
        throw this.createError(key, cause);
      });
    }
    const loading = request().then(
      (resource) => {
        this.loading.delete(key);
        this.loaded.set(key, resource);
        return resource;
      },
      (reason) => {
        this.loading.delete(key);
        const error = reason instanceof Exception ? reason : this.createError(key, reason);
        this.failures.set(key, error);
        // Designs are drawn many times a second: without a pause each drawing would ask again.
        if (!isNotFound(error)) {
          loadRetry.onRetry().addOnce(() => this.failures.delete(key));
          loadRetry.noteFailure();
        }
        throw error;
      },
    );
    this.loading.set(key, loading);
    return loading;
  }

  /** Whether `get` has an answer, which is an error for what could not be loaded. */
  isLoaded(key: string): boolean {
    return this.loaded.has(key) || this.failures.has(key);
  }

  get(key: string): Resource {
    const resource = this.loaded.get(key);
    if (resource) return resource;
    throw this.failures.get(key) ?? new IllegalStateError(`Not loaded: ${this.subject} ${key}`);
  }

  getKeys(): string[] {
    return [...this.loaded.keys()];
  }

  private createError(key: string, cause: unknown): FatalError {
    return new FatalError(`Unable to load ${this.subject} ${key}`, cause);
  }
}
