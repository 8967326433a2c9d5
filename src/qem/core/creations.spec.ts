import { expect, it } from "vitest";
import { Creations } from "./creations";
import { NetworkError, ServerErrorFactory } from "./server-errors";

const answered = (status: number, responseText: string) =>
  ServerErrorFactory.createFromXHRError({ status, statusText: "", responseText });

it.each([
  ["a lost connection", new NetworkError("lost"), true],
  ["a proxy's page", answered(504, "<h1>Gateway Time-out</h1>"), true],
  ["the server's refusal", answered(409, '{"error":{"type":"BUSY","message":"Later"}}'), false],
])("after %s the next try may find what is there", async (_, failure, isSame) => {
  const names: string[] = [];
  const creations = new Creations();
  const source = {};
  const create = (end: () => Promise<string>) =>
    creations.create(source, {
      create: (name) => {
        names.push(name);
        return end();
      },
      update: async (created) => created,
    });
  await expect(create(() => Promise.reject(failure))).rejects.toBe(failure);
  await create(async () => "created");
  expect(names[0] === names[1]).toBe(isSame);
});
