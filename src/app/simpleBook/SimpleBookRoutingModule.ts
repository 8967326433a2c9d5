/*
 * Maps the paths of the photo book to its start, wizard and editor, and loads the curation on
 * demand.
 */
import { inject, NgModule } from "@angular/core";
import { Router, RouterModule, type Routes } from "@angular/router";
import { designRoute } from "../project/designRoute";
import { feature } from "../services/routing/feature";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { SimpleBookEditor } from "./editor/SimpleBookEditor";
import { SimpleBookStart } from "./SimpleBookStart";
import { SimpleBookWizard } from "./wizard/SimpleBookWizard";

/**
 * The three screens share the settings of designRoute. The guard of "curation" yields true on iOS;
 * elsewhere it yields the URL tree of "/", so the router redirects there and the import never
 * runs.
 */
const routes: Routes = [
  { path: "", component: SimpleBookStart, ...designRoute },
  { path: "wizard", component: SimpleBookWizard, ...designRoute },
  { path: "editor", component: SimpleBookEditor, ...designRoute },
  {
    path: "curation",
    // A load guard also keeps the module out of the preloading, on the platforms that never need it.
    canLoad: [() => inject(VistrelXApp).platform === "ios" || inject(Router).parseUrl("/")],
    loadChildren: feature(async () => (await import("./curation/CurationModule")).CurationModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class SimpleBookRoutingModule {}
