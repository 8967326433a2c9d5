/** AngularJS's main module: every older component, directive, service and filter is registered here. */
export const GlobalModule = angular.module("GlobalModule", ["ngTouch", "ngAnimate", "ngDialog"]);

type Register = (name: string, definition: unknown) => unknown;

/** The provider that takes each kind of registration, and its method. */
const recipes = {
  component: ["$compileProvider", "component"],
  directive: ["$compileProvider", "directive"],
  controller: ["$controllerProvider", "register"],
  filter: ["$filterProvider", "register"],
  factory: ["$provide", "factory"],
  service: ["$provide", "service"],
  value: ["$provide", "value"],
} as const;

/** The providers of the running application; null until AngularJS has started. */
let providers: angular.auto.IInjectorService | null = null;

GlobalModule.config([
  "$injector",
  (providerInjector: angular.auto.IInjectorService) => {
    providers = providerInjector;
  },
]);

// AngularJS reads a module once, at start-up. What a lazily loaded feature registers goes to the providers too.
for (const [kind, [provider, method]] of Object.entries(recipes)) {
  const module = GlobalModule as unknown as Record<string, Register>;
  const enqueue = module[kind];
  module[kind] = (name, definition) => {
    providers?.get<Record<string, Register>>(provider)[method](name, definition);
    return enqueue(name, definition);
  };
}
