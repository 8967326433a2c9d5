import { writeFileSync } from "node:fs";
import type { Page } from "@playwright/test";
import { sampleCustomer } from "../server/shop/sampleCustomer";
import { findFirefox, findWebKit } from "../tools/otherBrowsers.mjs";
import { DrivenPage } from "./otherBrowsers";
import { paintPhotos } from "./photos";
import { expect, test } from "./test";

const MUG = 1005;
const CANVAS = 1001;
const OAK_FRAME = '[name="frame"][value="oak"]';

async function designMug(browser: DrivenPage, shop: string, photo: string): Promise<void> {
  await browser.goTo(shop);
  await browser.expectText("start-page", "Cadeaux photo");
  await browser.press("Seulement les nécessaires");
  await browser.run((address) => {
    location.hash = address;
  }, `/shop/product/${MUG}`);
  await browser.press("Continuer");
  await browser.pickFile("Ajouter des photos", photo);
}

async function orderMug(browser: DrivenPage): Promise<void> {
  await browser.press("Ajouter au panier");
  await browser.press("Ne pas enregistrer");
  await browser.expectText("cart-table", "Mug photo");

  await browser.press("Commander");
  await browser.fill("Adresse e-mail", sampleCustomer.email);
  await browser.fill("Mot de passe", sampleCustomer.password);
  await browser.press("Me connecter");
  await browser.press("Livraison à domicile");
  await browser.press("Continuer");
  await browser.press("Facture");
  await browser.press("Continuer");
  await browser.expectText("main h1", "Vos coordonnées");
  await browser.press("Continuer");
  await browser.press("J’ai lu et j’accepte");
  // Makes room for the requests of the upload: browsers note no more than 250.
  await browser.run(() => performance.clearResourceTimings());
  await browser.press("Commander et payer");
  await browser.expectText("order-finish .order-id", /^\d+$/);
  expect(await browser.getErrors()).toEqual([]);
}

test("in the engine of all iPhones, a photo on a mug is seen in 3D and ordered", async ({
  baseURL,
  page,
}, info) => {
  const programs = findWebKit();
  test.skip(!programs, "WebKit is not installed");
  const photo = info.outputPath("photo.jpg");
  writeFileSync(photo, (await paintPhotos(page, 1))[0].buffer);

  const webkit = await DrivenPage.openWebKit(programs!);
  try {
    await designMug(webkit, baseURL!, photo);
    await webkit.press("Aperçu 3D");
    await webkit.expectVisible("canvas.ready");
    await webkit.press("Modifier");
    await orderMug(webkit);
  } finally {
    webkit.close();
  }
});

test("in the engine of all iPhones, a product's page stays in place when an option is chosen", async ({
  baseURL,
}) => {
  const programs = findWebKit();
  test.skip(!programs, "WebKit is not installed");
  const webkit = await DrivenPage.openWebKit(programs!);
  try {
    await webkit.goTo(`${baseURL}#/shop/product/${CANVAS}`);
    await webkit.expectVisible(OAK_FRAME);
    const [before, after] = await webkit.run((option) => {
      const page = document.querySelector(".page-content")!;
      page.scrollTop = page.scrollHeight;
      const before = page.scrollTop;
      document.querySelector<HTMLElement>(option)!.click();
      return [before, page.scrollTop];
    }, OAK_FRAME);
    expect(before).toBeGreaterThan(0);
    expect(after).toBe(before);
  } finally {
    webkit.close();
  }
});

/** 12 megapixels with lines as fine as hair, which blend into one grey where the photo is made smaller. */
const paintLines = (page: Page) =>
  page.evaluate(() => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 4000, height: 3000 });
    const context = canvas.getContext("2d")!;
    context.fillStyle = "#fff";
    context.fillRect(0, 0, canvas.width, canvas.height);
    for (let radius = 3; radius < 2500; radius += 3) {
      context.beginPath();
      context.arc(2000, 1500, radius, 0, 7);
      context.stroke();
    }
    return canvas.toDataURL("image/jpeg", 0.95).split(",")[1];
  });

/** How far the pixels of that grey are from their average, where 255 is black for white. */
const measureUnevenness = (page: Page, file: Buffer) =>
  page.evaluate(async (base64) => {
    const response = await fetch(`data:image/jpeg;base64,${base64}`);
    const copy = await createImageBitmap(await response.blob());
    const context = new OffscreenCanvas(copy.width, copy.height).getContext("2d")!;
    context.drawImage(copy, 0, 0);
    const { data } = context.getImageData(0, 0, copy.width, copy.height);
    const reds = Array.from({ length: data.length / 4 }, (_, i) => data[4 * i]);
    const getMean = (values: number[]) =>
      values.reduce((sum, value) => sum + value) / values.length;
    const grey = getMean(reds);
    return getMean(reds.map((red) => Math.abs(red - grey)));
  }, file.toString("base64"));

test("in Firefox, a photo on a mug is ordered with its finest lines", async ({
  baseURL,
  page,
  request,
}, info) => {
  const program = findFirefox();
  test.skip(!program, "Firefox is not installed");
  const photo = info.outputPath("photo.jpg");
  writeFileSync(photo, await paintLines(page), "base64");

  const firefox = await DrivenPage.openFirefox(program!, info.outputPath("profile"));
  try {
    await designMug(firefox, baseURL!, photo);
    await orderMug(firefox);
    const requests = await firefox.run(() =>
      performance.getEntriesByType("resource").map(({ name }) => name),
    );
    const uploaded = requests.find((name) => /\/qem\/upload\/[^/]+\/picture/.test(name));
    const { id } = await (await request.get(uploaded!)).json();
    const stored = await (await request.get(`/qem/picture/${id}`)).body();
    // Chromium's copy has 19, and one that leaves most pixels out 50.
    expect(await measureUnevenness(page, stored)).toBeLessThan(20);
  } finally {
    firefox.close();
  }
});
