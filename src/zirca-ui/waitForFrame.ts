import { sleep } from "@/zirca/async";

/** Completes once the browser has drawn what was changed. A hidden page draws nothing, and doesn't wait. */
export async function waitForFrame(): Promise<void> {
  if (!document.hidden) await new Promise(requestAnimationFrame);
  await sleep();
}
