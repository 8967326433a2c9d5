/** The calling side of functions that live in another thread. */
export interface FunctionClient {
  /** Whether functions that need the feature can run behind this client. */
  supports(feature: string): boolean;
  call(name: string, ...args: readonly unknown[]): Promise<unknown>;
  close(): void;
}
