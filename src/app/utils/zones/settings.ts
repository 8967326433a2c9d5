/** Wraps failures of promises that nobody waits for, by which they can be told from thrown errors. */
Object.assign(window, { __zone_symbol__DISABLE_WRAPPING_UNCAUGHT_PROMISE_REJECTION: false });

/**
 * Zones would prepare each `on…` property of the page, which are hundreds and take a phone 40 ms. Only these are ever
 * assigned; everything else listens by `addEventListener`.
 */
const assigned = ["load", "error", "change", "cancel", "click", "close"];
const prototypes = [Document, Element, HTMLElement, HTMLBodyElement, SVGElement].map(
  ({ prototype }) => prototype,
);
const ignored = [window, ...prototypes].map((target) => ({
  target,
  ignoreProperties: Object.getOwnPropertyNames(target)
    .filter((name) => name.startsWith("on"))
    .map((name) => name.slice(2))
    .filter((name) => !assigned.includes(name)),
}));
Object.assign(window, { __Zone_ignore_on_properties: ignored });
