/*
 * Tests the abstract service by means of a subclass whose installation waits until the test calls
 * `finish` with a status or an error. This lets a test look at the service in the middle of an
 * installation. `createService` gives each test its own runtime and service and records the names
 * of the events in their order. The server's answers come from faults that are set before each
 * test.
 */
import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { config } from "@/nuvel/core/config";
import { type CompositionModel, provideCompositionModel } from "../core/composition-model";
import type { ProgressCallback } from "../core/progress";
import { Notification } from "../notification/notification";
import { portfolio } from "../portfolio/portfolio";
import type { Project } from "../project/project";
import { ProjectDescriptor } from "../project/project-descriptor";
import type { ProjectService } from "../project/project-service";
import { BrowserRuntime, NetworkConnectionClass } from "../runtime";
import { addFault, clearFaults, useShop } from "../testing/shop";
import { AbstractUpdateService } from "./abstract-update-service";
import { PauseReason, Update, UpdateStatus, UpdateType } from "./update";

useShop();

/**
 * What the server reports as its newest data. Devices with 4999 are behind, those with 5000 are up
 * to date.
 */
const LATEST_CHANGE = 5000;
const clearCompositionTemplateCache = vi.fn();
/**
 * The spy lets requests through and keeps their URLs, so that a test can count them.
 */
const open = vi.spyOn(XMLHttpRequest.prototype, "open");

/** A device whose installations run until the test ends them. */
class TestUpdateService extends AbstractUpdateService {
  lastApplied: number | null = null;
  projects: readonly Project[] = [];
  onProgress: ProgressCallback = () => {};
  /**
   * Does nothing until `performUpdate` puts the resolver of its promise here.
   */
  private end: (status: UpdateStatus | Error) => void = () => {};

  /**
   * Reads the field at each call, so that a test can set `lastApplied` after creating the service.
   */
  override getLastAppliedTimestamp = async () => this.lastApplied;
  override setLastCheckedTimestamp = async () => {};
  override initializeRuntimeSpecificFunctionality = async () => {};
  override shutdownRuntimeSpecificFunctionality = async () => {};
  override loadOfflineProjects = async () => this.projects;
  override resumeUpdate = vi.fn(async () => {});
  override abort = async () => this.finish(UpdateStatus.ABORTED);
  override prepareUpdate = async (type: UpdateType, timestamp: number) =>
    new Update(timestamp, 100, type);

  override performUpdate = vi.fn(async (update: Update, onProgress: ProgressCallback) => {
    // `pause` insists on IN_PROGRESS, and `followConnection` on an update that can be paused, so a
    // device has to set both.
    update.setStatus(UpdateStatus.IN_PROGRESS);
    update.setPausable(true);
    // Kept so that a test can report progress in the place of the container.
    this.onProgress = onProgress;
    // Errors resolve the promise too, so that the update stops being pausable whichever way it
    // ends.
    const end = await new Promise<UpdateStatus | Error>((resolve) => {
      this.end = resolve;
    });
    update.setPausable(false);
    if (end instanceof Error) throw end;
    update.setStatus(end);
    return update;
  });

  /** Containers can't tell why they were to stop. */
  override pauseUpdate = vi.fn(async () => this.finish(UpdateStatus.PAUSED_BY_USER));

  finish(status: UpdateStatus | Error): void {
    this.end(status);
  }

  async running(): Promise<void> {
    // `apply` and `resume` have asynchronous steps before they reach the installation, so the call
    // has to be waited for.
    await expect.poll(() => this.performUpdate).toHaveBeenCalled();
    // Forgets the call, so that the next `running` waits for another installation, such as the one
    // after a resume.
    this.performUpdate.mockClear();
  }
}

function createService() {
  const runtime = new BrowserRuntime();
  const service = new TestUpdateService(runtime);
  const events: string[] = [];
  for (const name of [
    "Available",
    "Started",
    "Resumed",
    "Paused",
    "Aborted",
    "Failed",
    "Applied",
  ]) {
    // The accessors have the same signature, so one of their names can stand for the type of all:
    // "Paused" gives `onUpdatePaused`.
    const accessor = `onUpdate${name}` as "onUpdateAvailable";
    service[accessor]().add(() => events.push(name));
  }
  return { runtime, service, events };
}

beforeAll(() => {
  const settings = { operatorId: "1", locale: "fr_FR", country: "FR" };
  for (const [key, value] of Object.entries(settings)) config.setValue(`kelo.${key}`, value);
  // The service appends its paths directly, hence the slash at the end.
  config.setValue("kelo.baseUrl", `${location.origin}/qem/kelo/`);
  provideCompositionModel({
    compositionService: { clearCompositionTemplateCache },
  } as unknown as CompositionModel);
  // Keeps the output quiet, since the service logs its steps and the failures that the tests
  // provoke.
  for (const level of ["log", "debug", "warn", "error"] as const) {
    vi.spyOn(console, level).mockImplementation(() => {});
  }
});

beforeEach(async () => {
  await clearFaults();
  // The id 7 comes back in the path below: the service puts it behind `latestChange/`.
  await addFault({ path: "qem/kelo/exportCustomer", times: 0, status: 200, body: { id: 7 } });
  const body = { timestamp: LATEST_CHANGE };
  await addFault({ path: "qem/kelo/latestChange/7", times: 0, status: 200, body });
  // Requests from earlier tests and from this preparation must not be counted.
  open.mockClear();
});

describe("a check", () => {
  it.each([
    ["the first data", null, UpdateType.INITIAL],
    ["newer data", LATEST_CHANGE - 1, UpdateType.INCREMENTAL],
    ["nothing newer", LATEST_CHANGE, undefined],
  ])("finds %s", async (_, lastApplied, expected) => {
    const { service, events } = createService();
    service.lastApplied = lastApplied;
    const check = service.check();
    // The very same promise, which proves that the second call has started no check of its own.
    expect(service.check()).toBe(check);
    const update = await check;
    // Without an update, `check` resolves with null, and the optional call turns that into
    // undefined.
    expect(update?.getType()).toBe(expected);
    expect(events).toEqual(expected ? ["Available"] : []);
    expect(service.getStatus()).toBe("READY");
  });

  it("begins anew after a failure", async () => {
    const { service } = createService();
    // Done while the customer id is still answered, so that the first check fails at the latest
    // change and not earlier.
    await service.initialize();
    const path = "qem/kelo/latestChange";
    await clearFaults();
    await addFault({ path, status: 500, body: { error: { type: "UNEXPECTED" } } });
    await expect(service.check()).rejects.toThrow();
    expect(service.getStatus()).toBe("NOT_INITIALIZED");
    await expect(service.check()).rejects.toThrow();
    const customerRequests = open.mock.calls.filter(([, url]) => /exportCustomer/.test(`${url}`));
    // One request comes from `initialize`, the other from the second check. The first check needed
    // none, but its failure has reset the service.
    expect(customerRequests).toHaveLength(2);
    expect(`${customerRequests[0]![1]}`).toContain("?country=FR&locale=fr_FR&opId=1&device=");
  });
});

describe("an installation", () => {
  it("renews all that was read from the old data", async () => {
    const { runtime, service, events } = createService();
    // Loads the old portfolio first, so that there is a product object that the update has to
    // replace.
    await portfolio.load();
    const product = (await portfolio.loadProducts())[0]!;
    const marks: string[] = [];
    const projectService = {
      // `getId` can be taken out of the project because the fake below doesn't use `this` in it.
      setProjectAvailable: async ({ getId }: Project) => marks.push(`${getId()} available`),
      setProjectUnavailable: async ({ getId }: Project) => marks.push(`${getId()} unavailable`),
    } as unknown as ProjectService;
    vi.spyOn(runtime, "getOfflineProjectService").mockReturnValue(projectService);
    const createProject = (id: string, productId: number, available: boolean) => {
      const descriptor = new ProjectDescriptor(id, "", "", productId, null, available);
      return { getId: () => id, getDescriptor: () => descriptor } as unknown as Project;
    };
    // The first is sold but marked unavailable, so it comes back. The second is sold and
    // available, so nothing is written. The third has a product that the shop doesn't know, so it
    // is marked unavailable.
    service.projects = [
      createProject("back", product.getId(), false),
      createProject("same", product.getId(), true),
      createProject("gone", 1, true),
    ];

    const update = (await service.check())!;
    const progress = vi.fn();
    const applying = service.apply(update, progress);
    await service.running();
    expect(service.getStatus()).toBe("UPDATE_IN_PROGRESS");
    service.onProgress(0.5, "key");
    expect(progress).toHaveBeenCalledWith(0.5, "key");
    // The notification is reached through a promise, so its progress arrives a little later than
    // the callback's.
    await expect.poll(() => Object.values(Notification.ONGOING)[0]?.getProgress()).toBe(0.5);
    service.finish(UpdateStatus.APPLIED);
    await applying;

    expect(events).toEqual(["Available", "Started", "Resumed", "Applied"]);
    // The projects are marked side by side, so their order is not fixed; sorting makes the
    // comparison stable.
    expect(marks.sort()).toEqual(["back available", "gone unavailable"]);
    // Another object for the same product shows that the portfolio was really loaded anew.
    expect((await portfolio.loadProducts())[0]).not.toBe(product);
    expect(clearCompositionTemplateCache).toHaveBeenCalled();
    expect(service.getStatus()).toBe("READY");
    // The notification is disposed of asynchronously, after `apply` has resolved.
    await expect.poll(() => Notification.ONGOING).toEqual({});
  });

  it("keeps the service to itself", async () => {
    const { service, events } = createService();
    const update = (await service.check())!;
    const [progress, other] = [vi.fn(), vi.fn()];
    const applying = service.apply(update, progress);
    await service.running();
    // Refused because of the status, and without a "Failed" event, as the list at the end shows:
    // the running installation concerns the same update.
    await expect(service.apply(update, other)).rejects.toThrow("Cannot apply update.");
    await expect(service.check()).rejects.toThrow("Cannot check for updates.");
    expect(service.getStatus()).toBe("UPDATE_IN_PROGRESS");
    service.onProgress(0.2);
    // The refused call never reaches `run`, so it can't take over the reports.
    expect(progress).toHaveBeenCalledOnce();
    expect(other).not.toHaveBeenCalled();
    await service.abort();
    // An abort is no error: the promise resolves, and the event tells what happened.
    await applying;
    expect(events).toEqual(["Available", "Started", "Resumed", "Aborted"]);
  });

  it("that fails is told once, and leaves the service ready", async () => {
    const { service, events } = createService();
    const update = (await service.check())!;
    const applying = service.apply(update);
    await service.running();
    service.finish(new Error("disk full"));
    await expect(applying).rejects.toThrow("disk full");
    // The error passes several handlers on its way, but one of them announces it.
    expect(events).toEqual(["Available", "Started", "Resumed", "Failed"]);
    expect(update.getStatus()).toBe(UpdateStatus.FAILED);
    expect((update.getError() as Error).message).toBe("disk full");
    expect(service.getStatus()).toBe("READY");
  });
});

describe("a pause", () => {
  const start = async () => {
    const created = createService();
    const update = (await created.service.check())!;
    const applying = created.service.apply(update);
    await created.service.running();
    // Empties the array that the listeners write to; a new array would receive no events. The
    // tests then see just what follows the start.
    created.events.length = 0;
    return { ...created, update, applying };
  };

  it("ends when the customer goes on, up to the end of the installation", async () => {
    const { service, update, applying, events } = await start();
    await service.pause(update);
    // Being paused is an ordinary end of `apply`, so this resolves.
    await applying;
    expect(update.getStatus()).toBe(UpdateStatus.PAUSED_BY_USER);
    await expect(service.pause(update)).rejects.toThrow("Update cannot be paused at this moment.");

    await service.resume(update);
    // `resume` comes back before the installation is reached, so this waits for the second call of
    // `performUpdate`.
    await service.running();
    expect(service.getStatus()).toBe("UPDATE_IN_PROGRESS");
    // An update in progress is not resumable, so the second call is refused before it can disturb
    // the first.
    await expect(service.resume(update)).rejects.toThrow("cannot be resumed at this moment.");
    service.finish(UpdateStatus.APPLIED);
    // "Started" is missing because the update is no longer READY. The end has to be polled, since
    // `resume` doesn't wait for it.
    await expect.poll(() => events).toEqual(["Paused", "Resumed", "Applied"]);
  });

  it("for want of a good connection ends with the connection", async () => {
    const { runtime, service, update, applying, events } = await start();
    const isOnline = vi.spyOn(runtime, "isOnline");
    const connect = (connection: NetworkConnectionClass) => {
      isOnline.mockReturnValue(connection !== NetworkConnectionClass.NONE);
      // A change of the permission reads the connection from the runtime, so this has to agree
      // with the event triggered next.
      vi.spyOn(runtime, "getConnectionClass").mockReturnValue(connection);
      runtime.onConnectionClassChange().trigger(connection);
    };
    // Metered connections are not allowed at first, so changing to CELL pauses the update.
    connect(NetworkConnectionClass.CELL);
    await applying;
    expect(service.pauseUpdate).toHaveBeenCalledWith(update, PauseReason.CONNECTIVITY);
    // The device ended with PAUSED_BY_USER; the service has replaced that by the status for the
    // reason it was given.
    expect(update.getStatus()).toBe(UpdateStatus.PAUSED_DUE_TO_CONNECTIVITY);

    connect(NetworkConnectionClass.NONE);
    connect(NetworkConnectionClass.CELL);
    // Neither no connection nor CELL without permission is usable, so the update goes on waiting.
    expect(service.resumeUpdate).not.toHaveBeenCalled();
    // With CELL still in use, the permission alone makes the connection usable and resumes the
    // update.
    service.setMeteredConnectionAllowed(true);
    await service.running();
    expect(events).toEqual(["Paused", "Resumed"]);
    // Ends the installation, which would otherwise wait forever.
    await service.abort();
  });

  it("of later updates can't end: they start again", async () => {
    const { service } = createService();
    // Any earlier data makes the update INCREMENTAL. Unlike the INITIAL one above, it can't be
    // resumed even though its status is a paused one.
    service.lastApplied = 1;
    const update = (await service.check())!;
    update.setStatus(UpdateStatus.PAUSED_BY_USER);
    await expect(service.resume(update)).rejects.toThrow("cannot be resumed at this moment.");
  });
});
