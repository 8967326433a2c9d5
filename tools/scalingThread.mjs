import { runnerImport } from "vite";
import { root } from "./folders.mjs";

await runnerImport(`${root}server/pictures/scalingThread.ts`, {
  configFile: false,
  root,
  logLevel: "warn",
});
