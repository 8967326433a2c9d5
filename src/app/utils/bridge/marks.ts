import type { Type } from "@angular/core";
import { downgradeComponent, downgradeInjectable as hostInjectable } from "@angular/upgrade/static";
import type { IComponentOptions, IDirective, IDirectiveLinkFn } from "angular";
import { GlobalModule } from "./GlobalModule";

/** A class that the older injector constructs: its dependency list names the arguments at run time. */
// biome-ignore lint/suspicious/noExplicitAny: no type can follow from the names of the dependency list
type InjectedClass = new (...args: any[]) => object;

/** Each class keeps its own maps: a subclass starts from a copy, so its marks never reach its base class. */
const inputs = Symbol("inputs");
const outputs = Symbol("outputs");

type BindingMap = Readonly<Record<string, string>>;

interface MarkedClass {
  readonly [inputs]?: BindingMap;
  readonly [outputs]?: BindingMap;
  readonly $inject?: readonly string[];
  readonly linkFn?: IDirectiveLinkFn;
}

export interface ComponentOptions
  extends Pick<IComponentOptions, "controllerAs" | "transclude" | "template" | "bindings"> {
  /** A URL in the template cache. */
  readonly templateUrl?: string;
  readonly bindToController?: IComponentOptions["bindings"];
  readonly require?: Record<string, string>;
}

export type DirectiveOptions = Pick<IDirective, "bindToController" | "require">;

/** Older templates write the class "MainNavigation" as the element "main-navigation". */
export function normalizeDirectiveName(className: string): string {
  return className.charAt(0).toLowerCase() + className.slice(1);
}

function bindingsOf(marks: BindingMap | undefined, kind: "<" | "&"): Record<string, string> {
  return Object.fromEntries(
    Object.entries(marks ?? {}).map(([property, binding]) => [property, kind + binding]),
  );
}

/** Registers the class as the controller of an element of the older framework. */
export function component(options: ComponentOptions) {
  return (target: InjectedClass): void => {
    const { [inputs]: inputMap, [outputs]: outputMap } = target as MarkedClass;
    const name = normalizeDirectiveName(target.name);
    GlobalModule.component(name, {
      controller: target,
      controllerAs: options.controllerAs ?? name,
      transclude: options.transclude ?? false,
      ...(options.templateUrl
        ? { templateUrl: options.templateUrl }
        : { template: options.template }),
      bindings: {
        ...(options.bindings ?? options.bindToController),
        ...bindingsOf(inputMap, "<"),
        ...bindingsOf(outputMap, "&"),
      },
      require: options.require,
    });
  };
}

/** Registers the class as the controller of an attribute, which shares the scope of its host element. */
export function directive(options: DirectiveOptions = {}) {
  return (target: InjectedClass): void => {
    const name = normalizeDirectiveName(target.name);
    GlobalModule.directive(name, () => ({
      restrict: "A",
      controller: target,
      controllerAs: name,
      bindToController: options.bindToController,
      require: options.require,
      link: (target as MarkedClass).linkFn,
    }));
  };
}

export function service() {
  return (target: InjectedClass): void => {
    GlobalModule.service(target.name, target);
  };
}

/** Makes a newer component usable as an element of older templates. */
export function downgrade() {
  return (target: Type<unknown>): void => {
    GlobalModule.directive(
      normalizeDirectiveName(target.name),
      downgradeComponent({ component: target }),
    );
  };
}

/** Gives older code the newer framework's single instance of a root service. */
export function downgradeInjectable() {
  return (target: Type<unknown>): void => {
    GlobalModule.factory(target.name, hostInjectable(target));
  };
}

/** Names what the older injector passes to the constructor: a subclass's own names come before its base's. */
export function inject(...names: string[]) {
  return (target: abstract new (...args: never[]) => object): void => {
    const inherited = (target as MarkedClass).$inject ?? [];
    Object.defineProperty(target, "$inject", {
      value: [...names, ...inherited],
      configurable: true,
    });
  };
}

function bindingMark(map: typeof inputs | typeof outputs, binding: string | undefined) {
  return (prototype: object, property: string): void => {
    const target = prototype.constructor as MarkedClass;
    Object.defineProperty(target, map, {
      value: { ...target[map], [property]: binding ?? property },
      configurable: true,
    });
  };
}

export const input = (binding?: string) => bindingMark(inputs, binding);
export const output = (binding?: string) => bindingMark(outputs, binding);

// biome-ignore lint/suspicious/noExplicitAny: a filter takes whatever its templates give it
export function filter(fn: (...args: any[]) => unknown, name = fn.name): void {
  GlobalModule.filter(name, () => fn);
}
