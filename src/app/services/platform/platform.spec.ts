import { expect, it, vi } from "vitest";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { stub } from "../../testing/stub";
import { openExternalLink } from "../../vrx/externalLink";
import "./ExternalLink";

it("opens an address in the phone's browser, or beside the application", () => {
  const openInSystemBrowser = vi.fn();
  const open = vi.fn();
  const page = { open, garrow: { phone: { browser: { openInSystemBrowser } } } };
  openExternalLink("https://a.example", { runtime: "phone" }, stub(page));
  openExternalLink("https://b.example", { runtime: "windows" }, stub(page));
  openExternalLink(" Java\tScript:alert(1)", { runtime: "browser" }, stub(page));
  expect(openInSystemBrowser).toHaveBeenCalledExactlyOnceWith("https://a.example");
  expect(open).toHaveBeenCalledExactlyOnceWith("https://b.example", "_blank");
});

it("never follows a link inside the application", () => {
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  const { compile } = startOlderFramework();
  const { element } = compile(`<a href="#/away" external-link="https://{{ host }}/">Help</a>`, {
    host: "a.example",
  });
  element[0].click();
  expect(open).toHaveBeenCalledExactlyOnceWith("https://a.example/", "_blank");
  expect(location.hash).toBe("");
  element.remove();
});
