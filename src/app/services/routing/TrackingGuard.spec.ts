import type { ActivatedRouteSnapshot } from "@angular/router";
import { of, throwError } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { stub } from "../../testing/stub";
import { TrackingGuard } from "./TrackingGuard";

afterEach(() => vi.restoreAllMocks());

describe("the count of screens", () => {
  const get = vi.fn();
  const screen = stub<ActivatedRouteSnapshot>({
    component: class {
      static readonly trackingPageName = "products.prints.page";
    },
  });
  const create = (platform: string) =>
    new TrackingGuard(
      document,
      stub({ platform, getOriginalBaseURL: () => "https://shop.example/" }),
      stub({ get }),
      stub({
        sanitize: (_, markup) => String(markup).replace(/<script.*<\/script>/, ""),
      }),
    );

  beforeEach(() => get.mockReset());

  it("needs the customer's consent, except in the web edition", () => {
    expect(create("android").canActivate(screen)).toBe(true);
    expect(get).not.toHaveBeenCalled();

    get.mockReturnValue(of(""));
    create("lumora").canActivate(screen);
    const url = "https://shop.example/qem/tracker/track?pageName=products.prints.page";
    expect(get).toHaveBeenCalledExactlyOnceWith(url, { responseType: "text" });
  });

  it("shows one answer after the other, and lets nothing of them run", () => {
    const guard = create("lumora");
    get
      .mockReturnValueOnce(of("<i id=one></i>"))
      .mockReturnValueOnce(of("<i id=two></i><script>1</script>"));
    guard.canActivate(screen);
    guard.canActivate(screen);
    expect(document.querySelector("#one")).toBeNull();
    expect(document.querySelector("#two")?.parentElement?.innerHTML).toBe('<i id="two"></i>');
  });

  it("never holds a screen up", () => {
    const warn = vi.spyOn(console, "warn").mockReturnValue();
    get.mockReturnValue(throwError(() => new Error("blocked")));
    expect(create("lumora").canActivate(screen)).toBe(true);
    expect(warn).toHaveBeenCalledOnce();
  });
});
