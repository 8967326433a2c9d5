import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import type { TextElement } from "../../core/composition-model";
import { session } from "../../core/session";
import { type ProgressStep, StepwiseProgress } from "../../progress";
import { type CartItem, PhotoCartItem } from "../items";
import type { PictureUpload } from "../items/picture-sizes";
import { cartService } from "../service";
import { checkReservation, ReservePictures } from "./reserve-pictures";
import { type StoppableWork, stoppable } from "./stoppable";
import { UploadPictures } from "./upload-pictures";
import { UploadTexts } from "./upload-texts";

/** Measured on a usual home connection. */
const WEIGHTS = {
  picturesPerSecond: 0.5,
  textsPerSecond: 2,
  itemsPerSecond: 2,
  pendingReservationSeconds: 10,
} as const;

const stoppableStep = (work: StoppableWork<void>) => new CancelablePromise(stoppable(work));

/** Brings everything to the server that an order needs: pictures, texts and at last the items. */
export abstract class AbstractUpload<T = unknown> extends StepwiseProgress<T> {
  static {
    register(this, "qem.cart.progress.AbstractUpload");
  }

  static readonly WEIGHTS = WEIGHTS;

  private textStep: UploadTexts | null = null;

  constructor(
    pictures: readonly PictureUpload[],
    texts: readonly TextElement[],
    reservations: readonly Picture[],
    items?: readonly CartItem[],
  ) {
    /** Steps without work are left out. */
    const stepSeconds = [
      pictures.length / WEIGHTS.picturesPerSecond,
      texts.length / WEIGHTS.textsPerSecond,
      reservations.length > 0 ? WEIGHTS.pendingReservationSeconds : 0,
      countDesigns(items ?? []) / WEIGHTS.itemsPerSecond,
    ].filter((seconds) => seconds > 0);

    /** Sent at the start, because the server fetches those pictures while the others go up. */
    let reservation: Promise<void> = Promise.resolve();
    const steps: (() => PromiseLike<unknown>)[] = [
      () =>
        stoppableStep(async (checkCanceled) => {
          await session.update();
          checkCanceled();
          // Only now: an expired session has a new token.
          if (reservations.length > 0) reservation = cartService.reservePictures(reservations);
          reservation.catch(() => undefined);
        }),
    ];
    if (pictures.length > 0) {
      steps.push(
        () => new UploadPictures(pictures),
        () => this.uploadRemainingPictures(),
      );
    }
    if (texts.length > 0) {
      steps.push(() => {
        this.textStep = new UploadTexts(texts);
        return this.textStep;
      });
    }
    if (reservations.length > 0) {
      let step: ReservePictures | null = null;
      steps.push(
        () =>
          stoppableStep(async (checkCanceled) => {
            await reservation;
            const status = checkReservation(await cartService.loadReservationStatus());
            checkCanceled();
            step = new ReservePictures(status);
          }),
        () => step!,
      );
    }
    if (items && items.length > 0) steps.push(() => this.uploadItems(items));
    else steps.push(() => Promise.resolve([]));

    super(stepSeconds.length, (index) => steps[index]?.());
    this.stepSeconds = stepSeconds;
    this.then(null, () => this.textStep?.resetUpload());
  }

  protected abstract uploadItems(items: readonly CartItem[]): ProgressStep;

  /**
   * Items of the newer editor may hold the same photo as objects of their own, of which an upload replaces
   * only one.
   */
  protected findRemainingPictures(): readonly PictureUpload[] {
    return [];
  }

  private uploadRemainingPictures(): CancelablePromise<unknown> {
    const pictures = this.findRemainingPictures();
    if (pictures.length === 0) return CancelablePromise.resolve();
    return new UploadPictures(pictures).then(() => this.uploadRemainingPictures());
  }
}

/** All prints together weigh as much as one design. */
function countDesigns(items: readonly CartItem[]): number {
  const designs = items.filter((item) => !(item instanceof PhotoCartItem)).length;
  return designs < items.length ? designs + 1 : designs;
}
