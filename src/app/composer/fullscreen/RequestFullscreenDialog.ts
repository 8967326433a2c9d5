import { inject } from "../../utils/bridge/marks";

@inject("$scope", "FullscreenService")
export class RequestFullscreenDialog {
  constructor(
    private readonly scope: angular.dialog.IDialogScope,
    private readonly fullscreen: { requestFullscreen(): void },
  ) {}

  requestFullscreen(): void {
    this.fullscreen.requestFullscreen();
    this.scope.closeThisDialog(true);
  }
}
