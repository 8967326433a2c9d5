/*
 * Reads a list of numbers from the route.
 */
import { Injectable } from "@angular/core";
import type { ActivatedRouteSnapshot, Resolve } from "@angular/router";

/** The ids of the chosen events. */
@Injectable({ providedIn: "root" })
export class CurationDataResolverService implements Resolve<readonly number[]> {
  /**
   * "[3,7]" gives two ids; a missing or empty parameter gives none. Malformed JSON throws.
   */
  resolve({ paramMap }: ActivatedRouteSnapshot): readonly number[] {
    return JSON.parse(paramMap.get("curationEventIds") || "[]");
  }
}
