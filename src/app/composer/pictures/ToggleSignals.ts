/** What the picture source panel and the picture selection dialog are told. */
export enum ToggleSignals {
  Open,
  Close,
  CloseAll,
}
