import { spawn } from "node:child_process";
import { root } from "../tools/folders.mjs";
import { expect, test } from "./customer";
import { PrintsScreen } from "./printsScreen";

test("npm run dev shows the photos and styles of the older libraries", async ({
  customer,
  page,
}) => {
  const RUN_NAME = `${process.env["RUN_NAME"] ?? ""}dev`;
  const server = spawn(process.execPath, ["tools/dev.mjs"], {
    cwd: root,
    env: { ...process.env, RUN_NAME, PORT: "0" },
    stdio: ["ignore", "pipe", "inherit"],
  });
  try {
    let printed = "";
    server.stdout.on("data", (text) => {
      printed += text;
    });
    await expect.poll(() => printed, { timeout: 120_000 }).toContain("Ctrl-C");
    await page.goto(/http:\S+/.exec(printed)![0]);
    await new PrintsScreen(customer).open("prints");
    await customer.pickPhotos(() => customer.press("Ajouter des photos"));
    const photo = page.getByRole("option").locator(".image");
    await expect(photo).toHaveCSS("background-image", /^url\("blob:/);
  } finally {
    server.kill();
  }
});
