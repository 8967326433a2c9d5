import { Location } from "@angular/common";
import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { ComposerConfirmService } from "../../composer/confirm/ComposerConfirmService";
import { ProjectService } from "../../project/ProjectService";
import { BrandingService } from "../../services/branding/BrandingService";
import { UrlResolver } from "../../services/branding/UrlResolver";
import { ClosablePanelService } from "../../services/ClosablePanelService";
import { QuitAppService } from "../../services/device/QuitAppService";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { DialogService } from "../../services/dialog/DialogService";
import { KeyInterceptorService } from "../../services/keyboard/KeyInterceptorService";
import { LoaderService } from "../../services/LoaderService";
import { StartPageService } from "../../services/routing/StartPageService";
import { WorkflowService } from "../../services/routing/WorkflowService";
import { SideNavigationService } from "../../services/SideNavigationService";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { Composer3Service } from "../core/Composer3Service";
import { OnlineDesignContentService } from "../core/OnlineDesignContentService";
import { LayoutsService } from "../layouts/LayoutsService";
import { TextElementService } from "../text/TextElementService";
import { EditorUIService } from "../ui/EditorUIService";
import { C3UpsellingDialogService } from "../upselling/C3UpsellingDialogService";

/** The services that every newer editor has. */
@Injectable({ providedIn: "root" })
export class BaseServices {
  readonly brandingService = inject(BrandingService);
  readonly cartItemService = inject(CartItemService);
  readonly cartService = inject(CartService);
  readonly closablePanelService = inject(ClosablePanelService);
  readonly confirmService = inject(ConfirmService);
  readonly composerConfirmService = inject(ComposerConfirmService);
  readonly dialogService = inject(DialogService);
  readonly composer3Service = inject(Composer3Service);
  readonly vrxApp = inject(VistrelXApp);
  readonly router = inject(Router);
  readonly location = inject(Location);
  readonly sideNavService = inject(SideNavigationService);
  readonly textElementService = inject(TextElementService);
  readonly uiToaster = inject(ToasterService);
  readonly workflowService = inject(WorkflowService);
  readonly urlResolver = inject(UrlResolver);
  readonly projectService = inject(ProjectService);
  readonly quitAppService = inject(QuitAppService);
  readonly upsellingDialogService = inject(C3UpsellingDialogService);
  readonly loaderService = inject(LoaderService);
  readonly keyInterceptor = inject(KeyInterceptorService);
  readonly layoutsService = inject(LayoutsService);
  readonly onlineDesignContentService = inject(OnlineDesignContentService);
  readonly editorUIService = inject(EditorUIService);
  readonly startPageService = inject(StartPageService);
}
