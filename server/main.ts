import { fileURLToPath } from "node:url";
import { parseArgs } from "node:util";
import { startServer } from "./server";

const { values } = parseArgs({
  options: {
    port: { type: "string", default: process.env["PORT"] ?? "8080" },
    data: { type: "string", default: "server/data" },
    application: {
      type: "string",
      default: fileURLToPath(new URL("../application", import.meta.url)),
    },
  },
});

const server = await startServer({
  port: Number(values.port),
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
