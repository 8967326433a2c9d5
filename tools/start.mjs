import { requirePort } from "./port.mjs";
import { endWith } from "./setup.mjs";

const port = await requirePort();

const { buildApplication } = await import("./build.mjs");
await buildApplication({ withWebEdition: process.argv.includes("--web-edition") });

const { startServer } = await import("./server.mjs");
const server = await startServer({ port });
console.log(`\nMervale Photo: ${server.url}\nCtrl-C ends it.`);
endWith(() => server.close());
