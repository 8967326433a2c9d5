export const undoRedoButtons = `
  <ng-template #undoRedoButtons>
    <toolbar-button
      [circleStyle]="false"
      [imageUrl]="'images/button/undo' | assetUrl"
      [label]="'app.editor.undo' | message"
      [tooltip]="'app.editor.undo.tooltip' | message"
      [disabled]="!canUndo()"
      (uiTap)="undo()"
    />
    <toolbar-button
      [circleStyle]="false"
      [imageUrl]="'images/button/redo' | assetUrl"
      [label]="'app.editor.redo' | message"
      [tooltip]="'app.editor.redo.tooltip' | message"
      [disabled]="!canRedo()"
      (uiTap)="redo()"
    />
  </ng-template>
`;
