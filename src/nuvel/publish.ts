type Namespace = Record<string, unknown>;

const isModule = (value: unknown): value is object =>
  Object.prototype.toString.call(value) === "[object Module]";

/**
 * Adds members to a global namespace by its dotted name. Modules are sealed; the older code and the message scripts
 * expect namespaces that they can add to. What is there already stays: parts of the libraries come one after another.
 */
export function publish(path: string, members: object): Namespace {
  let namespace = globalThis as unknown as Namespace;
  for (const name of path.split(".")) {
    namespace[name] ??= {};
    namespace = namespace[name] as Namespace;
  }
  for (const [name, value] of Object.entries(members)) {
    if (isModule(value)) publish(`${path}.${name}`, value);
    else if (!(name in namespace)) namespace[name] = value;
  }
  return namespace;
}
