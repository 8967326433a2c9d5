import type { DomSanitizer } from "@angular/platform-browser";
import { component, inject } from "../../utils/bridge/marks";
import { renderMarkdown, sanitizeHtml } from "../../utils/markdown";
import { vrxAssetUrl } from "../../vrx/assetUrl";
import "../../utils/prose.css";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import template from "./TermsContent.ng.html?raw";

export type TermsType = "termsOfUse" | "cancellationTerms";

interface Section<Text> {
  readonly title: string;
  readonly text: Text;
}

/** The URL of a page, or sections in Markdown. */
type BrandedTerms = string | readonly Section<string>[] | null | undefined;

/** For retailers who have no terms of use of their own. */
const ownTermsPage = "app/help/termsOfUseContent.html";

/** The retailer's terms of one type. */
@component({ template, controllerAs: "terms", bindings: { type: "<" } })
@inject("$element", "$scope", "$sce", "DomSanitizer", "vrxApp")
export class TermsContent {
  type?: string;
  includeUrl: string | null = null;
  /** Sanitised HTML, as are the sections' texts. */
  includedPage: unknown = null;
  hasFailed = false;
  terms: readonly Section<unknown>[] = [];

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly trust: Pick<angular.ISCEService, "trustAsHtml">,
    private readonly sanitizer: Pick<DomSanitizer, "sanitize">,
    private readonly vrxApp: Pick<VistrelXApp, "branding" | "platform">,
  ) {}

  $onChanges(): void {
    const { type, vrxApp } = this;
    if (type !== "termsOfUse" && type !== "cancellationTerms") return;
    const legal = vrxApp.branding["legal"] as Record<TermsType, BrandedTerms> | undefined;
    const own = type === "termsOfUse" ? vrxAssetUrl(vrxApp, ownTermsPage) : [];
    const value = legal?.[type]?.length ? legal[type] : own;
    const isPage = typeof value === "string";
    this.includeUrl = isPage ? value : null;
    this.terms = (isPage ? [] : value).map(({ title, text }) => ({
      title,
      text: this.trust.trustAsHtml(renderMarkdown(text ?? "", this.sanitizer)),
    }));
    this.include();
  }

  /** The URL stays as it is: its hash is the route. */
  scrollTo(id: string): void {
    const section = this.element[0].querySelector<HTMLElement>(`[id="${id}"]`);
    section?.scrollIntoView();
    section?.focus({ preventScroll: true });
  }

  async include(): Promise<void> {
    const url = this.includeUrl;
    this.includedPage = null;
    this.hasFailed = false;
    if (!url) return;
    const page = await fetchBody(url).catch((error) => {
      console.error("The terms could not be loaded:", error);
      return null;
    });
    if (url !== this.includeUrl) return;
    this.hasFailed = page === null;
    this.includedPage = this.trust.trustAsHtml(sanitizeHtml(page ?? "", this.sanitizer));
    this.scope.$applyAsync();
  }
}

/** Without the head, whose title would show as text. */
async function fetchBody(url: string): Promise<string> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`${url} answered with status ${response.status}`);
  return new DOMParser().parseFromString(await response.text(), "text/html").body.innerHTML;
}
