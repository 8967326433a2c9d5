/*
 * Keeps a register of running notifications and tells listeners when one is created, changed or
 * disposed of. Creation puts the notification into the register before the listeners hear of it,
 * and disposal takes it out before they do. For an upload, the events of a stepwise progress are
 * turned into titles, percentages and descriptions, and at the end a second notification with the
 * outcome replaces the running one.
 */
import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import { message } from "@/nuvel/core/text/messages";
import { UUID } from "@/nuvel/core/uuid";
import { PROGRESS_INDETERMINATE, PROGRESS_NONE } from "../core/progress";
import type { StepwiseProgress } from "../progress/stepwise-progress";

export const NotificationType = {
  UPLOAD: "UPLOAD",
  UPLOAD_SUCCESS: "UPLOAD_SUCCESS",
  UPLOAD_ERROR: "UPLOAD_ERROR",
  DOWNLOAD: "DOWNLOAD",
} as const;
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType];

export interface NotificationRecord {
  readonly id?: string;
  readonly type: NotificationType;
  readonly title: string;
  readonly description: string;
  /** Without one the notification shows no progress. */
  readonly progress?: number | null;
}

/**
 * News of long work, for whoever can show it outside the page. It changes while the work goes on and is
 * disposed of at its end.
 */
export class Notification extends NuvelObject {
  static {
    register(this, "qem.notification.Notification");
  }

  /** By id, until they are disposed of. */
  static readonly ONGOING: Record<string, Notification> = {};

  static onNotificationCreated(): ListenerList<Notification> {
    return listOf(Notification, "onNotificationCreated");
  }

  private readonly id: string;
  private readonly type: NotificationType;
  private readonly progressShown: boolean;
  private title: string;
  private description: string;
  private progress: number;

  /**
   * A record without an id gets a random one, which keeps apart notifications made from the same
   * record.
   */
  constructor({ id, type, title, description, progress }: NotificationRecord) {
    super();
    this.id = id ?? UUID.randomUUID();
    this.type = type;
    this.title = title;
    this.description = description;
    // Taken from the record before 0 is replaced below: a progress of 0 counts as shown, while
    // null or undefined does not.
    this.progressShown = progress != null;
    // Work that has not begun may take any time.
    this.progress = progress || PROGRESS_INDETERMINATE;
  }

  /**
   * The work is done before the promise is returned, so listeners have already been called when
   * the caller gets it.
   */
  static async create(record: NotificationRecord): Promise<Notification> {
    return Notification.start(record);
  }

  private static start(record: NotificationRecord): Notification {
    const notification = new Notification(record);
    // Registered before the listeners run, so that a listener can find the notification by its id
    // or dispose of it at once; dispose ignores one that is not registered.
    Notification.ONGOING[notification.id] = notification;
    Notification.onNotificationCreated().trigger(notification);
    return notification;
  }

  /** Follows an upload with a notification, and returns the upload itself. */
  static createUploadNotification<Progress extends StepwiseProgress>(progress: Progress): Progress {
    const text = (key: string) => message(`qem.cart.upload.notification.${key}`);
    const title = text("title");
    const notification = Notification.start({
      type: NotificationType.UPLOAD,
      title,
      description: text("description.initializing"),
      progress: PROGRESS_NONE,
    });

    // Step and action arrive in separate events, so both texts are remembered and the title is put
    // together again after either. An action stays in the title until the next one arrives, even
    // across a change of step.
    let [step, action] = ["", ""];
    // The upload counts to 100, the notification to 1: 45.65 becomes a progress of 0.4565 and the
    // text "45 %". Rounding down keeps "100 %" from appearing early.
    progress.onProgress().add(({ progress: percent }) => {
      notification.setProgress(percent / 100).setDescription(`${Math.floor(percent)} %`);
    });
    progress.onStep().add((event) => {
      step = text(`step.${event.step?.id}`);
      notification.setTitle(step + action);
    });
    progress.onStepAction().add((event) => {
      action = `: ${text(`action.${event.step?.action}`)}`;
      notification.setTitle(step + action);
    });

    // The running notification goes first, so that it does not stand beside its outcome. The
    // successor has its own id, the general title again and no progress.
    const end = (type: NotificationType, description: string) => {
      notification.dispose();
      Notification.start({ type, title, description: text(description) });
    };
    // Success and failure each leave an outcome behind; a cancellation just disposes of the
    // running notification.
    progress.done(
      () => end(NotificationType.UPLOAD_SUCCESS, "description.success"),
      (reason) => {
        // Whoever has stopped the upload knows that it did not end well.
        if (reason === CancelablePromise.PROMISE_CANCELED) notification.dispose();
        else end(NotificationType.UPLOAD_ERROR, "description.failed");
      },
    );
    return progress;
  }

  getId(): string {
    return this.id;
  }

  getType(): NotificationType {
    return this.type;
  }

  getTitle(): string {
    return this.title;
  }

  setTitle(title: string): this {
    this.title = title;
    return this.change();
  }

  getDescription(): string {
    return this.description;
  }

  setDescription(description: string): this {
    this.description = description;
    return this.change();
  }

  hasProgress(): boolean {
    return this.progressShown;
  }

  getProgress(): number {
    return this.progress;
  }

  setProgress(progress: number): this {
    this.progress = progress;
    return this.change();
  }

  onDisposed(): ListenerList<null> {
    return listOf(this, "onDisposed");
  }

  /**
   * Works once per notification: a second call finds nothing under the id and returns, so
   * listeners are not told twice. The comparison by identity also protects a newer notification
   * that was registered under the same id.
   */
  dispose(): void {
    if (Notification.ONGOING[this.id] !== this) return;
    // Removed before the listeners run, so a listener that calls dispose again ends at the check
    // above.
    delete Notification.ONGOING[this.id];
    this.onDisposed().trigger(null);
  }
}
