import { createApp } from "../../testing/application";
import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** The older framework with what is registered on its main module, and these values in place of its services. */
export function startOlderFramework(services: Readonly<Record<string, unknown>> = {}) {
  const values = {
    vrxApp: createApp({ device: "phone" }),
    $rootElement: angular.element(document.documentElement),
    ...services,
  };
  const provideValues = ($provide: angular.auto.IProvideService) => {
    for (const [name, value] of Object.entries(values)) $provide.value(name, value);
  };
  const injector = angular.injector(
    ["ng", GlobalModule.name, Object.assign(provideValues, { $inject: ["$provide"] })],
    true,
  );
  const $rootScope = injector.get<angular.IRootScopeService>("$rootScope");

  /** Adds the compiled template to the page. */
  const compile = (template: string, values: object = {}) => {
    const scope = Object.assign($rootScope.$new(), values) as angular.IScope &
      Record<string, unknown>;
    const element = injector.get<angular.ICompileService>("$compile")(template)(scope);
    element.appendTo(document.body);
    $rootScope.$digest();
    return { scope, element };
  };
  return { injector, $rootScope, compile };
}
