import type { DomSanitizer } from "@angular/platform-browser";
import { describeDelivery } from "../../../shop/details/describeDelivery";
import { inject } from "../../../utils/bridge/marks";
import { renderMarkdown } from "../../../utils/markdown";
import { openExternalLink } from "../../../vrx/externalLink";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";
import type { PrintListScope } from "./PrintListScope";

/** A format, and the values of the options that all prints of a container share. */
export interface ContainerChoice {
  readonly formatId: number;
  readonly formatOption: Readonly<Record<string, string>>;
}

/** Asks for format and paper of a new container, or of the one that prints move to. Begins with the current one's. */
@inject("$scope", "$sce", "DomSanitizer", "vrxApp")
export class ContainerDialog {
  readonly formats = this.scope.printList.getPrints().getFormats();
  readonly isPhone = this.vrxApp.device === "phone";
  readonly showFormatDescription = !this.isPhone && this.getToggle("showFormatDescription", false);
  readonly showFormatInfoLink = this.getToggle("showFormatInfoLink", false);
  private readonly formatInfoUrl = this.getToggle<string>("formatInfoUrl", "");

  private readonly current = this.scope.printList.getPrints().getDefaultPrintsContainer();
  selectedFormat = this.current?.getFormat() ?? this.formats[0];
  formatOptions: readonly qem.portfolio.ProductOption[] = [];
  selectedFormatOption = this.current?.getOptions().getSelectedOptionValues() ?? {};
  unitPrice = 0;
  /** Sanitised HTML. */
  formatDescription: unknown = null;
  deliveryTime = "";

  constructor(
    private readonly scope: PrintListScope,
    private readonly trust: angular.ISCEService,
    private readonly sanitizer: DomSanitizer,
    private readonly vrxApp: VistrelXApp,
  ) {
    this.handleFormat();
  }

  private getToggle<T>(name: string, fallback: T): T {
    return this.vrxApp.getBrandingValue(["featureToggles", "prints", name], fallback);
  }

  handleFormat(): void {
    const product = this.selectedFormat.getProduct();
    // The paper stays as chosen, unless the format doesn't come on it.
    const options = this.selectedFormat
      .getOptions()
      .clone()
      .setSelectedOptionValues(this.selectedFormatOption);
    const { PRODUCT_SPECIFIC } = qem.prints.FormatOptions;
    this.formatOptions = options.getSelectedOptionsList(PRODUCT_SPECIFIC);
    this.selectedFormatOption = options.getSelectedOptionValues(PRODUCT_SPECIFIC);
    this.updateUnitPrice();
    this.formatDescription = this.trust.trustAsHtml(
      renderMarkdown(product.getDescription(), this.sanitizer),
    );
    this.deliveryTime = describeDelivery(product.getDeliveryPeriod());
  }

  updateUnitPrice(): void {
    this.unitPrice = this.selectedFormat.calculateUnitPrice(this.selectedFormatOption);
  }

  openFormatInfo(): void {
    if (!this.formatInfoUrl) return;
    const type = this.selectedFormat.getProduct().getType() ?? "";
    openExternalLink(
      this.formatInfoUrl.replace("__TYPE__", () => type),
      this.vrxApp,
    );
  }

  apply(): void {
    this.scope.closeThisDialog({
      formatId: this.selectedFormat.getProductId(),
      formatOption: this.selectedFormatOption,
    } satisfies ContainerChoice);
  }
}
