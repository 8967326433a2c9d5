/** Whether `part` stands in `bytes` more often than `limit` times. */
export function hasMore(bytes: Buffer, part: string | Buffer, limit: number): boolean {
  let at = bytes.indexOf(part);
  for (let count = 0; at >= 0 && count < limit; count++) at = bytes.indexOf(part, at + part.length);
  return at >= 0;
}
