import { Component } from "@angular/core";
import fonts from "@/fonts/fonts.json";
import { MessagePipe } from "../shared/pipes/MessagePipe";
import "../utils/prose.css";
import { HelpPage } from "./HelpPage";

/** The free software that customers receive with the application, by licence. */
const licenses = [
  {
    name: "MIT",
    works:
      "Angular, AngularJS, bcp-47, color-name, Emotion, fflate, jQuery, JsBarcode, marked, ngDialog, NgRx, " +
      "opentype.js, qrcode-generator, UAParser.js, Zone.js",
  },
  { name: "Apache 2.0", works: "Babylon.js, RxJS" },
  { name: "ISC", works: "earcut, Lucide" },
  { name: "BSD, IJG", works: "libjpeg-turbo" },
  {
    name: "SIL Open Font License 1.1, Apache 2.0",
    works: fonts.map(({ name }) => name).join(", "),
  },
] as const;

@Component({
  selector: "licenses",
  imports: [HelpPage, MessagePipe],
  template: `
    <help-page titleKey="app.help.licenses.title">
      <div class="prose">
        <p>{{ "app.help.licenses.text" | message }}</p>
        @for (license of licenses; track license.name) {
          <h2>{{ license.name }}</h2>
          <p>{{ license.works }}</p>
        }
      </div>
    </help-page>
  `,
})
export class LicensesComponent {
  protected readonly licenses = licenses;
}
