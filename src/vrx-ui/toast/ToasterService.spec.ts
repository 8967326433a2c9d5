/*
 * Drives the toaster in a browser page and reads the outcome from the document: which toast is
 * visible, in what order toasts close, and what a pointer would hit. Closing may take time, so
 * results after a close are polled.
 */
import { ApplicationRef } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { afterEach, expect, it } from "vitest";
import { find, findAll } from "../testing/driver";
import { ToasterService } from "./ToasterService";

/**
 * Longer than a test lasts, so these toasts go only when something closes them.
 */
const FOREVER = 600_000;

afterEach(() => void TestBed.resetTestingModule());

function shown(): string[] {
  TestBed.inject(ApplicationRef).tick();
  // Waiting toasts are in the document too, but undisplayed, which makes their height 0.
  const toasts = findAll("ui-toast-container").filter(({ offsetHeight }) => offsetHeight > 0);
  return toasts.map(({ textContent }) => textContent ?? "");
}

it("shows one toast at a time, an urgent one first and at once", async () => {
  const toaster = TestBed.inject(ToasterService);
  toaster.showSimpleMessageToast("first", FOREVER);
  toaster.showSimpleMessageToast("brief", 1);
  toaster.showSimpleMessageToast("withdrawn", FOREVER).close();
  toaster.showSimpleMessageToast("last", FOREVER);
  // `withdrawn` has left the queue already, so only `brief` and `last` wait.
  expect([shown(), toaster.queuedToastsCount]).toEqual([["first"], 2]);

  toaster.showSimpleMessageToast("urgent", FOREVER, true);
  expect(shown()).toEqual(["urgent"]);
  toaster.closeCurrentToast();
  // `brief` gets its turn after `urgent` and runs out by itself, which brings up `last`.
  await expect.poll(shown).toEqual(["last"]);
});

it("releases waiting toasts too when all are closed", async () => {
  const toaster = TestBed.inject(ToasterService);
  const closed: string[] = [];
  for (const text of ["shown", "waiting"]) {
    toaster
      .showSimpleMessageToast(text, FOREVER)
      .onClosed()
      .subscribe(() => closed.push(text));
  }
  toaster.closeAllToasts();
  await expect.poll(() => closed).toEqual(["waiting", "shown"]);
  expect(findAll(".cdk-overlay-pane")).toEqual([]);
  expect(toaster.getActiveToast()).toBeNull();
});

it("undoes once however often its button is hit", async () => {
  let undone = 0;
  const toaster = TestBed.inject(ToasterService);
  toaster.showSimpleUndoToast("Page supprimée", () => undone++, "Annuler", FOREVER);
  // Message and button label meet without a space in `textContent`.
  expect(shown()).toEqual(["Page suppriméeAnnuler"]);
  find(".undoField").click();
  find(".undoField").click();
  await expect.poll(shown).toEqual([]);
  expect(undone).toBe(1);
});

it("lets the buttons above it be pressed", async () => {
  TestBed.inject(ToasterService).showSimpleMessageToast("Votre lot passe à 8 cartes.", FOREVER);
  const { left, top, width } = find(".cdk-overlay-pane").getBoundingClientRect();
  // `elementFromPoint` passes over boxes with `pointer-events: none`, so a point 5px inside the
  // pane must hit the page.
  const getTarget = () => document.elementFromPoint(left + width / 2, top + 5);
  await expect.poll(() => getTarget()?.closest(".cdk-overlay-container") ?? null).toBeNull();
});
