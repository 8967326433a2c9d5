export enum LoginDialogNextAction {
  NONE = 0,
  REGISTRATION = 1,
}

export interface LoginDialogResult {
  /** The customer has logged in, or wants to register. */
  readonly result: boolean;
  readonly nextAction: LoginDialogNextAction;
}
