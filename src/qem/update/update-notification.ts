import { message } from "@/nuvel/core/text/messages";
import { PROGRESS_NONE } from "../core/progress";
import { Notification, NotificationType } from "../notification/notification";

/** Tells outside the page how far the download of an update is. */
export class UpdateNotification {
  private notification: Promise<Notification> | null = null;

  show(): void {
    this.hide();
    this.notification = Notification.create({
      type: NotificationType.DOWNLOAD,
      title: message("qem.update.progress.TITLE"),
      description: message("qem.update.progress.DOWNLOAD_PREPARE"),
      progress: PROGRESS_NONE,
    });
  }

  hide(): void {
    this.notification?.then((notification) => notification.dispose());
    this.notification = null;
  }

  /** The key is that of a message about what is being done now. */
  setProgress(progress: number, key?: string | null): void {
    this.notification?.then((notification) => {
      if (key) notification.setDescription(message(key));
      notification.setProgress(progress);
    });
  }
}
