import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import type { TextElement } from "../../core/composition-model";
import { session } from "../../core/session";
import { pictureService } from "../../io/picture-service";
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

/** What some items need on the server before they can be stored there. */
export interface UploadContent {
  readonly pictures: readonly PictureUpload[];
  readonly texts: readonly TextElement[];
  /** Pictures that the server has or fetches, and must keep for the order. */
  readonly reservations: readonly Picture[];
}

type Step = () => PromiseLike<unknown>;

const stoppableStep = (work: StoppableWork<void>) => new CancelablePromise(stoppable(work));

/** Brings everything to the server that an order needs: pictures, texts and at last the items. */
export abstract class AbstractUpload<T = unknown> extends StepwiseProgress<T> {
  static {
    register(this, "qem.cart.progress.AbstractUpload");
  }

  static readonly WEIGHTS = WEIGHTS;

  private textStep: UploadTexts | null = null;

  constructor(
    protected readonly items: readonly CartItem[],
    findContent: () => UploadContent,
  ) {
    let content = findContent();
    let steps: readonly Step[] = [];
    const begin = async (checkCanceled: () => void) => {
      await session.update();
      checkCanceled();
      if (await forgetLostCopies(items)) {
        content = findContent();
        this.planSteps(estimateSteps(content, items));
      }
      checkCanceled();
      steps = this.createSteps(content);
    };
    super(0, (index) => (index === 0 ? stoppableStep(begin) : steps[index - 1]?.()));
    this.planSteps(estimateSteps(content, items));
    this.then(null, () => this.textStep?.resetUpload());
  }

  private createSteps({ pictures, texts, reservations }: UploadContent): readonly Step[] {
    const steps: Step[] = [];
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
      // Sent at the start, because the server fetches those pictures while the others go up.
      const reservation = cartService.reservePictures(reservations);
      reservation.catch(() => undefined);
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
    const { items } = this;
    steps.push(() => (items.length > 0 ? this.uploadItems(items) : Promise.resolve([])));
    return steps;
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

/** The seconds of each step that will be shown. Those without work are left out. */
function estimateSteps(content: UploadContent, items: readonly CartItem[]): readonly number[] {
  return [
    content.pictures.length / WEIGHTS.picturesPerSecond,
    content.texts.length / WEIGHTS.textsPerSecond,
    content.reservations.length > 0 ? WEIGHTS.pendingReservationSeconds : 0,
    countDesigns(items) / WEIGHTS.itemsPerSecond,
  ].filter((seconds) => seconds > 0);
}

/** All prints together weigh as much as one design. */
function countDesigns(items: readonly CartItem[]): number {
  const designs = items.filter((item) => !(item instanceof PhotoCartItem)).length;
  return designs < items.length ? designs + 1 : designs;
}

/**
 * An order may wait in an open window for days, and the server drops what it got for it in time. Whether any
 * copy was lost, which then goes up again.
 */
async function forgetLostCopies(items: readonly CartItem[]): Promise<boolean> {
  const copies = items.flatMap((item) => item.getUploadedCopies());
  if (copies.length === 0) return false;
  const missing = await pictureService.findMissingPictures(copies.map(({ id }) => id));
  const lost = copies.filter(({ id }) => Object.hasOwn(missing, id));
  for (const copy of lost) copy.forget();
  return lost.length > 0;
}
