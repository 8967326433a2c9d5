import { Cancel, type CancelFunction, type CancelToken } from "@/zirca/async";

/** Lets the older code cancel work that listens to a token. */
export function toCancelablePromise<T>(
  promise: Promise<T>,
  token: CancelToken,
  cancel: CancelFunction,
): nuvel.CancelablePromise<T> {
  const { PROMISE_CANCELED } = nuvel.CancelablePromise;
  return new nuvel.CancelablePromise<T>((resolve, reject) => {
    promise.then(resolve, (reason) => reject(reason instanceof Cancel ? PROMISE_CANCELED : reason));
    return (confirm) => {
      cancel();
      void token.promise.then(confirm);
    };
  });
}

/** Lets a token cancel the work of a promise of the older code. */
export function fromCancelablePromise<T>(
  cancelable: nuvel.CancelablePromise<T>,
  token?: CancelToken | null,
): Promise<T> {
  void token?.promise.then(() => cancelable.cancel());
  const { PROMISE_CANCELED } = nuvel.CancelablePromise;
  return new Promise((resolve, reject) => {
    cancelable.then(resolve, (reason) =>
      reject(reason === PROMISE_CANCELED ? new Cancel(PROMISE_CANCELED.getMessage()) : reason),
    );
  });
}
