/*
 * Shows one centred line of text taken from the toast's data, with a class for failures; null data
 * leaves the toast empty.
 */
import { Component, inject } from "@angular/core";
import { TOAST_DATA } from "./ToastConfig";

interface MessageToastData {
  readonly message?: string;
  readonly isFailure?: boolean;
}

@Component({
  selector: "ui-simple-message-toast",
  template: "{{ data?.message }}",
  host: { "[class.failure]": "data?.isFailure" },
  styles: ":host { flex: 1; text-align: center; }",
})
export class SimpleMessageToastComponent {
  readonly data = inject<MessageToastData | null>(TOAST_DATA);
}
