import { TestBed } from "@angular/core/testing";
import { Router } from "@angular/router";
import { BehaviorSubject } from "rxjs";
import { expect, it, vi } from "vitest";
import { SvgIconService } from "@/vrx-ui/icon/SvgIconService";
import { UrlResolver as WidgetUrlResolver } from "@/vrx-ui/UrlResolver";
import { UrlResolver } from "../../services/branding/UrlResolver";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { SideNavigationService } from "../../services/SideNavigationService";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { NavigationLogo } from "./NavigationLogo";

function showLogo(
  device: string,
  platform: string,
  inputs: Readonly<Record<string, unknown>> = {},
) {
  const hasRoom = new BehaviorSubject(false);
  const router = { navigateByUrl: vi.fn() };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: VistrelXApp, useValue: { device, platform } },
      { provide: CssUtilsService, useValue: { isMediumLandscape$: hasRoom } },
      { provide: WorkflowService, useValue: {} },
      { provide: Router, useValue: router },
      { provide: SideNavigationService, useValue: new SideNavigationService() },
      { provide: WidgetUrlResolver, useExisting: UrlResolver },
    ],
  });
  const fixture = TestBed.createComponent(NavigationLogo);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const host: HTMLElement = fixture.nativeElement;
  const describeLogo = () => {
    fixture.detectChanges();
    const logo = host.querySelector("main-logo");
    const size = logo && (logo.classList.contains("logo--small") ? "small logo" : "logo");
    return [host.querySelector(".SideNavigationToggle") && "menu", size]
      .filter(Boolean)
      .join(" and ");
  };
  return { host, hasRoom, router, describeLogo };
}

it.each([
  ["phone", "android", "menu"],
  ["tablet", "android", "menu and logo"],
  ["desktop", "browser", "logo"],
  ["phone", "lumora", "small logo"],
  ["tablet", "lumora", "logo"],
])("on a %s with the platform %s there is the %s", (device, platform, expected) => {
  expect(showLogo(device, platform).describeLogo()).toBe(expected);
});

it("follows the window's size when asked to", () => {
  const { hasRoom, describeLogo } = showLogo("tablet", "android", { responsive: true });
  expect(describeLogo()).toBe("menu");
  hasRoom.next(true);
  expect(describeLogo()).toBe("menu and logo");
});

it("opens the start page where there is no menu", () => {
  const { host, router } = showLogo("desktop", "browser", { clickable: true });
  host.querySelector("button")!.click();
  expect(router.navigateByUrl).toHaveBeenCalledExactlyOnceWith("/");
});

it("takes its sign from the platform server where the page lies elsewhere", () => {
  const getIcon = vi.spyOn(SvgIconService.prototype, "getIcon").mockResolvedValue("<svg/>");
  showLogo("desktop", "lumora", { showBurgerMenu: true });
  const address = qem.getAbsoluteUrl("/qem/vrxData/images/burgermenu.svg");
  expect(getIcon).toHaveBeenCalledExactlyOnceWith(address);
});
