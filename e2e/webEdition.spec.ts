import { expect, test } from "./test";

/** What a retailer's page needs to hold the application. */
const hostingPage = `<!doctype html>
  <title>Mervale</title>
  <link rel="icon" href="/favicon.svg" />
  <main-app></main-app>
  <script type="module">
    import mainModule from "/qem/scripts/lmx/lumora.js";
    import "/qem/scripts/lmx/locales/fr/messages.js";

    nuvel.messages = nuvel.localizedMessages.fr;
    nuvel.fontRegistry.registerWebFont("Roboto", "");
    qem.baseUrl = location.origin + "/";
    await vrxApp.initialize({
      mainModule,
      rootModule: appModule,
      preferencesUrl: "/vrx-preferences.json",
      defaultSettings: { runtime: "lumora", platform: "lumora" },
    });
    document.title = "Mervale, started";
  </script>`;

test("another page starts the web edition in itself", async ({ page, consoleLines }) => {
  const requests: string[] = [];
  page.on("request", (request) => requests.push(new URL(request.url()).pathname));
  await page.route("**/cloudresources*", (route) => route.fulfill({ json: null }));
  await page.route("**/retailer.html", (route) =>
    route.fulfill({ contentType: "text/html", body: hostingPage }),
  );

  await page.goto("/retailer.html#/checkout/cart");
  await expect(page.getByRole("heading", { name: "Panier" })).toBeVisible();
  await expect(page).toHaveTitle("Mervale, started");
  expect(await page.evaluate(() => qem.baseUrl)).toBe(new URL("/", page.url()).href);
  expect(requests).toContain("/cloudresources");
  expect(requests).not.toContain("/vrx-app-info.json");
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);

  // The shop itself is the retailer's: whoever wants to go there leaves the application.
  await page.getByRole("button", { name: "Continuer mes achats" }).click();
  await expect(page).toHaveURL(/\/$/);
});
