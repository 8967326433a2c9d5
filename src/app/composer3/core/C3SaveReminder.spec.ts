import { TestBed } from "@angular/core/testing";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { ProjectService } from "../../project/ProjectService";
import { DialogService } from "../../services/dialog/DialogService";
import { createApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { C3SaveReminder } from "./C3SaveReminder";

const itemOf = (id: number, tag = "") =>
  stub<CompositionCartItem>({
    getProduct: () => stub({ getId: () => id, hasTag: (asked) => asked === tag }),
  });

function setUp(editor: object = { saveReminderTimeout: 300 }) {
  const state = { item: itemOf(1), isUnsaved: true };
  const ask = vi.fn(() => Promise.reject<never>(false));
  const save = vi.fn(async () => true);
  const projects = { tenzoOfferSaveProject: vi.fn(), tenzoPerformMandatoryProjectSave: vi.fn() };
  const dialogs = stub<DialogService>({ openWithPromise: ask, hasOpenDialogs: () => false });
  TestBed.configureTestingModule({
    providers: [
      { provide: VistrelXApp, useValue: createApp({ branding: { editor } }) },
      { provide: DialogService, useValue: dialogs },
      { provide: ProjectService, useValue: stub<ProjectService>(projects) },
    ],
  });
  const reminder = TestBed.runInInjectionContext(
    () =>
      new C3SaveReminder({
        getActiveCartItem: () => state.item,
        projectHasUnsavedChanges: async () => state.isUnsaved,
        saveProject: save,
      }),
  );
  /** Lets this many seconds pass, and tells how often the user has been asked so far. */
  const askedAfter = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return ask.mock.calls.length;
  };
  return { reminder, state, ask, save, projects, dialogs, askedAfter };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  TestBed.resetTestingModule();
});

describe("the reminder", () => {
  it("counts once from the first unsaved change, and again after it was skipped", async () => {
    const { reminder, askedAfter } = setUp();
    await Promise.all([reminder.setSaveReminder(), reminder.setSaveReminder()]);
    await askedAfter(200);
    await reminder.setSaveReminder();
    expect([await askedAfter(99), await askedAfter(1), await askedAfter(300)]).toEqual([0, 1, 2]);
  });

  it("leaves a saved design alone", async () => {
    const { reminder, state, askedAfter } = setUp();
    state.isUnsaved = false;
    await reminder.setSaveReminder();
    expect(await askedAfter(1000)).toBe(0);
  });

  it("waits while a panel is open, but not while only a page is", async () => {
    const { reminder, askedAfter } = setUp();
    const panel: nuvel.ui.Layer = { end: () => "stays" };
    const page = { ...panel, isWorkplace: true };
    for (const layer of [page, panel]) nuvel.ui.layers.add(layer);
    await reminder.setSaveReminder();
    expect(await askedAfter(325)).toBe(0);
    nuvel.ui.layers.remove(panel);
    expect(await askedAfter(5)).toBe(1);
    nuvel.ui.layers.remove(page);
  });

  it.each([
    ["rests after a save", true, 1],
    ["returns after a cancelled save", false, 2],
  ])("%s", async (_, isSaved, expected) => {
    const { reminder, dialogs, save, askedAfter } = setUp();
    dialogs.openWithPromise = vi.fn().mockResolvedValue(true);
    save.mockResolvedValue(isSaved);
    await reminder.setSaveReminder();
    await askedAfter(600);
    expect(save).toHaveBeenCalledTimes(expected);
  });

  it("is switched off for one product only", () => {
    const { reminder, state } = setUp();
    reminder.setSaveReminderDisabled(true);
    const timeouts = [1, 2].map((id) => {
      state.item = itemOf(id);
      return reminder.getSaveReminderTimeout();
    });
    expect(timeouts).toEqual([0, 300]);
  });
});

it.each([
  ["demanded for a tagged product", "book", true, [1, 0]],
  ["offered for another", "mug", true, [0, 1]],
  ["not mentioned unless the retailer wants it", "mug", false, [0, 0]],
])("before an order, saving is %s", async (_, tag, autoSave, expected) => {
  const { reminder, state, projects } = setUp({
    autoSave,
    mandatorySaveForProductsWithTags: ["book"],
  });
  state.item = itemOf(1, tag);
  await reminder.handleAutoSave();
  const saves = [projects.tenzoPerformMandatoryProjectSave, projects.tenzoOfferSaveProject];
  expect(saves.map(({ mock }) => mock.calls.length)).toEqual(expected);
});
