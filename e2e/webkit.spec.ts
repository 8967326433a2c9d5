import { writeFileSync } from "node:fs";
import { sampleCustomer } from "../server/shop/sampleCustomer";
import { findWebKit } from "../tools/webkit.mjs";
import { paintPhotos } from "./photos";
import { expect, test } from "./test";
import { WebKitPage } from "./webkit";

const MUG = 1005;

test("in the engine of all iPhones, a photo on a mug is seen in 3D and ordered", async ({
  baseURL,
  page,
}, info) => {
  const programs = findWebKit();
  test.skip(!programs, "WebKit is not installed");
  const photo = info.outputPath("photo.jpg");
  writeFileSync(photo, (await paintPhotos(page, 1))[0].buffer);

  const webkit = await WebKitPage.open(programs!);
  try {
    await webkit.goTo(baseURL!);
    await webkit.expectText("start-page", "Cadeaux photo");
    await webkit.press("Seulement les nécessaires");
    await webkit.run((address) => {
      location.hash = address;
    }, `/shop/product/${MUG}`);
    await webkit.press("Continuer");
    await webkit.pickFile("Ajouter des photos", photo);
    await webkit.press("Aperçu 3D");
    await webkit.expectVisible("canvas.ready");
    await webkit.press("Modifier");
    await webkit.press("Ajouter au panier");
    await webkit.press("Ne pas enregistrer");
    await webkit.expectText("cart-table", "Mug photo");

    await webkit.press("Commander");
    await webkit.fill("Adresse e-mail", sampleCustomer.email);
    await webkit.fill("Mot de passe", sampleCustomer.password);
    await webkit.press("Me connecter");
    await webkit.press("Livraison à domicile");
    await webkit.press("Continuer");
    await webkit.press("Facture");
    await webkit.press("Continuer");
    await webkit.expectText("main h1", "Vos coordonnées");
    await webkit.press("Continuer");
    await webkit.press("J’ai lu et j’accepte");
    await webkit.press("Commander et payer");
    await webkit.expectText("order-finish .order-id", /^\d+$/);
    expect(await webkit.getErrors()).toEqual([]);
  } finally {
    webkit.close();
  }
});
