/*
 * Takes the imprint from the branding values as Markdown and turns it into HTML for the template.
 */
import type { DomSanitizer } from "@angular/platform-browser";
import { inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** Shows who answers for the application, before the help pages can be opened. */
@inject("$scope", "$sce", "DomSanitizer", "vrxApp")
export class ImprintController {
  /**
   * Undefined until the converter has been loaded.
   */
  content?: unknown;

  constructor(
    private readonly scope: angular.dialog.IDialogScope,
    private readonly trust: Pick<angular.ISCEService, "trustAsHtml">,
    private readonly sanitizer: Pick<DomSanitizer, "sanitize">,
    vrxApp: Pick<VistrelXApp, "getBrandingValue">,
  ) {
    // Not awaited, as a constructor can't wait; the dialog may show before its text is there.
    this.convert(vrxApp.getBrandingValue(["legal", "imprint"], ""));
  }

  private async convert(markdown: string): Promise<void> {
    const { renderMarkdown } = await import("../../utils/markdown");
    this.content = this.trust.trustAsHtml(renderMarkdown(markdown, this.sanitizer));
    // The code goes on outside a digest after the `await`, so without this call the text might not
    // appear.
    this.scope.$applyAsync();
  }

  close(): void {
    this.scope.closeThisDialog(true);
  }
}
