import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { editorRoute } from "../../services/routing/editorRoute";
import { resolveBook } from "./page/resolveBook";
import { WizardRouteComponent } from "./page/WizardRouteComponent";
import { WorkflowSelectionRouteComponent } from "./selection/WorkflowSelectionRouteComponent";
import "./registrations";

const routes: Routes = [
  editorRoute("workflowSelection", WorkflowSelectionRouteComponent),
  {
    ...editorRoute("wizard", WizardRouteComponent),
    resolve: { cartItem: resolveBook },
    // The step is a parameter of the route, and must not make another book.
    runGuardsAndResolvers: "pathParamsChange",
  },
  { path: "", pathMatch: "full", redirectTo: "workflowSelection" },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PhotobookWizardModule {}
