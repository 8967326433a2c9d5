/** An enumeration whose values are its names. */
export function names<Name extends string>(...list: readonly Name[]): Record<Name, Name> {
  return Object.fromEntries(list.map((name) => [name, name])) as Record<Name, Name>;
}
