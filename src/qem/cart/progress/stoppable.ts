import { CancelablePromise, type Executor } from "@/nuvel/core/async/cancelable-promise";

export type StoppableWork<T> = (checkCanceled: () => void) => Promise<T>;

/**
 * Work made of requests, which can't be taken back once they are sent and may never be answered. It counts as
 * cancelled at once, and stops where it next calls `checkCanceled`.
 */
export function stoppable<T>(work: StoppableWork<T>): Executor<T> {
  return (resolve, reject) => {
    let isCanceled = false;
    const checkCanceled = () => {
      if (isCanceled) throw CancelablePromise.PROMISE_CANCELED;
    };
    work(checkCanceled).then(resolve, reject);
    return (confirm) => {
      isCanceled = true;
      confirm();
    };
  };
}
