// The page loads the older libraries as scripts of their own, and so do the tests.
const SCRIPT = "/src/qem/global.ts";
const SHOP = "/src/qem/testing/shop.ts";

async function loadOlderLibraries(): Promise<void> {
  await import(/* @vite-ignore */ SCRIPT);
}

/** A real platform server for the tests of one file. */
export async function loadShop(): Promise<typeof import("@/qem/testing/shop")> {
  await loadOlderLibraries();
  return import(/* @vite-ignore */ SHOP);
}
