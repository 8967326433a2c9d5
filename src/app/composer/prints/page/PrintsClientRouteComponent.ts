import { Component, Directive, ElementRef, Injector, Input, inject } from "@angular/core";
import { ActivatedRoute } from "@angular/router";
import { UpgradeComponent } from "@angular/upgrade/static";
import { askToLeave } from "../../../services/dialog/askToLeave";
import { ConfirmService } from "../../../services/dialog/ConfirmService";
import type { LeavableScreen } from "../../../services/routing/CanDeactivateGuard";
import { TrackingId } from "../../../services/routing/TrackingId";
import { PrintsService } from "../PrintsService";

@Directive({ selector: "prints-client" })
export class PrintsClientWrapper extends UpgradeComponent {
  @Input() categoryId?: string;
  @Input() mode?: string;

  constructor() {
    super("printsClient", inject(ElementRef), inject(Injector));
  }
}

@Component({
  selector: "prints-client-route",
  imports: [PrintsClientWrapper],
  template: `<prints-client class="root-component" [categoryId]="categoryId" [mode]="mode" />`,
})
export class PrintsClientRouteComponent implements LeavableScreen {
  static readonly trackingPageName = TrackingId.PRINTS;
  /** The page belongs to one set of prints, so another URL builds it anew. */
  static readonly rebuildOnNavigation = true;

  private readonly printsService = inject(PrintsService);
  private readonly confirms = inject(ConfirmService);
  private readonly parameters = inject(ActivatedRoute).snapshot.params;
  protected readonly categoryId: string | undefined = this.parameters["category"];
  protected readonly mode: string | undefined = this.parameters["mode"];

  canDeactivate(): boolean | Promise<boolean> {
    return (
      this.printsService.deactivateAllowed ||
      askToLeave(this.confirms, nuvel.message("app.prints.warning.printsChanged"))
    );
  }
}
