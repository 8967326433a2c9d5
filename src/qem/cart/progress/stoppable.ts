import { CancelablePromise, type Executor } from "@/nuvel/core/async/cancelable-promise";

/**
 * Work made of requests, which can't be taken back once they are sent: it stops where it calls `checkCanceled`,
 * and only then counts as cancelled. So nothing of it reaches the server after the next work has begun.
 */
export function stoppable<T>(work: (checkCanceled: () => void) => Promise<T>): Executor<T> {
  return (resolve, reject) => {
    let confirmCancel: (() => void) | null = null;
    const checkCanceled = () => {
      if (confirmCancel) throw CancelablePromise.PROMISE_CANCELED;
    };
    work(checkCanceled).then(resolve, (reason) => {
      if (confirmCancel) confirmCancel();
      else reject(reason);
    });
    return (confirm) => {
      confirmCancel = confirm;
    };
  };
}
