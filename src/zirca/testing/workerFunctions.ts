import { MessageFunctionServer } from "../worker/MessageFunctionServer";
import { isWorkerThread } from "../worker/threads";
import { transfer } from "../worker/transferable";

export const functions = {
  isInWorker: () => isWorkerThread(),
  sum: (bytes: Uint8Array) => bytes.reduce((sum, byte) => sum + byte, 0),
  invert: (image: ImageData) => {
    for (let i = 0; i < image.data.length; i++) image.data[i] = 255 - image.data[i];
    return transfer(image);
  },
  mapAll: async (
    jobs: readonly { value: number; run(value: number): number | Promise<number> }[],
  ) => Promise.all(jobs.map(({ run, value }) => run(value))),
  fail: (message: string) => {
    throw new TypeError(message);
  },
  returnFunction: () => () => {},
  never: () => new Promise<void>(() => {}),
  breakDown: () =>
    new Promise<void>(() => {
      setTimeout(() => {
        throw new Error("out of memory");
      });
    }),
};

if (isWorkerThread()) new MessageFunctionServer(functions).start();
