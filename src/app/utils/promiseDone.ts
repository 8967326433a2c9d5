/**
 * Gives the promises of the framework's zones the operation `done`, by which the older libraries end their
 * chains. They have given it to the platform's own promises, which async functions return.
 */
const platformPromises: object = Object.getPrototypeOf((async () => {})());
const done = Object.getOwnPropertyDescriptor(platformPromises, "done");
if (done) Object.defineProperty(Promise.prototype, "done", done);
