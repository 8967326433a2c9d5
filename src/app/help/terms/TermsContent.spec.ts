import { TestBed } from "@angular/core/testing";
import { DomSanitizer } from "@angular/platform-browser";
import { afterEach, expect, it, vi } from "vitest";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { createApp } from "../../testing/application";
import "./TermsContent";

afterEach(() => {
  document.querySelector("terms-content")?.remove();
  vi.restoreAllMocks();
});

const sections = [
  { title: "Prix", text: "**TTC** <img src='' onerror='alert(1)'> [ici](javascript:alert(1))" },
  { title: "", text: "Sans titre" },
  { title: "Retour", text: "Jamais" },
];

function show(type: string) {
  const legal = { termsOfUse: "/conditions.html", cancellationTerms: sections };
  return startOlderFramework({
    vrxApp: createApp({ branding: { legal } }),
    DomSanitizer: TestBed.inject(DomSanitizer),
  }).compile('<terms-content type="type"></terms-content>', { type });
}

it("lists the titled sections, leads to them without leaving the route, and runs nothing", () => {
  const { element } = show("cancellationTerms");
  const { href } = location;
  const links = element.find(".contents a").toArray();
  expect(links.map((link) => link.textContent)).toEqual(["Prix", "Retour"]);
  links[1]!.click();
  expect([document.activeElement?.id, location.href]).toEqual(["section-2", href]);
  expect(element.find("strong").text()).toBe("TTC");
  expect(element.html()).not.toMatch(/onerror|href="javascript/);
});

it("includes a page without its scripts, and nothing of it under another type", async () => {
  const page = "<title>Titre</title><p>Nos conditions</p><script>alert(1)</script>";
  vi.spyOn(window, "fetch").mockResolvedValue(new Response(page));
  const { element, scope } = show("termsOfUse");
  await expect.poll(() => element.text().trim()).toBe("Nos conditions");
  scope.$apply("type = 'cancellationTerms'");
  expect(element.text()).not.toContain("Nos conditions");
  expect(element.find("section")).toHaveLength(3);
});
