import { Component, inject } from "@angular/core";
import { TOAST_DATA } from "./ToastConfig";

@Component({
  selector: "ui-simple-message-toast",
  template: "{{ data?.message }}",
  styles: ":host { flex: 1; text-align: center; }",
})
export class SimpleMessageToastComponent {
  readonly data = inject<{ readonly message?: string } | null>(TOAST_DATA);
}
