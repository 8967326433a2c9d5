import { IncomingMessage } from "node:http";
import { Socket } from "node:net";
import { expect, it } from "vitest";
import { Call } from "./Call";

const megabyte = Buffer.alloc(1024 * 1024);

function send(megabytes: number, isWhole: boolean) {
  const request = new IncomingMessage(new Socket());
  let left = megabytes;
  request._read = () => {
    if (left-- > 0) request.push(megabyte);
    else if (isWhole) request.push(null);
  };
  const body = new Call(request, "POST", "", new URLSearchParams()).bytes();
  return { request, body, isRead: () => left < 0 };
}

it("takes no large body while others without an end fill the memory", async () => {
  const endless = Array.from({ length: 8 }, () => send(60, false));
  const ends = Promise.allSettled(endless.map(({ body }) => body));
  await expect.poll(() => endless.every(({ isRead }) => isRead())).toBe(true);
  await expect(send(60, true).body).rejects.toThrow("trop de fichiers");
  expect((await send(1, true).body).length).toBe(megabyte.length);
  for (const { request } of endless) request.destroy();
  await ends;
  expect((await send(60, true).body).length).toBe(60 * megabyte.length);
});
