import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { editorRoute } from "../../common/routing/editorRoute";
import { WizardRouteComponent } from "./WizardRouteComponent";
import { WorkflowSelectionRouteComponent } from "./WorkflowSelectionRouteComponent";

const routes: Routes = [
  editorRoute("workflowSelection", WorkflowSelectionRouteComponent),
  editorRoute("wizard", WizardRouteComponent),
  { path: "", pathMatch: "full", redirectTo: "workflowSelection" },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class PhotobookWizardModule {}
