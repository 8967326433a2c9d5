/** Lists an element's problems when its warning icon is tapped. Every editor's template needs it. */
export const elementWarningPopover = `
  <ui-popover #pageElementWarningPopover>
    <div class="pageElementWarningPopover" [style.font-size]="pageElementWarningPopoverFontSize">
      <ul>
        @for (warning of pageElementWarningMessages; track $index) {
          <li [class.noBulletPoints]="$count === 1">{{ warning }}</li>
        }
      </ul>
    </div>
  </ui-popover>
`;
