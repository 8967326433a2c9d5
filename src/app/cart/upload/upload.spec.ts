import { TestBed } from "@angular/core/testing";
import { beforeEach, describe, expect, it, vi } from "vitest";
import "@/locales/fr";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { createApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { isFirstToTell } from "./isFirstToTell";
import { UploadProgress } from "./UploadProgress";
import { type UploadContext, UploadService } from "./UploadService";

const connection = new nuvel.ListenerList<boolean>();
const alert = vi.fn(async (_text: string) => true as const);
const openWithPromise = vi.fn();
let uploads: UploadService;
let events: string[];

beforeEach(() => {
  Object.assign(nuvel, { messages: nuvel.localizedMessages["fr"] });
  vi.resetAllMocks();
  const deviceStatus = stub<DeviceStatusService>({
    addOnlineListener: (listener, context) => void connection.add(listener, context),
    removeOnlineListener: (listener, context) => void connection.remove(listener, context),
  });
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: VistrelXApp, useValue: createApp() },
      { provide: DialogService, useValue: stub<DialogService>({ openWithPromise }) },
      { provide: ConfirmService, useValue: stub<ConfirmService>({ alert }) },
      { provide: DeviceStatusService, useValue: deviceStatus },
      { provide: "$injector", useValue: { get: () => uploads } },
    ],
  });
  uploads = TestBed.inject(UploadService);
  events = [];
  uploads.uploadFinished$.subscribe(() => events.push("finished"));
  uploads.uploadCanceled$.subscribe(() => events.push("canceled"));
});

/** The first of two steps, which sends photos until the test ends it. */
async function startWork() {
  let end!: { resolve(value: unknown): void; reject(reason: unknown): void };
  let step!: qem.progress.ProgressStep;
  const progress = new qem.progress.StepwiseProgress(2, (index) => {
    if (index > 0) return null;
    step = new qem.progress.ProgressStep(
      (resolve, reject) => {
        end = { resolve, reject };
        return (confirm) => confirm();
      },
      "uploadPictures",
      true,
      true,
      1000,
    );
    return step;
  });
  await expect.poll(() => end).toBeDefined();
  return { progress, step, ...end };
}

async function showWork(context: UploadContext = "upload") {
  const work = await startWork();
  await uploads.setProgress(work.progress);
  const fixture = TestBed.createComponent(UploadProgress);
  fixture.componentRef.setInput("context", context);
  fixture.componentRef.setInput("progress", work.progress);
  fixture.componentInstance.onError.subscribe(() => events.push("error"));
  fixture.autoDetectChanges();
  return { ...work, element: fixture.nativeElement as HTMLElement };
}

describe("the current upload", () => {
  it("gives way to the next one without a word", async () => {
    const [first, second] = [await startWork(), await startWork()];
    await uploads.setProgress(first.progress);
    await uploads.setProgress(second.progress);
    await uploads.setProgress(second.progress);
    await expect(first.progress).rejects.toBe(nuvel.CancelablePromise.PROMISE_CANCELED);
    second.resolve(null);
    await expect.poll(() => events).toEqual(["finished"]);
  });

  it("ends with its dialog", async () => {
    const { progress } = await startWork();
    openWithPromise.mockRejectedValue({ value: "$closeButton" });
    await expect(uploads.showUploadDialog(progress)).rejects.toEqual({ value: "$closeButton" });
    await expect.poll(() => events).toEqual(["canceled"]);
  });

  it("of an item begins only when the customer has agreed, which is asked until they do", async () => {
    const item = stub<qem.cart.CartItem>({ upload: vi.fn() });
    openWithPromise.mockRejectedValueOnce({ value: false }).mockResolvedValue(true);
    await expect(uploads.startUploadWithInfo(item)).rejects.toBeDefined();
    expect(item.upload).not.toHaveBeenCalled();
    await uploads.showUploadInfo();
    await uploads.showUploadInfo();
    expect(openWithPromise).toHaveBeenCalledTimes(2);
  });
});

describe("the display of an upload", () => {
  it("catches up with a step that has begun, and follows it to the end", async () => {
    const { element, step, resolve } = await showWork();
    const picture = new Image();
    step.setPicture(picture);
    step.setItemsLeft(576);
    step.setProgress(424);
    await expect
      .poll(() => element.textContent)
      .toMatch(/Étape 1 sur 2\s: vos photos.*42 %.*Photos restantes\s:\s*576/);
    await expect
      .poll(() => element.querySelector(".uploadProgress-preview.loading"))
      .not.toBeNull();

    picture.src = "data:,beach";
    picture.className = "rotation-90";
    step.setPicture(picture);
    await expect
      .poll(
        () => element.querySelector<HTMLElement>(".uploadProgress-preview")?.style.backgroundImage,
      )
      .toContain("beach");
    const preview = element.querySelector(".uploadProgress-preview")!;
    expect(getComputedStyle(preview).rotate).toBe("90deg");
    resolve(null);
    await expect.poll(() => element.querySelector("h2")?.textContent).toBe("Tout est envoyé");
    connection.trigger(false);
    expect(events).toEqual(["finished"]);
  });

  it.each([
    ["a failure", () => new Error("Plus de place."), ["L’envoi n’a pas abouti. Plus de place."]],
    [
      "a photo that is gone",
      () => new nuvel.IOError("Unable to read", new nuvel.io.FileNotFoundException("Plus là.")),
      ["L’envoi n’a pas abouti. Plus là."],
    ],
    [
      "a photo that reached no server",
      () => new nuvel.io.UploadError("No connection"),
      [expect.stringContaining("La connexion a été interrompue.")],
    ],
    [
      "what only developers understand",
      () => new nuvel.IllegalStateError("The server has another cart"),
      ["L’envoi n’a pas abouti. Veuillez réessayer."],
    ],
    [
      "an answer in which something is missing",
      () => new TypeError("Cannot read properties of null"),
      ["L’envoi n’a pas abouti. Veuillez réessayer."],
    ],
    [
      "a server that gives no reason",
      () => new qem.error.ServerException(new qem.error.ServerErrorData()),
      ["L’envoi n’a pas abouti. Veuillez réessayer."],
    ],
    ["a cancellation", () => nuvel.CancelablePromise.PROMISE_CANCELED, []],
  ])("reports %s once", async (_, getReason, alerts) => {
    (await showWork()).reject(getReason());
    await expect.poll(() => events.toSorted()).toEqual(["canceled", "error"]);
    await expect.poll(() => alert.mock.calls.flat()).toEqual(alerts);
  });

  it("is silent about a failure of which whoever saves has told", async () => {
    const { progress, reject } = await showWork("saveLocalProject");
    expect([isFirstToTell(progress), isFirstToTell(progress)]).toEqual([true, false]);
    reject(new Error("Plus de place."));
    await expect.poll(() => events.toSorted()).toEqual(["canceled", "error"]);
    expect(alert).not.toHaveBeenCalled();
  });

  it("lets a project be saved on the device without a connection", async () => {
    const { resolve } = await showWork("saveLocalProject");
    connection.trigger(false);
    resolve(null);
    await expect.poll(() => events).toEqual(["finished"]);
  });
});
