import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { EditorSelectorGuard } from "./EditorSelectorGuard";
import { EmptyComponent } from "./EmptyComponent";

const route = { path: "", component: EmptyComponent, canActivate: [EditorSelectorGuard] };

/** The way from a product to its editor. */
@NgModule({ imports: [RouterModule.forChild([route])] })
export class EditorSelectorModule {}
