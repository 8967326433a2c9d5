import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { ribbon } from "./ribbon";
import { touchRows } from "./touchRows";

const PLAIN = "/app/composer/naviComposer";
const MULTI_PAGE = "/app/composer/naviComposerMultipage";
const CALENDAR = "/app/composer/naviComposerCalendar";

/** How brandings name the calendar's bar. */
const calendarNames = /^app\/composer\/naviComposerCalendar(\.html)?$/;

const bar = (hasPages: boolean) => `
  <nav class="editor-tools" aria-label="{{ ::'app.toolbar.navigation' | message }}"
    ng-if="::vrxApp.device === 'desktop'">${ribbon(hasPages)}</nav>
  <nav class="editor-tools" aria-label="{{ ::'app.toolbar.navigation' | message }}"
    ng-if="::vrxApp.device !== 'desktop'">${touchRows(hasPages)}</nav>`;

/** Puts the older editor's navigation bars under the paths by which brandings know them. */
export function registerBars(templates: angular.ITemplateCacheService): void {
  templates.put(PLAIN, bar(false));
  templates.put(MULTI_PAGE, bar(true));
  templates.put(CALENDAR, bar(true));
}

/** The bar that the branding names for a tag of the product, else the one for the number of pages. */
export function getNaviUrl(
  composition: qem.composition.Composition,
  vrxApp: Pick<VistrelXApp, "getBrandingValue">,
): string {
  const byTag = vrxApp.getBrandingValue<Record<string, string>>(["editor", "toolbar", "byTag"], {});
  const product = composition.getCartItem()?.getProduct();
  const url = Object.entries(byTag).find(([tag]) => product?.hasTag(tag))?.[1];
  if (url) return calendarNames.test(url) ? CALENDAR : url;
  return composition.getPageCount() > 1 ? MULTI_PAGE : PLAIN;
}
