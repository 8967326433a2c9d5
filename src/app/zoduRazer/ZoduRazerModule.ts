/*
 * Makes the wall decor editor the component of a lazily composable child route with an empty path.
 */
import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { Composer3Module } from "../composer3/Composer3Module";
import { designRoute } from "../project/designRoute";
import { ZoduRazer } from "./ZoduRazer";

/**
 * designRoute is spread last, so its value wins for a key that both have.
 */
const routes: Routes = [{ path: "", component: ZoduRazer, ...designRoute }];

@NgModule({ imports: [Composer3Module, RouterModule.forChild(routes)] })
export class ZoduRazerModule {}
