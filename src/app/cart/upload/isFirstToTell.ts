const told = new WeakSet<object>();

/** A project's save fails for its progress and for whoever saves. Both have words for it, and the first tells the user. */
export function isFirstToTell(progress: object): boolean {
  const isFirst = !told.has(progress);
  told.add(progress);
  return isFirst;
}
