// The page loads the older libraries as scripts of their own, and so do the tests.
const SCRIPT = "/src/qem/global.ts";
const SHOP = "/src/qem/testing/shop.ts";

export async function loadOlderLibraries(): Promise<void> {
  await import(/* @vite-ignore */ SCRIPT);
}

interface ShopModule {
  useShop(): void;
  addFault(fault: {
    readonly path: string;
    readonly method?: string;
    readonly times?: number;
    readonly delay?: number;
    readonly status?: number;
    readonly body?: unknown;
    readonly drop?: "before" | "after";
  }): Promise<void>;
  clearFaults(): Promise<void>;
}

/** A real platform server for the tests of one file. */
export async function loadShop(): Promise<ShopModule> {
  await loadOlderLibraries();
  const shop: ShopModule = await import(/* @vite-ignore */ SHOP);
  return shop;
}
