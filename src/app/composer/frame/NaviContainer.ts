import type { NaviData, WorkflowService } from "../../services/routing/WorkflowService";
import { component, inject } from "../../utils/bridge/marks";

/** Shows the navigation bar that the current editor announces. */
@component({ template: "" })
@inject("$element", "$scope", "$compile", "$templateCache", "WorkflowService")
export class NaviContainer {
  private templateUrl?: string;
  private childScope?: angular.IScope;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly compile: angular.ICompileService,
    private readonly templates: angular.ITemplateCacheService,
    private readonly workflow: Pick<WorkflowService, "naviDataListeners">,
  ) {
    workflow.naviDataListeners.add(this.show, this);
  }

  $onDestroy(): void {
    this.workflow.naviDataListeners.remove(this.show, this);
  }

  changeNavi(url: string, values?: object): void {
    if (!url || (url === this.templateUrl && !values)) return;
    this.childScope?.$destroy();
    // Descriptors, so that a getter among the values stays live.
    this.childScope = Object.defineProperties(
      this.scope.$new(),
      Object.getOwnPropertyDescriptors(values ?? {}),
    );
    this.element.html(this.templates.get<string>(url) ?? "");
    this.compile(this.element.children())(this.childScope);
    this.templateUrl = url;
  }

  private show(data: NaviData | string | null): void {
    if (typeof data === "string") this.changeNavi(data);
    else if (data) this.changeNavi(data.templateUrl, data.scope);
  }
}
