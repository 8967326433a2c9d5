import { fileURLToPath } from "node:url";
import { runnerImport } from "vite";

const root = fileURLToPath(new URL("..", import.meta.url));
await runnerImport(`${root}server/pictures/scalingThread.ts`, {
  configFile: false,
  root,
  logLevel: "warn",
});
