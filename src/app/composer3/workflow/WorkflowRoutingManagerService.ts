import { Injectable, inject } from "@angular/core";
import { type Event, NavigationEnd, NavigationStart, Router } from "@angular/router";
import { Subject } from "rxjs";

/** The class names of the screens that hand a book over to each other. */
export const SimpleBookWorkflow: readonly string[] = ["SimpleBookWizard", "SimpleBookEditor"];

/** Tells when a navigation does not stay within the making of a simple book. */
@Injectable({ providedIn: "root" })
export class WorkflowRoutingManagerService {
  private readonly router = inject(Router);

  startRoute = "";
  endRoute = "";
  readonly isLeavingWorkflow$ = new Subject<void>();

  constructor() {
    this.router.events.subscribe((event) => this.handleRouterEvent(event));
  }

  private handleRouterEvent(event: Event): void {
    if (event instanceof NavigationStart) {
      this.startRoute = this.getComponentFromActivatedRoute();
    } else if (event instanceof NavigationEnd) {
      this.endRoute = this.getComponentFromActivatedRoute();
      this.checkWorkflow();
    }
  }

  private checkWorkflow(): void {
    const stays = [this.startRoute, this.endRoute].every((name) =>
      SimpleBookWorkflow.includes(name),
    );
    if (!stays) this.isLeavingWorkflow$.next();
  }

  private getComponentFromActivatedRoute(): string {
    let route = this.router.routerState.root;
    while (route.firstChild) route = route.firstChild;
    return route.component?.name ?? "";
  }
}
