import { FatalError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { ProgressStep } from "../../progress";
import { cartService, type ReservationStatus } from "../service";

/** Waits until the server has fetched the pictures that lie in other stores. */
export class ReservePictures extends ProgressStep<void> {
  static {
    register(this, "qem.cart.progress.ReservePictures");
  }

  static readonly ID = "reservePictures";
  /** Milliseconds between two questions. */
  static readonly PULL_INTERVAL: number = 2000;

  constructor(status: ReservationStatus) {
    const total = status.getPending();
    super(
      (resolve, reject) => {
        let timer: ReturnType<typeof setTimeout> | undefined;
        let isCanceled = false;
        const ask = async () => {
          const status = await cartService.loadReservationStatus();
          if (isCanceled) return;
          checkReservation(status);
          this.setProgress(total - status.getPending());
          if (status.getPending() === 0) resolve();
          else timer = setTimeout(() => ask().catch(reject), ReservePictures.PULL_INTERVAL);
        };
        ask().catch(reject);
        return (confirm) => {
          isCanceled = true;
          clearTimeout(timer);
          confirm();
        };
      },
      ReservePictures.ID,
      false,
      false,
      total,
    );
  }
}

export function checkReservation(status: ReservationStatus): ReservationStatus {
  if (status.isError()) throw new FatalError("Failed to download cloud photos");
  return status;
}
