import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { designRoute } from "../project/designRoute";
import { Composer2RouteComponent } from "./page/Composer2RouteComponent";
import "./page/registrations";
import { EditorsSharedModule } from "./shared/EditorsSharedModule";

const routes: Routes = [{ path: "", component: Composer2RouteComponent, ...designRoute }];

/** The older editor's page: collages, calendars and classic books. */
@NgModule({ imports: [EditorsSharedModule, RouterModule.forChild(routes)] })
export class Composer2Module {}
