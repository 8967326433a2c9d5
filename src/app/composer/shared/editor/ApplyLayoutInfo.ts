import { Component } from "@angular/core";
import { AbstractDialog } from "../../../shared/dialogs/AbstractDialog";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { downgrade } from "../../../utils/bridge/marks";

/** Tells a user who has just chosen a theme how to go on. */
@downgrade()
@Component({
  selector: "apply-layout-info",
  imports: [MessagePipe],
  template: `
    <h1 id="apply-layout-info-title">{{ "app.editor.themeWizardInfo.title" | message }}</h1>
    <ol class="dialog-content">
      @for (step of [1, 2, 3]; track step) {
        <li><span>{{ step }}</span>{{ "app.editor.themeWizardInfo.info" + step + ".txt" | message }}</li>
      }
    </ol>
    <div class="bottom-bar">
      <button type="button" class="btn" (click)="close(true)">
        {{ "app.editor.themeWizardInfo.close.txt" | message }}
      </button>
    </div>
  `,
  styles: `
    :host { display: contents; }
    li { display: flex; align-items: center; gap: var(--s3); }
    span {
      flex: none;
      width: 32px;
      border-radius: 50%;
      background: var(--accent-tint);
      color: var(--accent-strong);
      font-weight: 500;
      line-height: 32px;
      text-align: center;
    }
  `,
})
export class ApplyLayoutInfo extends AbstractDialog {}
