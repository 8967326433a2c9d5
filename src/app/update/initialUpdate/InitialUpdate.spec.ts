/*
 * Plays the screen of the first offline data against a fake container, from the search at the
 * start to the way into the shop. The tests watch the action button, whose text key tells the
 * state of the download: Start, Pause, Resume or Retry. As the search and the start are
 * asynchronous, they poll for the next state before they act.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import "../../shared/filters/filters";
import "../../templates";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { createUpdate, createUpdateService, FakeContainer } from "../testing/FakeContainer";
import "./InitialUpdate";

const goToStartPage = vi.fn();
let screen: angular.IScope;

/**
 * `prepare` runs before the component is compiled, because the screen searches by itself as soon
 * as it exists. It comes after the default answer of `check`, so a test can replace that answer.
 */
function start(prepare: (container: FakeContainer) => void = () => {}) {
  const container = new FakeContainer();
  const update = createUpdate();
  container.updates.check.mockResolvedValue(update);
  prepare(container);
  const updates = createUpdateService(container);
  const { compile } = startOlderFramework({
    UpdateService: updates,
    RuntimeService: container.runtime,
    DeviceStatusService: {
      getDeviceOnline: () => container.online,
      addOnlineListener: (listener: (online: boolean) => void) => container.onOnline.add(listener),
      waitDeviceOnline: async () => true,
    },
    WorkflowService: { goToStartPage },
    DialogService: {},
    Router: {},
  });
  const { element, scope } = compile("<initial-update></initial-update>");
  screen = scope;
  const button = () => element[0].querySelector<HTMLElement>(".btn");
  // A text that ends in "performPause" gives "Pause" as the action; without a button it is
  // undefined, and `press` would throw.
  return {
    container,
    update,
    /** The end of the key of the action button's text. */
    action: () => /perform(\w+)/.exec(button()?.textContent ?? "")?.[1],
    press: () => button()!.click(),
    isWifiOnly: () => element[0].querySelector("input")?.checked,
    error: () => element[0].querySelector<HTMLElement>(".outcome.bad p")?.textContent,
    setOnline(online: boolean) {
      // Stored first, so that a listener that asks `getDeviceOnline` gets the new state.
      container.online = online;
      container.onOnline.trigger(online);
    },
  };
}

beforeEach(() => {
  nuvel.messages = {};
  goToStartPage.mockClear();
});
// Ends the screen of this test before the next one starts its own.
afterEach(() => screen.$destroy());

const onCellular = (container: FakeContainer) => {
  container.connection = qem.runtime.NetworkConnectionClass.CELL;
};

describe("the first offline data", () => {
  it("comes by itself over Wi-Fi, once, and leads to the shop", async () => {
    const { container, update, action } = start();
    // "Pause" on the button means that the download is running.
    await expect.poll(action).toBe("Pause");
    expect(container.updates.apply).toHaveBeenCalledOnce();
    expect(container.updates.setMeteredConnectionAllowed).toHaveBeenCalledExactlyOnceWith(false);
    container.tell("onUpdateApplied", update);
    // The polling also proves that the start page is asked for only once.
    await expect.poll(() => goToStartPage.mock.calls).toEqual([[true]]);
  });

  it("waits for the user elsewhere, whose press allows the mobile network, and can be paused", async () => {
    const { container, action, press, isWifiOnly } = start(onCellular);
    await expect.poll(action).toBe("Start");
    expect(container.updates.apply).not.toHaveBeenCalled();
    expect(isWifiOnly()).toBe(true);
    // The first press starts the download, the second pauses it and the third resumes it; each
    // name is what the button offers afterwards.
    for (const next of ["Pause", "Resume", "Pause"]) {
      press();
      await expect.poll(action).toBe(next);
    }
    expect(isWifiOnly()).toBe(false);
    // False comes from the start of the screen and true from the first press. Pausing and resuming
    // don't set it again.
    expect(container.updates.setMeteredConnectionAllowed.mock.calls).toEqual([[false], [true]]);
  });

  it("can go on when the connection is back", async () => {
    const { container, action, press, setOnline } = start();
    await expect.poll(action).toBe("Pause");
    setOnline(false);
    // Without a connection no action is offered at all.
    expect(action()).toBeUndefined();
    setOnline(true);
    expect(action()).toBe("Resume");
    press();
    // It has never stopped, and the container refuses to resume such a one.
    expect(container.updates.resume).not.toHaveBeenCalled();
    expect(action()).toBe("Pause");
  });

  it("that has not begun still can when the connection is back", async () => {
    const { action, setOnline } = start(onCellular);
    await expect.poll(action).toBe("Start");
    setOnline(false);
    setOnline(true);
    // Not "Resume", as it would be for a download that had begun before the connection was lost.
    expect(action()).toBe("Start");
  });

  it("is not needed twice", async () => {
    // Null means that nothing has to be loaded, so the screen leads straight on.
    start((container) => container.updates.check.mockResolvedValue(null));
    await expect.poll(() => goToStartPage.mock.calls).toEqual([[true]]);
  });
});

describe("a failure offers another try", () => {
  it("of the search", async () => {
    // Only the first search fails; the retry gets the update that `start` has set as the lasting
    // answer.
    const { action, error, press } = start((container) =>
      container.updates.check.mockRejectedValueOnce(new Error("no answer")),
    );
    await expect.poll(action).toBe("Retry");
    expect(error()).toContain("initialUpdateError.message");
    press();
    await expect.poll(action).toBe("Pause");
    expect(error()).toBeUndefined();
  });

  it("when there was no space", async () => {
    const full = createUpdate();
    // The search itself succeeds here; it is the installation that fails for lack of space.
    full.setNotEnoughStorageSpace(true);
    const { action, error } = start((container) =>
      container.updates.check.mockResolvedValueOnce(full),
    );
    await expect.poll(action).toBe("Retry");
    expect(error()).toContain("insufficientStorageSpace");
  });
});
