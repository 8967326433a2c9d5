/*
 * Makes writes fail by removing the folder beneath an open Records, then checks memory and disk
 * after it is back.
 */
import { mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { Records } from "./Records";

it("takes back what could not be written", async () => {
  const folder = await mkdtemp(join(tmpdir(), "records-"));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  const records = await Records.open<string>(folder);
  await records.put("order", "started");

  await rm(folder, { recursive: true });
  // Both start in the same turn, so the second queues behind the first.
  const writes = [records.put("order", "paid"), records.put("order", "finished")];
  const outcomes = await Promise.allSettled([...writes, records.written("order")]);
  expect(outcomes.map(({ status }) => status)).toEqual(["rejected", "rejected", "rejected"]);
  // Only the last failed write goes back to what the disk last held, skipping the unwritten
  // "paid".
  expect(records.get("order")).toBe("started");

  await mkdir(folder);
  await records.put("order", "finished");
  expect((await Records.open(folder)).get("order")).toBe("finished");
});
