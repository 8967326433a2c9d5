import { paths } from "../../src/qem/core/paths";

/** Where the retailer's own pages lie, from the server's root. */
export const retailerPaths = {
  shop: "/retailer/",
  editor: "/retailer/editor",
  cart: "/retailer/cart",
} as const;

/** All that a page needs to hold the web edition. The part of its URL after "#" names the editor. */
export const hostPage = `<!doctype html>
<html lang="fr">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1">
<title>Mervale</title>
<link rel="icon" href="/favicon.svg">
<link rel="stylesheet" href="/${paths.session.webFontsCss}">
<body id="main" ondragover="event.preventDefault()" ondrop="event.preventDefault()">
<main-app><p style="margin: 2em; font: 1em sans-serif">L’application démarre. Si rien ne se passe, rechargez la page.</p></main-app>
<script type="module" onerror="console.error('The web edition comes with: npm run build')">
  import mainModule from "/qem/scripts/lmx/lumora.js";
  import "/qem/scripts/lmx/locales/fr/messages.js";

  nuvel.setMessages(nuvel.localizedMessages.fr);
  nuvel.setLocale("fr_FR");
  qem.setBaseUrl(location.origin + "/");
  // The web edition leaves the fonts of the older editors to its page.
  for (const name of await qem.get("${paths.session.webFonts}")) nuvel.fontRegistry.registerWebFont(name, "");
  document.body.append(Object.assign(document.createElement("script"), { src: "/qem-opdata/scripts/fonts.js" }));
  // It has neither a shop nor a cart of its own.
  mainModule.run(["WorkflowService", (workflow) => {
    workflow.startUri = "${retailerPaths.shop}";
    workflow.setExternalCartUrl("${retailerPaths.cart}");
  }]);
  await vrxApp.initialize({
    mainModule,
    rootModule: appModule,
    preferencesUrl: "/vrx-preferences.json",
    defaultSettings: { runtime: "lumora", platform: "lumora" },
  });
</script>
</html>
`;
