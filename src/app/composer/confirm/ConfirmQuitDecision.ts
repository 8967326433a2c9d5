/** The answers to the question that an editor with unsaved changes asks before it is left. */
export enum ConfirmQuitDecision {
  DontQuit,
  DiscardChanges,
  SaveAndQuit,
}
