import { randomUUID } from "node:crypto";
import { open, rename, rm } from "node:fs/promises";
import { dirname } from "node:path";

export const TEMPORARY = ".part";

/** A reader, also one after a crash or a power cut, sees the old content or the whole new one. */
export async function writeFileAtomically(path: string, data: string | Uint8Array): Promise<void> {
  const part = `${path}.${randomUUID()}${TEMPORARY}`;
  try {
    const file = await open(part, "w", 0o600);
    try {
      await file.writeFile(data);
      await file.sync();
    } finally {
      await file.close();
    }
    await rename(part, path);
  } catch (error) {
    await rm(part, { force: true });
    throw error;
  }
  // The new name itself is only safe once its folder is written.
  const folder = await open(dirname(path), "r");
  try {
    await folder.sync();
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EPERM") throw error; // Windows can't.
  } finally {
    await folder.close();
  }
}
