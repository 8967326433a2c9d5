import { fileURLToPath } from "node:url";
import { parseArgs } from "node:util";
import { requirePort } from "../tools/port.mjs";
import { startServer } from "./server";

const { values } = parseArgs({
  options: {
    port: { type: "string" },
    data: { type: "string", default: "server/data" },
    application: {
      type: "string",
      default: fileURLToPath(new URL("../application", import.meta.url)),
    },
  },
});

const server = await startServer({
  port: await requirePort(values.port),
  dataFolder: values.data,
  applicationFolder: values.application,
});
console.log(`Mervale Photo: ${server.url}\n${server.account}`);

for (const signal of ["SIGINT", "SIGTERM"]) {
  process.once(signal, () => {
    server.close().then(
      () => process.exit(0),
      (error) => {
        console.error("The server could not end cleanly:", error);
        process.exit(1);
      },
    );
  });
}
