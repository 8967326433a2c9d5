import type { CartItemWorkflowService } from "../cart/cartItemWorkflow/CartItemWorkflowService";
import { StateTransition } from "../cart/cartItemWorkflow/StateTransition";
import { keepListPosition } from "../frame/routing/keepListPosition";
import { watchNavigation } from "../frame/routing/watchNavigation";
import type { ErrorService } from "../services/error/ErrorService";
import { closeByNavigation } from "../services/routing/closeByNavigation";
import type { WorkflowService } from "../services/routing/WorkflowService";
import { askBeforeUnload } from "../services/unsavedWork";
import type { UserService } from "../user/UserService";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/** Rethrown on a turn of its own, an exception reaches the page's error handling instead of ending here. */
export function rethrowLater(exception: unknown, cause?: string): void {
  // Rejections that nobody has handled come as plain texts.
  const error = exception instanceof Error ? exception : new Error(String(exception));
  const reason = cause ? ` (caused by "${cause}")` : "";
  // Not assigned: the platform's own exceptions refuse that.
  Object.defineProperty(error, "message", {
    value: `${error.message}${reason} stack: ${error.stack}`,
    configurable: true,
    writable: true,
  });
  setTimeout(() => {
    throw error;
  }, 0);
}

interface WorkflowStep {
  readonly sourceState: string;
  readonly targetState: string;
  readonly tag?: string;
}

/** Sets the older framework up before anything asks its injector. */
export function configureOlderFramework(app: VistrelXApp, mainModule: angular.IModule): void {
  const debug = app.buildType === "debug";
  const linkSchemes =
    app.runtime === "phone" && app.platform === "android" ? /^\s*(market|file):/ : /^\s*file:/;

  mainModule
    .constant("qem", qem)
    .constant("nuvel", nuvel)
    .constant("vrxApp", app)
    .constant("qem.presentation.presentationService", qem.presentation.presentationService)
    .factory("$exceptionHandler", () => rethrowLater)
    .config([
      "$compileProvider",
      "$logProvider",
      "$animateProvider",
      "$locationProvider",
      "$provide",
      (
        compile: angular.ICompileProvider,
        log: angular.ILogProvider,
        animate: angular.animate.IAnimateProvider,
        location: angular.ILocationProvider,
        provide: angular.auto.IProvideService,
      ) => {
        compile.aHrefSanitizationTrustedUrlList(linkSchemes);
        compile.imgSrcSanitizationTrustedUrlList(/^\s*((https?|ftp|file|vrx-f):|data:image\/)/);
        compile.debugInfoEnabled(debug);
        // Directives stand in elements and attributes only: the compiler needn't look for them elsewhere.
        compile.commentDirectivesEnabled(false);
        compile.cssClassDirectivesEnabled(false);
        log.debugEnabled(debug);
        animate.classNameFilter(/ng-animate-enabled/);
        leaveAddressToRouter(provide, location);
      },
    ])
    .run(["Router", "$$angularInjector", closeByNavigation])
    .run(["Router", "ConfirmService", watchNavigation])
    .run(() => {
      // In the web edition the cart is on the server, and the editors have a rule of their own.
      if (app.runtime === "browser" && app.platform !== "lumora") askBeforeUnload();
    })
    .run(["Router", keepListPosition])
    .run([
      "UserService",
      "WorkflowService",
      (users: UserService, workflow: WorkflowService) => {
        workflow.addUserHandle = (url) => users.addExternalUserHandleIdToUrl(url);
      },
    ])
    .run([
      "CartItemWorkflowService",
      "ErrorService",
      (workflows: CartItemWorkflowService, errors: ErrorService) => {
        if (app.crashReporterEnabled) errors.init();
        for (const step of app.getBrandingValue<readonly WorkflowStep[]>(["workflows"], [])) {
          workflows.addStateTransition(
            new StateTransition(step.sourceState, step.targetState, step.tag),
          );
        }
        workflows.registerThemeWorkflowsFromPortfolio();
      },
    ]);
}

/** Both frameworks would write the address; the older one's own idea of it would undo the router's. */
function leaveAddressToRouter(
  provide: angular.auto.IProvideService,
  location: angular.ILocationProvider,
): void {
  // It would keep the browser from following links, and then not follow them itself.
  location.html5Mode({ rewriteLinks: false });
  provide.decorator("$browser", [
    "$delegate",
    (browser: {
      url: (url?: string) => unknown;
      onUrlChange: (callback: () => void) => unknown;
    }) => {
      // The older framework would decode the fragment, and fail at a stray "%".
      const current = String(browser.url()).split("#", 1)[0];
      browser.url = (url) => (url === undefined ? current : browser);
      browser.onUrlChange = (callback) => callback;
      return browser;
    },
  ]);
}
