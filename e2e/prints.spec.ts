import { findAccessibilityFaults } from "./accessibility";
import { openInContainer } from "./container";
import { expect, test } from "./customer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";
import { PrintsScreen } from "./printsScreen";

for (const isPhone of [false, true]) {
  test.describe(isPhone ? "on a phone" : "on a desktop", () => {
    if (isPhone) test.use(phone);

    test("prints in two formats come back from the cart as they were, and are ordered once", async ({
      page,
      customer,
      consoleLines,
    }) => {
      test.slow();
      const screen = new PrintsScreen(customer);
      await customer.enter();
      await screen.open("prints");
      await screen.begin(
        [
          await screen.paint("plage.jpg", 1824, 1224),
          await screen.paint("panorama.jpg", 4000, 1224),
          await screen.paint("petite.jpg", 304, 204),
          await screen.paint("jardin.jpg", 2136, 1524),
        ],
        "10 × 15",
        "Brillant",
      );
      await expect(screen.totals).toHaveText(/\b4\sex\D+0,60/);

      await screen.selectOnly("plage.jpg");
      await screen.addCopies(2);
      await screen.selectOnly("jardin.jpg");
      expect(await findAccessibilityFaults(page)).toEqual([]);
      await screen.tool("Options");
      const fit = customer.dialog.getByRole("combobox").first();
      await fit.selectOption("Photo entière, bords blancs");
      await customer.answer("Changer de format");
      await screen.chooseFormat("10 × 15", "Brillant");
      await screen.tool("Options");
      await expect(fit.locator(":checked")).toHaveText("Photo entière, bords blancs");
      await customer.answer("Changer de format");
      await screen.chooseFormat("13 × 18", "Mat");
      await expect(screen.containers).toHaveText([/Brillant5\s×.*0,75/, /Mat1\s×.*0,29/]);
      await expect(page.getByRole("dialog")).toHaveCount(0);
      expect(await findAccessibilityFaults(page)).toEqual([]);

      await customer.press("Ajouter au panier");
      await customer.answer("Vérifier la résolution (1)");
      await customer.answer("Garder le format");
      await customer.answer(/^Cadrage/);
      await screen.moveCut();
      await customer.answer("Appliquer");
      const composed = await screen.getOrder();

      // With nothing left to solve, the order goes on by itself.
      const rows = customer.cartRows;
      await expect(rows.locator(".price")).toHaveText([/0,75/, /0,29/]);
      await customer.editItem(1);
      await expect(screen.prints).toHaveText([/jardin/]);
      await expect(screen.totals).toHaveText(/\b6\sex\D+1,04/);
      expect(await screen.getOrder()).toEqual(composed);

      await customer.press("Ajouter au panier");
      await expect(customer.cartRows).toHaveCount(2);
      const { items } = await customer.loadOrder(await customer.order());
      const held = items.map(
        ({ photo, productId, quantity, options, cropping, modifiedByUser }) => [
          (photo as { title: string }).title,
          productId,
          (options as { paperType: string }).paperType,
          quantity,
          cropping ? "cut" : "whole",
          modifiedByUser,
        ],
      );
      expect(held.sort()).toEqual([
        ["jardin.jpg", 1014, "matt", 1, "whole", []],
        ["panorama.jpg", 1013, "glossy", 1, "cut", ["FIXED_ASPECT_RATIO_PROBLEM"]],
        ["petite.jpg", 1013, "glossy", 1, "whole", ["ACCEPT_QUALITY_PROBLEM"]],
        ["plage.jpg", 1013, "glossy", 3, "whole", []],
      ]);
      expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);
    });
  });
}

test.describe("on a phone", () => {
  test.use(phone);

  test("photos chosen in several goes are added together, and Back takes them only when asked to", async ({
    page,
    customer,
  }) => {
    const screen = new PrintsScreen(customer);
    await customer.enter();
    await screen.open("prints");
    const chooser = page.getByRole("dialog", { name: "Choisir des photos" });
    await customer.tap(page.locator(".prints-add-photos"));
    await expect(chooser).toBeVisible();
    await page.goBack();
    await expect(chooser).toBeHidden();

    await customer.tap(page.locator(".prints-add-photos"));
    const photos = await paintPhotos(page, 3);
    await customer.pickPhotos(() => customer.answer("Choisir des photos"), photos.slice(0, 2));
    await expect(chooser.getByRole("option")).toHaveCount(2);
    await customer.pickPhotos(() => customer.answer("Choisir des photos"), photos.slice(1));
    await expect(chooser.getByRole("option")).toHaveCount(3);
    await page.goBack();
    await customer.answer("Reprendre");
    await customer.answer("Ajouter la sélection (3)");
    await customer.answer("Annuler");
    // A second tap in a hurry doesn't add them twice.
    await customer.button("Ajouter la sélection (3)").dblclick();
    await screen.chooseFormat("10 × 15", "Brillant");
    await expect(screen.totals).toHaveText(/\b3\sex/);

    await customer.tap(page.locator(".prints-add-photos"));
    await customer.pickPhotos(
      () => customer.answer("Choisir des photos"),
      await paintPhotos(page, 5),
    );
    await expect(chooser.getByRole("option")).toHaveCount(5);
    await customer.tap(chooser.getByRole("option", { selected: true }).first());
    await customer.answer("Ajouter la sélection (1)");
    await expect(screen.totals).toHaveText(/\b4\sex/);
  });

  test("a lost photo that is chosen again with all others brings no second prints", async ({
    page,
    customer,
  }) => {
    const screen = new PrintsScreen(customer);
    await customer.enter();
    await screen.open("prints");
    // They are read in batches of twenty, the first photo last.
    const photos = await paintPhotos(page, 21, { width: 600, height: 400 });
    await screen.begin(photos, "10 × 15", "Brillant");
    await expect(screen.totals).toHaveText(/\b21\sex/);
    await page.evaluate(async (name) => {
      const pictures = qem.prints.prints.getAllPrints().map((print) => print.getPicture());
      const lost = pictures.find((picture) => picture.getName() === name)!;
      const { arrayBuffer } = Blob.prototype;
      Blob.prototype.arrayBuffer = () => Promise.reject(new Error("The file was moved"));
      await (qem.io.HybridPicture.getInitialOf(lost) as nuvel.io.UploaderPicture).exists();
      Blob.prototype.arrayBuffer = arrayBuffer;
    }, photos[0].name);

    await customer.pickPhotos(() => customer.tap(page.locator(".prints-add-photos")), photos);
    await customer.expectNotice("Vos tirages ont retrouvé leurs photos.");
    await expect(page.getByRole("dialog")).toHaveCount(0);
    await expect(screen.totals).toHaveText(/\b21\sex/);
  });
});

test("backing out of a question changes nothing, and unsaved work is not left without one", async ({
  page,
  customer,
  consoleLines,
}) => {
  const screen = new PrintsScreen(customer);
  await customer.enter();
  await screen.open("posters");
  await screen.addPhotos([await screen.paint("carré.jpg", 900, 900)]);
  await customer.answer("Annuler");
  await expect(customer.button("Ajouter au panier")).toBeDisabled();
  await customer.press("Retour");
  await customer.answer("Annuler");
  await customer.press("Tout ajouter (1)");
  await screen.chooseFormat("50 × 70", "Mat");

  await customer.press(/^Retirer le format/);
  await customer.answer("Annuler");
  await customer.press("Ajouter au panier");
  await customer.answer("Vérifier le cadrage (1)");
  await expect(customer.dialog).toHaveClass(/TroubleShooterDialog/);
  await page.keyboard.press("Escape");
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await customer.press("Retour");
  await customer.answer("Annuler");
  await expect(screen.totals).toHaveText(/\b1\sex\D+19,95/);

  await customer.press("Ajouter au panier");
  await customer.answer("Commander quand même");
  await customer.press("Modifier");
  await screen.selectOnly("carré.jpg");
  await screen.addCopies(1);
  await customer.press("Retour");
  await expect(customer.dialog).toContainText("seront perdues");
  await customer.dialog.locator(".btn:not(.quiet)").click();
  await expect(page.locator("cart-table .price")).toHaveText(/19,95/);
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);
});

test("adding photos that came later stays the next step when copies are ordered of another one", async ({
  page,
  customer,
}) => {
  const screen = new PrintsScreen(customer);
  const nextStep = page.locator(".prints-bar .btn:not(.quiet)");
  await customer.enter();
  await screen.open("prints");
  await screen.addPhotos([await screen.paint("plage.jpg", 1824, 1224)]);
  await screen.chooseFormat("10 × 15", "Brillant");
  await expect(nextStep).toHaveText("Ajouter au panier");
  const later = [await screen.paint("jardin.jpg", 1824, 1224)];
  await customer.pickPhotos(() => customer.press("Ajouter des photos"), later);
  await screen.selectOnly("plage.jpg");
  await screen.addCopies(1);
  await expect(screen.totals).toHaveText(/\b2\sex/);

  await expect(nextStep).toHaveText("Tout ajouter (1)");
  await customer.tap(nextStep);
  await expect(screen.totals).toHaveText(/\b3\sex/);
  await expect(nextStep).toHaveText("Ajouter au panier");

  // Chosen again, they are prints already, even while a slow disk is read.
  await page.evaluate(() => {
    Blob.prototype.arrayBuffer = () => new Promise(() => {});
  });
  await customer.pickPhotos(() => customer.press("Ajouter des photos"), later);
  await expect(page.locator(".reading")).toBeAttached();
  await expect(nextStep).toHaveText("Ajouter au panier");
});

test("an address without formats says so instead of loading for ever", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.goTo("/printsClient;category=unknown");
  await expect(page.getByRole("alert")).toContainText("Les formats n’ont pas pu être chargés");
  await customer.press("Aller à la boutique");
  await expect(page.locator("start-page")).toBeVisible();
});

test("one answer for all moves each small print once, and never shares a cut made by hand", async ({
  page,
  customer,
  consoleLines,
}) => {
  const screen = new PrintsScreen(customer);
  await customer.enter();
  await screen.open("prints");
  await screen.addPhotos([
    await screen.paint("a.jpg", 800, 600),
    await screen.paint("b.jpg", 800, 600),
  ]);
  await screen.chooseFormat("13 × 18", "Brillant");
  await customer.press("Ajouter un format");
  await screen.chooseFormat("10 × 15", "Mat");
  await expect(screen.containers).toHaveCount(2);
  await customer.press("Tout ajouter (2)");
  const forAll = customer.dialog.getByRole("switch");

  await customer.press("Ajouter au panier");
  await customer.answer("Vérifier la résolution (4)");
  await forAll.check();
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await customer.answer("Tout changer");
  // The problems of shape have gone with the prints, so the order goes on.
  await expect(customer.cartRows).toHaveText([/9\s×\s13.*Brillant.*0,24/s, /9\s×\s13.*Mat.*0,24/s]);

  await customer.editItem();
  await expect(screen.prints).toHaveCount(2);
  await page.evaluate(() => {
    const [item] = qem.prints.prints.getAllPhotoCartItems();
    item.setCropping(new qem.io.Cropping(0.5, 0.5, 1, 0.95));
  });
  await customer.press("Ajouter au panier");
  await customer.answer("Vérifier le cadrage (4)");
  const solution = customer.dialog.getByRole("combobox");
  await solution.selectOption("Photo entière, bords blancs");
  await forAll.check();
  await solution.selectOption("Rogner la photo");
  await expect(forAll).toBeDisabled();
  await customer.answer("Appliquer");
  await expect(customer.dialog.getByRole("button", { name: "Cadrage 3" })).toBeVisible();
  // Closing applies the next one, too, but only once it is cut.
  await customer.dialog.locator("cropper").click();
  await page.keyboard.press("Escape");
  await customer.press("Ajouter au panier");
  await customer.answer("Vérifier le cadrage (3)");
  await screen.moveCut();
  await page.keyboard.press("Escape");
  await customer.press("Ajouter au panier");
  await expect(customer.button("Vérifier le cadrage (2)")).toBeVisible();
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);
});

test("the booklet that is offered opens in the editor as it was shown", async ({
  page,
  customer,
  consoleLines,
}) => {
  const screen = new PrintsScreen(customer);
  const readPages = (selector: string) =>
    page.locator(selector).evaluate((element) => {
      const composition = nuvel.ui.get<qem.composition.ViewList>(element)?.getComposition();
      return JSON.stringify(composition?.getPages().map((each) => each.toObject()));
    });
  await customer.enter("booklet");
  await screen.open("prints");
  await screen.addPhotos(await paintPhotos(page, 13, { width: 600, height: 400 }));
  await screen.chooseFormat("10 × 15", "Brillant");

  await customer.press("Ajouter au panier");
  await customer.press(/^Voir le livret\s:\s5,95\s€ \(\+ 4,00\s€\)/);
  await expect(page.getByRole("option", { name: "Pages 1-2" })).toBeVisible();
  await page.keyboard.press("Escape");
  await customer.press("Ajouter au panier");
  await customer.press(/^Voir le livret/);
  await expect(customer.button("Personnaliser")).toBeVisible();
  const shown = await readPages(".booklet-views");
  await customer.press("Personnaliser");

  await expect.poll(() => readPages(".qem-composer-editor")).toBe(shown);
  expect(shown).toContain("IMG_1013.jpg");
  // The prints stay until the booklet is in the cart.
  await page.goBack();
  await expect(screen.totals).toHaveText(/\b13\sex/);
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);
});

test("a booklet that was customised takes the place of its prints, and what was paid stays away", async ({
  page,
  customer,
}) => {
  const screen = new PrintsScreen(customer);
  const designBooklet = async () => {
    await customer.press("Ajouter au panier");
    await customer.press(/^Voir le livret/);
    await customer.press("Personnaliser");
    await expect(page.locator(".qem-composer-editor")).toBeVisible();
  };
  const keepPrints = async () => {
    await customer.press("Ajouter au panier");
    await customer.press(/^Garder mes tirages/);
    await customer.answer("Commander quand même");
  };
  await customer.enter("booklet");
  await screen.open("prints");
  await screen.addPhotos(await paintPhotos(page, 13, { width: 600, height: 400 }));
  await screen.chooseFormat("10 × 15", "Brillant");
  await keepPrints();

  await customer.press("Modifier");
  await designBooklet();
  await customer.goTo("/checkout/cart");
  await customer.press("Commander");
  await customer.expectNotice("Certains tirages risquent d’être flous");
  await customer.order();
  await screen.open("prints");

  await screen.addPhotos(await paintPhotos(page, 13, { width: 400, height: 600 }));
  await screen.chooseFormat("10 × 15", "Brillant");
  await keepPrints();
  await customer.press("Modifier");
  await designBooklet();
  await customer.press("Ajouter au panier");
  await customer.answer("Commander quand même");
  await expect(customer.heading).toHaveText(/panier/i);
  await expect(customer.cartRows).toHaveCount(1);
  await expect(customer.cartRows).toContainText("Livret");
});

test("as an extension of the Mac's photo library, it keeps its prints in that project", async ({
  page,
  customer,
  consoleLines,
}) => {
  const screen = new PrintsScreen(customer);
  await openInContainer(page, "osx");
  const saved = await page.evaluateHandle(async () => {
    const folders = await window.standInDevice.gallery.getFolders();
    const photos = folders.flatMap((folder) => folder.photos).slice(0, 2);
    const pictures = photos.map(({ size, width, height, date, ...photo }) => {
      return { ...photo, filesize: size, dimensionX: width, dimensionY: height, exifDate: date };
    });
    type Done = (value?: unknown) => void;
    const history: string[] = [];
    Reflect.get(window, "_osx").projectExtension = {
      getPictures: (done: Done) => done([pictures]),
      loadProjectData: (done: Done) => done(history.at(-1) ?? null),
      saveProjectData: (json: string, done: Done) => done(history.push(json)),
    };
    return history;
  });
  const getSavedCounts = () =>
    saved.evaluate((history) => history.map((json) => JSON.parse(json).photoCartItems.length));
  const address = "/printsClient;category=prints;mode=photosExtensionMode";

  await customer.goTo(address);
  await customer.press("Tout ajouter (2)");
  await screen.chooseFormat("10 × 15", "Mat");
  await screen.selectAll();
  await screen.addCopies(1);
  await screen.tool("Changer de format");
  await customer.tap(customer.dialog.getByRole("radio", { name: "13 × 18" }));
  await customer.answer("Choisir ce format");
  await expect(screen.totals).toHaveText(/\b4\sex\D+1,16/);
  await expect(customer.button(/^(Retour|Retoucher|Options)$/)).toHaveCount(0);
  const before = (await getSavedCounts()).length;

  // Neither the end of the page nor the start of the next one may store an empty project.
  page.on("dialog", (question) => question.accept());
  await customer.goTo("/help");
  await expect(screen.totals).toBeHidden();
  await customer.goTo(address);
  await expect(screen.totals).toHaveText(/\b4\sex\D+1,16/);
  expect((await getSavedCounts()).slice(before - 1)).not.toContain(0);

  // The cart's arrow leads to the same URL, but the cart has the prints already.
  await customer.press("Ajouter au panier");
  await customer.answer("Commander quand même");
  await expect(page.locator("cart-table")).toContainText("Tirage 13 × 18 cm Papier : Mat");
  await customer.tap(customer.button("Retour").first());
  await expect(screen.totals).toHaveText(/\b4\sex\D+1,16/);
  // A new device has no list of projects yet, and says so with a 404.
  expect(consoleLines.filter((line) => /^(error(?!.*404)|uncaught)/.test(line))).toEqual([]);
});
