import { inject } from "../../../utils/bridge/marks";
import type { PrintListScope } from "../dialogs/PrintListScope";
import type { PrintsService } from "../PrintsService";
import "./problems.css";

/** Sums up the problems of the order before it goes into the cart. It closes with whether to order anyway. */
@inject("$scope", "PrintsService")
export class PrintsProblemsDialog {
  readonly problemsCountInfo = this.scope.printList.getPrints().getProblemsCountInfo();

  constructor(
    private readonly scope: PrintListScope,
    private readonly printsService: PrintsService,
  ) {}

  /** Action buttons call this and the next one without an owner. */
  readonly solveResolutionProblems = (): void => {
    this.printsService.openTroubleShooter("QUALITY", this.scope.printList);
  };

  readonly solveAspectRatioProblems = (): void => {
    this.printsService.openTroubleShooter("ASPECT_RATIO", this.scope.printList);
  };
}
