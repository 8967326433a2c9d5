import { ApplicationRef } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { afterEach, expect, it } from "vitest";
import { ToasterService as UiToasterService } from "@/vrx-ui/toast/ToasterService";
import { ToasterService } from "../../services/ToasterService";
import { stub } from "../../testing/stub";
import { hideFailure, showFailure } from "./failure";

afterEach(() => void TestBed.resetTestingModule());

function getMessages(): string[] {
  TestBed.inject(ApplicationRef).tick();
  return [...document.querySelectorAll(".nuvel-ui-toast, ui-toast-container")].map(
    ({ textContent }) => textContent.trim(),
  );
}

it("a failure makes room for the next one, whoever tells it, and goes with the next attempt", async () => {
  const page = new ToasterService(
    stub({ getToaster: () => new qem.notification.NuvelUiToaster() }),
  );
  const partner = TestBed.inject(UiToasterService);
  showFailure(page, "The cart has changed");
  expect(getMessages()).toEqual(["The cart has changed"]);
  showFailure(partner, "The partner has refused it");
  await expect.poll(getMessages).toEqual(["The partner has refused it"]);
  showFailure(page, "The server is silent");
  await expect.poll(getMessages).toEqual(["The server is silent"]);
  // Before it can be seen.
  hideFailure();
  await expect.poll(getMessages).toEqual([]);
});
