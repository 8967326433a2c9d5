import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { find, findAll, render, settle } from "../testing/driver";
import { SvgIconComponent } from "./SvgIconComponent";
import { SvgIconService } from "./SvgIconService";

@Component({
  imports: [SvgIconComponent],
  template: `<ui-svg-icon [imageUrl]="url" size="16" color="red" /><ui-svg-icon imageUrl="images/close.svg" />`,
})
class Screen {
  url = "images/close";
}

function goOffline(): HttpTestingController {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  return TestBed.inject(HttpTestingController);
}

function renderOffline() {
  const http = goOffline();
  return { ...render(Screen), http };
}

const shown = () => findAll("ui-svg-icon svg").map(({ id }) => id);

it("strokes an icon of the set in its colour, and leaves it unfilled", async () => {
  render(Screen);
  await expect.poll(shown).toHaveLength(2);
  expect(getComputedStyle(find("svg path"))).toMatchObject({
    stroke: "rgb(255, 0, 0)",
    fill: "none",
  });
  expect(find("svg").getBoundingClientRect().width).toBe(16);
});

it("asks once for a file, and shows the newest whichever comes last", async () => {
  const { set, http } = renderOffline();
  set({ url: "images/plus" });
  http.expectOne("images/plus.svg").flush('<svg id="plus"/>');
  http.expectOne("images/close.svg").flush('<svg id="close"/>');
  await expect.poll(shown).toEqual(["plus", "close"]);
});

it("asks for no icon that came ahead with the others", async () => {
  const http = goOffline();
  const preloading = TestBed.inject(SvgIconService).preload("images/icons.json");
  http.expectOne("images/icons.json").flush({ "images/close.svg": '<svg id="close"/>' });
  await preloading;
  render(Screen);
  await expect.poll(shown).toEqual(["close", "close"]);
  http.verify();
});

it("asks again after a failure, and runs nothing that the file holds", async () => {
  const { set, http } = renderOffline();
  http.expectOne("images/close.svg").error(new ProgressEvent("error"));
  await settle();
  set({ url: "images/close.svg" });
  http
    .expectOne("images/close.svg")
    .flush('<svg id="close" onclick="f()"><script>f()</script></svg>');
  await expect.poll(shown).toEqual(["close"]);
  expect(find("svg").outerHTML).not.toContain("f()");
});
