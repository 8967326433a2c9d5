/** Wraps failures of promises that nobody waits for, by which they can be told from thrown errors. */
Object.assign(window, { __zone_symbol__DISABLE_WRAPPING_UNCAUGHT_PROMISE_REJECTION: false });
