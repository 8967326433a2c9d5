import { expect, it } from "vitest";
import "./global";
import { getAbsoluteUrl, getBaseUrl } from "./core/urls";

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
