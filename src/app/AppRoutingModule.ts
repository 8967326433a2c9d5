import {
  inject,
  NgModule,
  RendererFactory2,
  type RendererType2,
  type Type,
  ViewEncapsulation,
} from "@angular/core";
import {
  type NavigationError,
  RedirectCommand,
  Router,
  RouterModule,
  type Routes,
} from "@angular/router";
import { StartPageGuard } from "./frame/routing/StartPageGuard";
import { feature } from "./services/routing/feature";
import { ShopModule } from "./shop/ShopModule";
import { vrxApp } from "./vrx/VistrelXApp";

const animatedRenderer: RendererType2 = {
  id: "animated",
  encapsulation: ViewEncapsulation.None,
  styles: [],
  data: { animation: [] },
};

/**
 * A feature whose first screen slides its bars in. Angular fetches its animations with the first component that has
 * some. Those of that component would come too late: its bars would show, vanish and slide in.
 */
function animatedFeature(load: () => Promise<Type<unknown>>) {
  const loadFeature = feature(load);
  return () => {
    inject(RendererFactory2).createRenderer(null, animatedRenderer);
    return loadFeature();
  };
}

const routes: Routes = [
  // The router tries them in this order, and the first screen waits for it.
  { path: "", pathMatch: "full", redirectTo: "shop" },
  {
    path: "shop",
    canActivate: [StartPageGuard],
    // Nearly every visit begins here: a script of its own would come one round trip later.
    loadChildren: () => ShopModule,
  },
  {
    path: "zoduRazer",
    loadChildren: animatedFeature(
      async () => (await import("./zoduRazer/ZoduRazerModule")).ZoduRazerModule,
    ),
  },
  {
    path: "simpleMultiPage",
    loadChildren: animatedFeature(
      async () => (await import("./simpleMultiPage/SimpleMultiPageModule")).SimpleMultiPageModule,
    ),
  },
  {
    path: "simpleBook",
    loadChildren: animatedFeature(
      async () => (await import("./simpleBook/SimpleBookModule")).SimpleBookModule,
    ),
  },
  {
    path: "simpleProducts",
    loadChildren: animatedFeature(
      async () => (await import("./simpleProducts/SimpleProductsModule")).SimpleProductsModule,
    ),
  },
  {
    path: "printsClient",
    loadChildren: feature(
      async () => (await import("./composer/prints/PrintsModule")).PrintsModule,
      () => qem.loadLateScript(),
    ),
  },
  {
    path: "photobookWizard",
    loadChildren: feature(
      async () =>
        (await import("./composer/photobookWizard/PhotobookWizardModule")).PhotobookWizardModule,
    ),
  },
  {
    path: "composer",
    loadChildren: feature(
      async () => (await import("./composer/Composer2Module")).Composer2Module,
      () => qem.loadLateScript(),
    ),
  },
  {
    path: "themeWizard",
    loadChildren: feature(
      async () => (await import("./composer/themeWizard/ThemeWizardModule")).ThemeWizardModule,
    ),
  },
  {
    path: "checkout",
    loadChildren: feature(async () => (await import("./checkout/CheckoutModule")).CheckoutModule),
  },
  {
    path: "user",
    loadChildren: feature(async () => (await import("./user/UserModule")).UserModule),
  },
  {
    path: "gridPageLayoutEditor",
    loadChildren: feature(
      async () =>
        (await import("./composer/gridPageLayoutEditor/GridPageLayoutEditorModule"))
          .GridPageLayoutEditorModule,
    ),
  },
  {
    path: "settings",
    // Whoever chooses the server there gets the passwords of all who use the browser afterwards.
    canMatch: [() => vrxApp.buildType === "debug"],
    loadChildren: feature(async () => (await import("./settings/SettingsModule")).SettingsModule),
  },
  {
    path: "project",
    loadChildren: feature(async () => (await import("./project/ProjectModule")).ProjectModule),
  },
  {
    path: "help",
    loadChildren: feature(async () => (await import("./help/HelpModule")).HelpModule),
  },
  {
    path: "update",
    loadChildren: feature(async () => (await import("./update/UpdateModule")).UpdateModule),
  },
  {
    path: "editorSelector",
    loadChildren: feature(
      async () => (await import("./frame/routing/EditorSelectorModule")).EditorSelectorModule,
    ),
  },
];

/** The router's code of the error "no route matches". */
const noMatch = 4002;

/** Leads unknown URLs on: to the shop's products, which had URLs of their own, or to the start. */
function redirectUnmatched({ error, url }: NavigationError): RedirectCommand | undefined {
  if (error?.code !== noMatch) return undefined;
  return new RedirectCommand(
    inject(Router).parseUrl(url.startsWith("/products") ? `/shop${url}` : "/"),
  );
}

@NgModule({
  imports: [
    // The main frame starts the first navigation, once it can show it.
    RouterModule.forRoot(routes, {
      initialNavigation: "disabled",
      // A screen that refuses to be left by the browser's Back keeps its place in the browser's history.
      canceledNavigationResolution: "computed",
      errorHandler: redirectUnmatched,
    }),
  ],
  exports: [RouterModule],
})
export class AppRoutingModule {}
