/*
 * Routes the curation: events first, then their pictures, with the settings beside them.
 */
import { inject, NgModule } from "@angular/core";
import { type CanDeactivateFn, RouterModule, type Routes } from "@angular/router";
import { Composer3Service } from "../../composer3/core/Composer3Service";
import { takesOverBook } from "../bookRoutes";
import { CartItemResolverService } from "./screens/CartItemResolverService";
import { CurationDataResolverService } from "./screens/CurationDataResolverService";
import { CurationSettingsForm } from "./screens/CurationSettingsForm";
import { EventSelection } from "./screens/events/EventSelection";
import { PictureSelection } from "./screens/pictures/PictureSelection";

/**
 * Runs on leaving either selection screen and keeps the book active if the next URL belongs to it.
 * It never blocks. inject() must be called before anything asynchronous, as the injection context
 * ends with the synchronous part.
 */
const releaseBook: CanDeactivateFn<unknown> = (_screen, _route, _state, next) => {
  if (!takesOverBook(next.url)) inject(Composer3Service).setActiveCartItem(null);
  return true;
};

/**
 * Shared by both selection screens, which open once the cart item and the event ids are resolved.
 */
const resolve = { cartItem: CartItemResolverService, eventIds: CurationDataResolverService };

const routes: Routes = [
  {
    path: "",
    component: EventSelection,
    resolve,
    canDeactivate: [releaseBook],
  },
  {
    path: "pictureSelection",
    component: PictureSelection,
    resolve,
    canDeactivate: [releaseBook],
  },
  { path: "settings", component: CurationSettingsForm },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class CurationRoutingModule {}
