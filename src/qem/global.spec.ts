import { expect, it } from "vitest";
import "./global";
import { createJpeg } from "@/nuvel/io/testing/jpeg";
import { getAbsoluteUrl, getBaseUrl } from "./core/urls";
import { createDesign } from "./testing/designs";
import { useShop } from "./testing/shop";

useShop();

it("opens a session and sells the shop's products", async () => {
  await qem.core.session.open();
  const portfolio = await qem.portfolio.portfolio.load();
  const [book] = portfolio.getProductsByTag("books");
  expect(book).toBeInstanceOf(qem.portfolio.Product);

  const options = Object.fromEntries(
    book!.getOptions().map((option) => [option.getId(), option.getDefaultValue()!.getId()]),
  );
  const price = book!.calculatePrice(options, 1)!.price;
  expect(price).toBe(book!.getProductPrice()?.getPrice());
  const surcharges = book!.getOptions().flatMap((option) => {
    const id = option.getId();
    const values = book!.getValidOptionValues(option, options);
    return values.map(
      (value) => book!.calculatePrice({ ...options, [id]: value.getId() }, 1)!.price - price,
    );
  });
  expect(Math.max(...surcharges)).toBeGreaterThan(0);
});

it("takes a photo from the device to an order and into a saved project", async () => {
  const { fileSystem } = qem.io;
  const runtime = qem.runtime.Runtime.get();
  await runtime.initialize();
  await new Promise<void>((resolve, reject) => fileSystem.init(resolve, reject));
  await new Promise((resolve, reject) =>
    qem.user.userService.login("marie.durand@example.org", "photos-de-marie", resolve, reject),
  );

  const jpeg = await createJpeg(300, 200, (context) => context.strokeRect(20, 20, 200, 100));
  const file = new File([jpeg], "beach.jpg", { type: "image/jpeg" });
  const photo = await fileSystem.createPicture(file);
  const { PRINT, COMPOSITION_PRODUCT, TENZO_PRODUCT } = qem.portfolio.ProductTag;
  const portfolio = await qem.portfolio.portfolio.load();
  const [format] = portfolio.getProductsByTag(PRINT);
  const book = portfolio
    .getProductsByTag(COMPOSITION_PRODUCT)
    .find((product) => !product.hasTag(TENZO_PRODUCT));
  const cart = new qem.cart.Cart();
  cart.addItem(new qem.cart.PhotoCartItem(0, format!, 2, photo));
  const design = createDesign([photo]);
  const item = cart.addItem(new qem.cart.CompositionCartItem(0, book!, 1, null, design));
  const [shipping] = await qem.cart.cartService.loadShippings(cart.getPriceCart());
  const [payment] = await qem.cart.cartService.loadPayments(cart.getPriceCart());
  cart.setShipping(shipping!);
  cart.setPayment(payment!);
  await cart.upload();
  const stored = JSON.stringify(cart.toObject());
  expect(qem.cart.Cart.fromObject(JSON.parse(stored)).toObject()).toEqual(cart.toObject());
  expect((await qem.checkout.checkoutService.startOrder()).isSuccessful()).toBe(true);

  const projects = runtime.getOnlineProjectService();
  await projects.createProjectFromCartItem("Summer", "", item);
  const [listed] = await projects.findProjects();
  const reopened = await projects.loadProject(listed!.getId());
  expect(reopened.getCartItem().toObject()).toEqual({ ...item.toObject(), id: 0 });
  await projects.deleteProject(reopened);
  const gone = projects.loadProject(listed!.getId());
  await expect(gone).rejects.toBeInstanceOf(qem.error.NotFoundError);
});

it("reads and writes the addresses through the global name", () => {
  const { qem } = globalThis as unknown as { qem: { baseUrl: string; localBaseUrl: string } };
  qem.baseUrl = "https://shop.example/";
  qem.localBaseUrl = "file:///data/";
  expect(getAbsoluteUrl("/qem/cart")).toBe("https://shop.example/qem/cart");
  expect(getBaseUrl(true)).toBe("file:///data/");
  qem.baseUrl = "https://other.example/";
  expect(qem.baseUrl).toBe("https://other.example/");
  expect(getBaseUrl()).toBe(qem.baseUrl);
});
