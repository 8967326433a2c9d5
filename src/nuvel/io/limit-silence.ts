import { config } from "../core/config";

/**
 * Ends a request for which nothing has moved in two minutes: its connection is lost, and the answer will never come. A
 * slow one may take as long as it needs.
 */
export function limitSilence(request: XMLHttpRequest, upload?: XMLHttpRequestUpload): void {
  const longest = config.getInt("nuvel.io.longestSilence", 120_000);
  const start = performance.now();
  const extend = () => {
    // Browsers count it from the start of the request.
    request.timeout = performance.now() - start + longest;
  };
  request.addEventListener("progress", extend);
  upload?.addEventListener("progress", extend);
  extend();
}
