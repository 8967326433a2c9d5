/**
 * Gives the promises of the framework's zones the operation `done`, by which the older libraries end their
 * chains. They have given it to the platform's own promises, which zones keep under a name of theirs.
 */
const { [Zone.__symbol__("Promise")]: PlatformPromise } = window as unknown as Readonly<
  Record<string, PromiseConstructor | undefined>
>;
const done = PlatformPromise && Object.getOwnPropertyDescriptor(PlatformPromise.prototype, "done");
if (done) Object.defineProperty(Promise.prototype, "done", done);
