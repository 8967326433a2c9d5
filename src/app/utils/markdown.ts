import { SecurityContext } from "@angular/core";
import type { DomSanitizer } from "@angular/platform-browser";
import { marked } from "marked";

/** HTML without scripts, handlers and frames. Importing this module fetches the converter: do it late. */
export function renderMarkdown(
  markdown: string,
  sanitizer: Pick<DomSanitizer, "sanitize">,
): string {
  return sanitizeHtml(marked.parse(markdown, { async: false }), sanitizer);
}

export function sanitizeHtml(html: string, sanitizer: Pick<DomSanitizer, "sanitize">): string {
  return sanitizer.sanitize(SecurityContext.HTML, html) ?? "";
}
