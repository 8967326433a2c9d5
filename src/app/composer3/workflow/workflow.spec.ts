import { provideLocationMocks } from "@angular/common/testing";
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { provideRouter, Router } from "@angular/router";
import { expect, it } from "vitest";
import { deltaPriceString } from "./deltaPriceString";
import { WorkflowRoutingManagerService } from "./WorkflowRoutingManagerService";

@Component({ selector: "book-wizard", template: "" })
class SimpleBookWizard {}

@Component({ selector: "book-editor", template: "" })
class SimpleBookEditor {}

it("only a finished navigation that doesn't stay between wizard and editor leaves the workflow", async () => {
  const book = [
    { path: "wizard", component: SimpleBookWizard },
    { path: "editor", component: SimpleBookEditor },
  ];
  const routes = [
    { path: "book", children: book },
    { path: "refused", canActivate: [() => false], children: [] },
    { path: "cart", children: [] },
  ];
  TestBed.configureTestingModule({ providers: [provideRouter(routes), provideLocationMocks()] });
  const router = TestBed.inject(Router);
  const left: string[] = [];
  TestBed.inject(WorkflowRoutingManagerService).isLeavingWorkflow$.subscribe(() =>
    left.push(router.url),
  );
  for (const url of ["/book/wizard", "/book/editor", "/refused", "/cart"])
    await router.navigateByUrl(url);
  expect(left).toEqual(["/book/wizard", "/cart"]);
});

it("a difference of prices has a sign, unless there is none", () => {
  const amount = nuvel.formatter.formatPrice(2.5);
  const texts = [12.5, 7.5, 10, Number.NaN].map((price) => deltaPriceString(price, 10));
  expect(texts).toEqual([`+ ${amount}`, `- ${amount}`, "", ""]);
});
