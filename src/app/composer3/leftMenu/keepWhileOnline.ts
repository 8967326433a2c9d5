import { inject } from "@angular/core";
import { KeptResult } from "@/zirca/KeptResult";
import { OnlineDesignContentService } from "../core/OnlineDesignContentService";

/** Shares one load among all callers until the device goes offline. Failures and offline answers aren't kept. */
export function keepWhileOnline<T>(load: () => Promise<T>): () => Promise<T> {
  const content = inject(OnlineDesignContentService);
  const kept = new KeptResult(load);
  content.deviceOnlineStatus$.subscribe((isOnline) => {
    if (!isOnline) kept.reset();
  });
  return () => (content.isOnline() ? kept.get() : load());
}
