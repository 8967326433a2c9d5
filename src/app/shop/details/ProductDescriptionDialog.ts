/*
 * Shows a description as HTML under a heading, with a button that closes the dialog. Both the text
 * and the closing go through the AngularJS scope of the dialog around it.
 */
import { Component, Inject } from "@angular/core";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";

/** The content of the dialog with a product's whole description, which is the dialog's data. */
@downgrade()
@Component({
  selector: "product-description-dialog",
  imports: [MessagePipe],
  template: `
    <h1 id="product-description-title">{{ "app.products.details.description.title" | message }}</h1>
    <div class="dialog-content" tabindex="0">
      <div class="prose" [innerHTML]="description"></div>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn" (click)="close()">{{ "app.products.details.close" | message }}</button>
    </div>
  `,
  styles: ":host { display: contents; } .dialog-content { outline-offset: -2px; }",
})
export class ProductDescriptionDialog {
  protected readonly description: string;

  /**
   * The scope must carry ngDialogData with a description: with no data at all the destructuring
   * throws. The value is read once, so later changes to the data don't reach the dialog.
   */
  constructor(@Inject("$scope") private readonly dialogScope: angular.dialog.IDialogScope) {
    ({ description: this.description } = dialogScope.ngDialogData as { description: string });
  }

  protected close(): void {
    this.dialogScope.closeThisDialog();
  }
}
