import { root } from "./folders.mjs";
import "./setup.mjs";

/** Takes the pictures of the built application that the README shows. */
const { chromium } = await import("playwright-core");
const { runnerImport } = await import("vite");
const { getLaunchOptions, requireChromium } = await import("./chromium.mjs");
const { startServer } = await import("./server.mjs");

/** The shop's own drawing in each of its palettes, as files of a camera's size. */
async function drawPhotos(page, count) {
  const { module } = await runnerImport(`${root}server/shop/drawings/landscape.ts`);
  const palettes = Object.keys(module.palettes);
  const drawings = Array.from({ length: count }, (_, index) => {
    // Files of equal content would count as one photo.
    const [width, height] = index % 5 === 3 ? [2800, 3600 + index] : [4200 + index, 2800];
    const content = module.landscape(palettes[index % palettes.length], 0, 0, width, height);
    return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`;
  });
  const files = [];
  for (const [index, drawing] of drawings.entries()) {
    const url = await page.evaluate(async (svg) => {
      const image = Object.assign(new Image(), {
        src: `data:image/svg+xml,${encodeURIComponent(svg)}`,
      });
      await image.decode();
      const { width, height } = image;
      const canvas = Object.assign(document.createElement("canvas"), { width, height });
      canvas.getContext("2d", { willReadFrequently: true }).drawImage(image, 0, 0);
      return canvas.toDataURL("image/jpeg");
    }, drawing);
    const buffer = Buffer.from(url.split(",")[1], "base64");
    files.push({ name: `${1001 + index}.jpg`, mimeType: "image/jpeg", buffer });
  }
  return files;
}

await requireChromium();
const server = await startServer();
const browser = await chromium.launch(getLaunchOptions());
const page = await browser.newPage({ viewport: { width: 1440, height: 880 }, locale: "fr-FR" });
const button = (name) => page.getByRole("button", { name, exact: true });
const take = (name) => page.screenshot({ path: `${root}docs/${name}.png`, animations: "disabled" });
page.setDefaultTimeout(120_000);
await page.addInitScript(() => {
  localStorage.COOKIECONSENT = "NO";
  localStorage["vrx.tutorial.photobookWizard"] = "true";
});

await page.goto(server.url);
await page.waitForFunction(
  () => document.querySelectorAll(".product-picture img.loaded").length > 2,
);
await take("start");

const photos = await drawPhotos(page, 41);
await page.getByText("Créer un livre").click();
await button("Continuer").or(button("Créer")).or(button("Personnaliser")).click();
const [chooser] = await Promise.all([
  page.waitForEvent("filechooser"),
  button("Choisir mes photos").click(),
]);
await chooser.setFiles(photos);
await page.locator("photos-manager .count").nth(30).waitFor();
await button("Personnaliser le livre").click();
await page.locator(".viewListItem").nth(4).click();
await page.getByText("Mise en page", { exact: true }).click();
// Nothing tells when the canvas has faded in and the previews are drawn.
await page.waitForTimeout(15_000);
await take("editor");

await browser.close();
await server.close();
