/** The filters stay while they are hidden: their previews take long to draw. */
export const pictureEditors = `
  <ng-template #pictureEditors>
    @let shown = [pictureOperations, activeUIPanel?.identifier];
    <image-filters
      #imageFilters
      [style.display]="shown.includes('imageFilters') ? null : 'none'"
      [composer]="composer"
      [selectedPicture]="selectedPicture"
      (onExecute)="commitOnDesktop()"
    />
    @if (shown.includes("adjustmentFilters")) {
      <adjustment-filters
        #adjustmentFilters
        [composer]="composer"
        [selectedPicture]="selectedPicture"
        (onExecute)="commitOnDesktop()"
      />
    }
    @if (shown.includes("croppingEditor")) {
      <cropping-editor
        #croppingEditor
        [composer]="composer"
        [commitOnExecute]="composer3Ui.isDesktop()"
        (onExecute)="commitOnDesktop()"
      />
    }
  </ng-template>
`;
