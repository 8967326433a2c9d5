import { requirePort } from "./port.mjs";
import "./setup.mjs";

const port = await requirePort();

const { buildApplication } = await import("./build.mjs");
console.log("Building …");
await buildApplication();

const { startServer } = await import("./server.mjs");
const server = await startServer({ port });
console.log(`\nMervale Photo: ${server.url}\nCtrl-C ends it.`);

for (const signal of ["SIGINT", "SIGTERM"]) {
  process.once(signal, async () => {
    await server.close();
    process.exit(0);
  });
}
