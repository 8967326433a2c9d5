import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { ThemeWizard } from "./ThemeWizard";

@NgModule({ imports: [RouterModule.forChild([{ path: "", component: ThemeWizard }])] })
export class ThemeWizardModule {}
