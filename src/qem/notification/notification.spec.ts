/*
 * Tests notifications through what a listener sees of them. Each new notification is followed from
 * its creation to its disposal, and its title and description are written down as lines of text.
 * The uploads are real stepwise progresses with two steps, the second of which ends as the test
 * wishes.
 */
import { beforeEach, expect, it } from "vitest";
import { setMessages } from "@/nuvel/core/text/messages";
import { PROGRESS_INDETERMINATE } from "../core/progress";
import { ProgressStep } from "../progress/progress-step";
import { StepwiseProgress } from "../progress/stepwise-progress";
import { Notification, type NotificationRecord } from "./notification";

const texts = {
  title: "Order",
  "description.initializing": "Starting",
  "description.success": "Done",
  "description.failed": "Failed",
  "step.uploadPictures": "Pictures",
  "step.uploadCartItems": "Items",
  "action.upload": "sending",
};

/** What a customer would see, line by line. */
let seen: string[] = [];

// The list of creation listeners is shared by the whole class, so it is cleared first; otherwise
// the listeners of earlier tests would write into the same lines.
beforeEach(() => {
  seen = [];
  const entries = Object.entries(texts);
  setMessages(
    Object.fromEntries(entries.map(([key, text]) => [`qem.cart.upload.notification.${key}`, text])),
  );
  Notification.onNotificationCreated()
    .clear()
    .add((notification) => {
      const show = () => {
        const line = `${notification.getTitle()} | ${notification.getDescription()}`;
        // One event may change several values and report each, so a line equal to the last one is
        // left out.
        if (seen.at(-1) !== line) seen.push(line);
      };
      show();
      notification.onChanged().add(show);
      notification.onDisposed().add(() => seen.push("gone"));
    });
});

/**
 * The callback decides how the second step ends: it may resolve, reject, or leave the step open.
 */
const upload = (end: (resolve: () => void, reject: (reason: unknown) => void) => void) =>
  Notification.createUploadNotification(
    new StepwiseProgress(2, (index) => {
      // Indices 0 and 1 have a step; after them there is none.
      if (index > 1) return null;
      const step: ProgressStep = new ProgressStep(
        (resolve, reject) => {
          step.setAction("upload");
          if (index === 0) {
            // 91.3 percent of the first of two steps is 45.65 percent of the whole, which is shown
            // rounded down as "45 %".
            step.setProgress(91.3);
            resolve(null);
          } else end(() => resolve(null), reject);
        },
        index === 0 ? "uploadPictures" : "uploadCartItems",
        false,
        false,
        100,
      );
      return step;
    }),
  );

it("follows an upload to its end", async () => {
  await upload((resolve) => resolve());
  // The action text outlives the change of step, hence "Items: sending" at once. "gone" stands
  // before the last line because the running notification is disposed of before its successor is
  // created.
  expect(seen).toEqual([
    "Order | Starting",
    "Pictures | Starting",
    "Pictures: sending | Starting",
    "Pictures: sending | 45 %",
    "Pictures: sending | 50 %",
    "Items: sending | 50 %",
    "Items: sending | 100 %",
    "gone",
    "Order | Done",
  ]);
});

it("tells a failure, but not that the customer stopped the upload", async () => {
  const failing = upload((_, reject) => reject(new Error("full")));
  await expect(failing).rejects.toThrow("full");
  expect(seen.slice(-2)).toEqual(["gone", "Order | Failed"]);

  // The second step never settles by itself, so the cancellation is what ends this upload.
  const stopped = upload(() => {});
  expect(await stopped.cancel()).toBe(true);
  await expect(stopped).rejects.toThrow();
  // A cancelled upload has no successor notification, so the disposal stays the last entry.
  expect(seen.at(-1)).toBe("gone");
});

it("is known by its id until it is disposed of", async () => {
  const record: NotificationRecord = { type: "DOWNLOAD", title: "", description: "", progress: 0 };
  const [first, second] = [await Notification.create(record), await Notification.create(record)];
  expect(first.getId()).not.toBe(second.getId());
  expect(Notification.ONGOING[first.getId()]).toBe(first);
  // A starting progress of 0 becomes indeterminate, whereas a 0 set later is kept as it is.
  expect(first.getProgress()).toBe(PROGRESS_INDETERMINATE);
  expect(first.setProgress(0).getProgress()).toBe(0);
  first.dispose();
  expect(Notification.ONGOING[first.getId()]).toBeUndefined();
});
