/*
 * Drives an UpdateService through a FakeContainer and compares the events that reach its
 * listeners, in their order, with the expected ones. The market check and the portfolio calls are
 * spies on the global qem objects, shared by all the tests, so a hook restores the default answer
 * before each one. A test sets up the container's answers, creates the service, starts recording
 * and then acts, because the service reads the container from its constructor on. The later tests
 * cover the state between events: the selected update, the stored prices and the question asked on
 * quitting.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { QuitAppService } from "../services/device/QuitAppService";
import { unsavedWork } from "../services/unsavedWork";
import { stub } from "../testing/stub";
import { createUpdate, createUpdateService, FakeContainer } from "./testing/FakeContainer";
import type { UpdateService } from "./UpdateService";

/** What the screens hear of. */
function record(updates: UpdateService): readonly string[] {
  // The returned array stays live: listeners go on filling it after the return, so a test records
  // before it acts and compares afterwards.
  const events: string[] = [];
  updates.onSearchUpdate().add(() => events.push("search"));
  updates.onUpdateUpToDate().add(() => events.push("up to date"));
  updates.onUpdateFailed().add(() => events.push("failed"));
  updates.onUpdateApplied().add(() => events.push("applied"));
  updates.onCartItemsChanged().add(() => events.push("cart changed"));
  updates.onShowOfflineReminder().add(({ show }) => show && events.push("reminder"));
  // The service sends false when the market check has no news; neither branch takes it, so it
  // leaves no event. A market update is recorded by its status, offline data as "content".
  updates.waitForUpdate().add((update) => {
    if (update instanceof qem.core.Update) events.push(update.getStatus());
    else if (update) events.push("content");
  });
  return events;
}

/**
 * A check that gets through ends with both portfolio calls, so they are replaced here as well.
 */
const checkMarket = vi.spyOn(qem.core.update, "check");
vi.spyOn(qem.core.session, "refreshPortfolio").mockResolvedValue();
vi.spyOn(qem.portfolio.portfolio, "update").mockResolvedValue(false);

// Storage carries the reminder setting and the container's last update time, which would otherwise
// pass from one test to the next. The answer "OK" counts as no news.
beforeEach(() => {
  localStorage.clear();
  checkMarket.mockResolvedValue(new qem.core.Update("OK", ""));
});

describe("a search by the user", () => {
  const news = async () => createUpdate();
  const nothing = async () => null;
  const failure = async () => Promise.reject(new Error("no answer"));

  // The columns are runtime, operation mode, market status, the container's answer and the
  // expected events. In "needs no data" and "has no data" the container has news but isn't asked:
  // a phone that works online leaves the content on the server, and a browser has none of its own.
  // An optional version suppresses "up to date", while a critical or disabled one skips the
  // content check altogether.
  it.each([
    ["finds nothing", "osx", "offline", "OK", nothing, ["search", "up to date"]],
    ["finds data", "osx", "offline", "OK", news, ["search", "content"]],
    ["needs no data", "phone", "online", "OK", news, ["search", "up to date"]],
    ["has no data", "browser", "online", "OK", news, ["search", "up to date"]],
    [
      "finds both",
      "phone",
      "offline",
      "OPTIONAL_UPDATE",
      news,
      ["search", "OPTIONAL_UPDATE", "content"],
    ],
    [
      "keeps an announced version",
      "phone",
      "online",
      "OPTIONAL_UPDATE",
      nothing,
      ["search", "OPTIONAL_UPDATE"],
    ],
    [
      "stops at an old version",
      "phone",
      "offline",
      "CRITICAL_UPDATE",
      news,
      ["search", "CRITICAL_UPDATE"],
    ],
    ["stops when switched off", "osx", "offline", "DISABLED", news, ["search", "DISABLED"]],
    ["fails", "osx", "offline", "OK", failure, ["search", "failed"]],
  ] as const)("%s", async (_, runtime, operationMode, status, check, expected) => {
    const container = new FakeContainer(runtime);
    container.updates.check.mockImplementation(check);
    checkMarket.mockResolvedValue(new qem.core.Update(status, ""));
    const updates = createUpdateService(container, { operationMode });
    const events = record(updates);
    await updates.checkForUpdate(true);
    expect(events).toEqual(expected);
  });

  // Both calls reject, but the second isn't the user's, so it adds neither "search" nor "failed".
  // The first failure also has to release the running check, or no later one could ask again.
  it("does not go on for ever when the server is down", async () => {
    checkMarket.mockRejectedValue(new Error("down"));
    const updates = createUpdateService(new FakeContainer());
    const events = record(updates);
    await expect(updates.checkForUpdate(true)).rejects.toThrow("down");
    await expect(updates.checkForUpdate()).rejects.toThrow("down");
    expect(events).toEqual(["search", "failed"]);
  });
});

it("searches for nothing inside the device's photo application", async () => {
  const updates = createUpdateService(new FakeContainer(), { photosExtensionMode: true });
  const events = record(updates);
  await updates.checkForUpdate(true);
  expect(events).toEqual([]);
});

it("asks once when the answer itself says that the client is switched off", async () => {
  // Services from earlier tests still listen on this global list and would each start a check of
  // their own. It must be emptied before the new service adds its listener.
  qem.onClientDisabled().clear();
  const updates = createUpdateService(new FakeContainer());
  checkMarket.mockClear().mockImplementation(async () => {
    // Lets checkForMarketUpdate store its promise first. Triggered synchronously, the listener
    // would find no running check and start another, again and again.
    await Promise.resolve();
    qem.onClientDisabled().trigger(491);
    throw new Error("switched off");
  });
  await expect(updates.checkForMarketUpdate()).rejects.toThrow("switched off");
  // The listener's check joined the running one instead of asking anew.
  expect(checkMarket).toHaveBeenCalledOnce();
});

describe("without a connection", () => {
  const day = 86400000;

  // The reminder falls due after 28 days. The first age is an hour short of that, which leaves
  // room for the time the test takes; the second is a minute past it, and delay only adds to it.
  // The last row has age 0 and reminders disabled, yet a user's own search overrides both.
  it.each([
    ["soon after an update", "osx", 28 * day - 3600000, false, false, []],
    ["long after an update", "osx", 28 * day + 60000, false, false, ["reminder"]],
    ["in a browser, which has nothing to update", "browser", 99 * day, false, false, []],
    ["when nobody wants to be reminded", "osx", 99 * day, true, false, []],
    ["when the user searches", "osx", 0, true, true, ["search", "reminder"]],
  ])("%s", async (_, id, age, disabled, triggeredByUser, expected) => {
    const container = new FakeContainer(id);
    container.online = false;
    // Set before the service exists, since its constructor starts looking up the last update.
    container.lastApplied = Date.now() - age;
    const updates = createUpdateService(container);
    updates.setReminderDisabled(disabled);
    const events = record(updates);
    await updates.checkForUpdate(triggeredByUser);
    expect(events).toEqual(expected);
  });
});

it("forces the data to follow a newly installed application", async () => {
  const getApplicationInfo = async () => ({ packageName: "test", lastUpdateTs: 1700000000000 });
  const page = { localStorage, garrow: { phone: { core: { getApplicationInfo } } } };
  // Both services share one storage. The first finds no stored time and forces the update; the
  // second finds 1700000000000, which is not below the reported time, and doesn't.
  const forced = async () => {
    const updates = createUpdateService(new FakeContainer(), { window: page });
    await updates.retrieveLastContainerUpdateDate();
    return updates.isIncrementalUpdateForced();
  };
  expect([await forced(), await forced()]).toEqual([true, false]);
});

describe("after an update", () => {
  const item = (id: number, problem?: string) => ({
    id,
    price: 10,
    problem,
    getId: () => id,
    // Reads the property at every call, so a price changed during the update shows in the
    // comparison.
    getPrice() {
      return this.price;
    },
  });
  type Item = ReturnType<typeof item>;
  // The service constructs its own validator, so the spies have to sit on the prototype.
  const { prototype } = qem.update.CartItemValidator;
  const repair = vi.spyOn(prototype, "repairCartItem").mockResolvedValue(stub({}));
  const checkItem = vi.spyOn(prototype, "checkCartItem");

  beforeEach(() => {
    repair.mockClear();
    // Set again for every test, because one of them makes the check reject. A missing product
    // makes an item invalid, any other problem leaves it valid but in need of repair, and no
    // problem means neither.
    checkItem.mockImplementation(async (source) => {
      const { problem } = source as unknown as Item;
      return stub<Awaited<ReturnType<typeof prototype.checkCartItem>>>({
        isValid: () => problem !== "PRODUCT_MISSING",
        hasProblems: () => problem !== undefined,
        getSourceCartItem: () => source,
      });
    });
  });

  async function update(items: readonly Item[], meanwhile = () => {}) {
    const container = new FakeContainer();
    const removed: object[] = [];
    const updates = createUpdateService(container, {
      items,
      removeItem: (gone) => removed.push(gone),
    });
    const events = record(updates);
    const news = createUpdate();
    updates.announceUpdate(news);
    await updates.applyIncrementalUpdate(() => {});
    // Runs after the prices were stored at the start of the update and before they are compared at
    // its end.
    meanwhile();
    container.tell("onUpdateApplied", news);
    // The cart is checked asynchronously after the container's message, so "applied" arrives
    // later.
    await expect.poll(() => events).toContain("applied");
    // Drops the "content" event that the announcement itself caused.
    return { events: events.slice(1), removed };
  }

  it("the cart loses what is no longer sold and keeps the rest in repair", async () => {
    // Item 1 is removed, item 2 is repaired and item 3 is left alone.
    const items = [item(1, "PRODUCT_MISSING"), item(2, "RESOURCES_MISSING"), item(3)];
    const { events, removed } = await update(items);
    expect(events).toEqual(["cart changed", "applied"]);
    expect(removed).toEqual([items[0]]);
    expect(repair).toHaveBeenCalledOnce();
  });

  it("the customer hears of new prices", async () => {
    const changed = item(1);
    const raise = () => {
      changed.price = 12;
    };
    // The price goes from 10 to 12 in the first update and stays at 10 in the second, which
    // therefore reports no change.
    expect((await update([changed], raise)).events).toEqual(["cart changed", "applied"]);
    expect((await update([item(1)])).events).toEqual(["applied"]);
  });

  it("the screens go on even when the cart can't be checked", async () => {
    checkItem.mockRejectedValue(new Error("no catalogue"));
    // The failed check is caught and logged, and the applied event still follows, without "cart
    // changed".
    expect((await update([item(1)])).events).toEqual(["applied"]);
  });
});

it("asks before the application quits during an update, and leaves an editor's own question alone", async () => {
  nuvel.messages["app.update.quitApp.confirm"] = "Stop the update?";
  const container = new FakeContainer();
  const confirm = vi.fn(async () => true as const);
  const quitting = new QuitAppService(stub(container.runtime), { confirm });
  const updates = createUpdateService(container, { quitting });
  const install = async () => {
    const news = createUpdate();
    updates.announceUpdate(news);
    await updates.applyIncrementalUpdate(() => {});
    return news;
  };
  const askEditor = vi.fn();

  // Ending the update takes its question away, so closing quits at once.
  container.tell("onUpdateAborted", await install());
  container.onClose.trigger(null);
  expect([container.quitApp.mock.calls.length, updates.hasSelectedUpdate()]).toEqual([1, false]);

  const second = await install();
  // The editor's listener replaces the update's. The failure then removes the update's own
  // listener and nothing else, so closing still reaches the editor.
  quitting.setQuitAppListener(askEditor);
  container.tell("onUpdateFailed", second);
  container.onClose.trigger(null);
  expect(askEditor).toHaveBeenCalledOnce();
});

it("restarts at once only when nothing would be lost by it", () => {
  const container = new FakeContainer();
  const updates = createUpdateService(container);
  const cart = { isFull: true };
  unsavedWork.keep({ place: "application", isUnsaved: () => cart.isFull });
  // With a full cart the quit waits for an answer; with an empty one it happens within the call
  // itself.
  updates.restartApp();
  expect(container.quitApp).not.toHaveBeenCalled();
  cart.isFull = false;
  updates.restartApp();
  expect(container.quitApp).toHaveBeenCalledExactlyOnceWith(true);
});

it("is up to date when an update ends while it is being paused", async () => {
  const container = new FakeContainer();
  container.updates.pause.mockImplementation(async (update) => {
    // The update ends before pause resolves: the applied event clears the selection, and the
    // finished update that pause returns must not be selected again.
    update.setStatus("APPLIED");
    container.tell("onUpdateApplied", update);
    return update;
  });
  const updates = createUpdateService(container);
  updates.announceUpdate(createUpdate());
  await updates.applyIncrementalUpdate(() => {});
  await updates.pause();
  expect(updates.isUpToDate()).toBe(true);
});

it("refuses an update for which the device lacks the space", async () => {
  const container = new FakeContainer();
  const updates = createUpdateService(container);
  const news = createUpdate();
  // The lack of space is noticed before the container is asked to apply anything. The update is
  // withdrawn first, so the device counts as up to date although the call rejects.
  news.setNotEnoughStorageSpace(true);
  updates.announceUpdate(news);
  const failed = vi.fn();
  updates.onUpdateFailed().add(failed);
  const error = { name: "ResourceUpdateError", type: "insufficientStorageSpace" };
  await expect(updates.applyIncrementalUpdate(() => {})).rejects.toMatchObject(error);
  expect(failed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(error));
  expect(container.updates.apply).not.toHaveBeenCalled();
  expect(updates.isUpToDate()).toBe(true);
});

it.each<[string, (updates: UpdateService, container: FakeContainer) => Promise<unknown>]>([
  [
    "its server can't be reached any more",
    (updates, container) => {
      // A failed content check withdraws an update that is still ready, and the call itself
      // resolves.
      container.updates.check.mockRejectedValue(new Error("no answer"));
      return updates.checkForUpdate();
    },
  ],
  [
    "it stops for want of a connection",
    async (updates, container) => {
      await updates.applyIncrementalUpdate(() => {});
      const update = updates.selectedUpdate!;
      // Must precede the message, whose handler asks the update whether it can be resumed.
      update.setStatus("PAUSED_DUE_TO_CONNECTIVITY");
      container.tell("onUpdatePaused", update);
    },
  ],
])("lets the customer order without an update when %s", async (_, lose) => {
  const container = new FakeContainer();
  const updates = createUpdateService(container);
  updates.announceUpdate(createUpdate("INCREMENTAL"));
  // Shows that the pending update counts at first, so the later result comes from losing it.
  expect(updates.isUpToDate()).toBe(false);
  await lose(updates, container);
  expect(updates.isUpToDate()).toBe(true);
});
