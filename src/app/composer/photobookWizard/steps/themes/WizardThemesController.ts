import { NavigationEnd, type Router } from "@angular/router";
import type { LoaderService } from "../../../../services/LoaderService";
import { GlobalModule } from "../../../../utils/bridge/GlobalModule";
import { inject } from "../../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../../vrx/VistrelXApp";
import { listenInScope } from "../../listenInScope";
import type { WizardService } from "../../service/WizardService";
import { countPages, createPreviews, setItemsPerLine } from "./previews";

/** What the themes dialog passes in place of the element's attributes. */
export interface ThemesDialogValues {
  readonly bookViewList?: qem.composition.ViewList;
  readonly bookViewListItemsPerLine?: number;
  readonly themeListItemsPerLine?: number;
}

type Scope = angular.IScope & ThemesDialogValues & { hideThisDialog?(): void };

/**
 * The themes, each applied as soon as it is selected, and the pages that come of it. It is the whole step on
 * large screens, a dialog on phones, and there also the unseen hand that applies a locked theme.
 */
@inject("$scope", "$element", "WizardService", "LoaderService", "Router", "vrxApp")
export class WizardThemesController {
  noViewList?: boolean;
  lockedTheme?: boolean;
  bookViewListItemsPerLine?: number;
  themeListItemsPerLine?: number;

  bookViewList?: qem.composition.ViewList;
  themeSelected = false;
  private bookThemeList?: qem.arvix.ThemeList;
  private loadingThemes = 0;
  private readonly wizard: qem.arvix.BookWizard;

  constructor(
    private readonly scope: Scope,
    private readonly element: JQuery,
    private readonly wizards: WizardService,
    private readonly loader: LoaderService,
    router: Router,
    private readonly vrxApp: VistrelXApp,
  ) {
    this.wizard = wizards.wizard;
    if (!scope.hideThisDialog) return;
    // A dialog's controller gets no hooks.
    this.$onInit();
    const navigations = router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.applyThemeAndClose();
    });
    scope.$on("$destroy", () => navigations.unsubscribe());
  }

  $onInit(): void {
    const { scope, wizard } = this;
    this.bookViewListItemsPerLine ??= scope.bookViewListItemsPerLine ?? 4;
    this.themeListItemsPerLine ??=
      scope.themeListItemsPerLine ?? (this.vrxApp.device === "desktop" ? 2 : 1);
    listenInScope(scope, wizard.onArrangement(), () => {
      this.themeSelected = true;
      this.wizards.themeSelectedListeners.trigger(wizard.getTheme());
    });

    listenInScope(scope, wizard.onArrangementFailed(), () => {
      this.themeSelected = false;
    });

    const [previews] = this.element.find(".bookViewList");
    this.bookViewList = scope.bookViewList;
    if (previews && !this.noViewList) this.bookViewList ??= createPreviews(previews, wizard, scope);

    const [themes] = this.element.find(".bookThemeList");
    if (!themes) return;
    this.followLoading();
    this.setUpThemes(new qem.arvix.ThemeList(themes));
  }

  get pageCount(): number {
    return countPages(this.wizard);
  }

  setBookViewItemsPerLine(count = this.bookViewListItemsPerLine!): void {
    this.bookViewListItemsPerLine = count;
    setItemsPerLine(this.bookViewList, count);
  }

  setThemeListItemsPerLine(count = this.themeListItemsPerLine!): void {
    this.themeListItemsPerLine = count;
    setItemsPerLine(this.bookThemeList, count);
  }

  applyThemeAndClose(): void {
    this.scope.hideThisDialog?.();
  }

  openWizardOptions(): void {
    this.wizards.openOptionsDialog();
  }

  private setUpThemes(list: qem.arvix.ThemeList): void {
    const { scope, wizard, bookViewList } = this;
    this.bookThemeList = list;
    scope.$on("$destroy", () => list.destroy());
    listenInScope(scope, list.onSelectionChanged(), () => {
      const theme = list.getSelectedValue()?.getPackage();
      if (theme) wizard.setTheme(theme);
    });
    // A tap on the theme that is selected changes no selection.
    listenInScope(scope, list.onItemTap(), (tap) => {
      if (tap.getItem().getPackage() === wizard.getTheme()) wizard.retryTheme();
    });
    this.fillThemes(list);
    listenInScope(scope, wizard.onChangeThemePictures(), () => this.fillThemes(list));
    if (this.vrxApp.device === "phone" && !this.lockedTheme) {
      list.setSelectionMode(nuvel.ui.SelectionMode.FORCED_SINGLE);
    }

    this.setThemeListItemsPerLine();
    // A list that is only being hidden keeps its images.
    list.onResize().add(() => list.getWidth() && this.setThemeListItemsPerLine());
    if (!bookViewList) return;
    listenInScope(
      scope,
      bookViewList.onResize(),
      () => bookViewList.getWidth() && this.setBookViewItemsPerLine(),
    );
  }

  /** Where the user has no choice, or has made it, the theme applies itself. */
  private fillThemes(list: qem.arvix.ThemeList): void {
    const themes = this.wizard.getThemePictures();
    const current = themes.find((theme) => theme.getPackage() === this.wizard.getTheme());
    list.setValues(themes);
    list.setSelectedValues(current ? [current] : themes.slice(0, this.lockedTheme ? 1 : 0));
  }

  private followLoading(): void {
    const { scope, wizard, loader } = this;
    listenInScope(scope, wizard.onLoadingThemesStart(), () => {
      this.setBookViewItemsPerLine();
      this.loadingThemes++;
      loader.showLoader();
    });
    listenInScope(scope, wizard.onLoadingThemesFinish(), () => {
      this.loadingThemes = Math.max(0, this.loadingThemes - 1);
      if (this.loadingThemes === 0) loader.hideLoader();
      if (this.bookViewList?.getItemCount()) this.bookViewList.scrollIndexIntoView(0);
    });
    scope.$on("$destroy", () => {
      if (this.loadingThemes > 0) loader.hideLoader();
    });
  }
}

GlobalModule.controller("wizardThemesController", WizardThemesController);
GlobalModule.component("wizardThemes", {
  templateUrl: "WizardThemes.ng.html",
  controller: WizardThemesController,
  controllerAs: "wizardThemes",
  bindings: {
    noViewList: "<?",
    lockedTheme: "<?",
    bookViewListItemsPerLine: "<?",
    themeListItemsPerLine: "<?",
  },
});
