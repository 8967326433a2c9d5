import { startFolder } from "./folders.mjs";
import { requirePort } from "./port.mjs";
import { endWith } from "./setup.mjs";

const port = await requirePort();

const { buildApplication } = await import("./build.mjs");
const { startServer } = await import("./server.mjs");
await buildApplication(startFolder);
const server = await startServer({ port, applicationFolder: startFolder });
console.log(`\nMervale Photo: ${server.url}\n${server.account}\nCtrl-C ends it.`);
endWith(() => server.close());
