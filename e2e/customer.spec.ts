import { sampleCustomer } from "../server/shop/sampleCustomer";
import { expect, test } from "./test";

test("a customer finds a product, the account and the projects", async ({ page, consoleLines }) => {
  const title = page.getByRole("main").getByRole("heading", { level: 1 });
  const way = page.getByRole("navigation", { name: "Vous êtes ici" });

  await page.goto("/");
  await page.getByRole("link", { name: "Créer un livre" }).click();
  await expect(title).toHaveText("Livre photo Prestige");
  await way.getByRole("button", { name: "Livres photo" }).click();
  await expect(title).toHaveText("Livres photo");
  await way.getByRole("button", { name: "Accueil" }).click();
  await page.getByRole("button", { name: "Cartes" }).click();
  await expect(title).toHaveText("Cartes");

  await page.getByRole("button", { name: "Mes projets" }).click();
  await expect(title).toHaveText("Mes projets");
  await page.getByRole("button", { name: "Compte et aide" }).click();
  await page.getByRole("button", { name: "Se connecter" }).click();
  await expect(title).toHaveText("Se connecter");
  await page.locator("navigation-logo").click();
  await expect(page.getByRole("link", { name: "Créer un livre" })).toBeVisible();
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);
});

test("a customer orders prints and pays by card", async ({ page, context }) => {
  await page.goto("/");
  await expect(page.locator("start-page")).toBeVisible();

  const previewWidth = await page.evaluate(async ({ email, password }) => {
    await qem.loadLibraries();
    const { cart, io, portfolio, user } = qem;
    await new Promise((resolve, reject) =>
      user.userService.login(email, password, resolve, reject),
    );
    await new Promise<void>((resolve, reject) => io.fileSystem.init(resolve, reject));

    const canvas = new OffscreenCanvas(600, 400);
    canvas.getContext("2d")?.fillRect(0, 0, 300, 400);
    const type = "image/jpeg";
    const photo = new File([await canvas.convertToBlob({ type })], "plage.jpg", { type });
    const [picture] = await io.fileSystem.createPictures([photo]);

    const { PRINT } = portfolio.ProductTag;
    const [product] = (await portfolio.portfolio.load()).getProductsByTag(PRINT);
    const order = new cart.Cart();
    order.addItem(new cart.PhotoCartItem(0, product!, 2, picture!));
    const [shipping] = await cart.cartService.loadShippings(order.getPriceCart());
    const payments = await cart.cartService.loadPayments(order.getPriceCart());
    order.setShipping(shipping!);
    order.setPayment(payments.find((way) => way.getCheckoutType() === "AFTER_UPLOAD")!);
    await order.upload();

    const preview = await fetch(picture!.getUploadedPicture()!.getAbsoluteUrl(60));
    return (await createImageBitmap(await preview.blob())).width;
  }, sampleCustomer);
  expect(previewWidth).toBe(60);

  const opened = context.waitForEvent("page");
  const ordered = page.evaluate(async () => {
    const { checkoutService } = qem.checkout;
    await checkoutService.startOrder();
    const url = await new Promise<string>((resolve, reject) =>
      checkoutService.loadPaymentUrl(resolve, reject),
    );
    const popup = new qem.popupwindow.DefaultPopupWindow();
    const isPaid = await new Promise((resolve) => {
      popup.onPopupClosedByTrigger().add(resolve);
      popup.open(url, new nuvel.Dimension(500, 400), null, {
        successTrigger: ".*SuccessPopup.html",
        failureTrigger: ".*FailurePopup.html",
      });
    });
    const result = await checkoutService.finishOrder();
    return { isPaid, isOrdered: result.isSuccessful(), id: result.getOrderId() };
  });
  await (await opened).getByRole("button", { name: "Payer" }).click();
  expect(await ordered).toEqual({ isPaid: true, isOrdered: true, id: expect.any(String) });
});
