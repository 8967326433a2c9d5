import type { OnDestroy, OnInit, Type } from "@angular/core";
import type { Observable, Subscription } from "rxjs";

type Handler = (this: never, value: never) => void;

const declared = new WeakMap<object, readonly (readonly [member: string, handler: Handler])[]>();
const live = new WeakMap<object, readonly Subscription[]>();

/** On an observable member: the handler hears it, with the component as `this`, while that lives. */
export function Subscribe(handler: Handler) {
  return (prototype: object, member: string): void => {
    declared.set(prototype, [...(declared.get(prototype) ?? []), [member, handler]]);
  };
}

/** On a component with `Subscribe` members. It patches the class: Angular knows only that one. */
export function AutoManageSubscriptions({ prototype }: Type<unknown>): void {
  const { ngOnInit, ngOnDestroy } = prototype as Partial<OnInit & OnDestroy>;
  prototype.ngOnInit = function (this: Record<string, Observable<unknown>>) {
    const subscriptions = (declared.get(prototype) ?? []).map(([member, handler]) =>
      this[member].subscribe((value) => Reflect.apply(handler, this, [value])),
    );
    live.set(this, subscriptions);
    ngOnInit?.call(this);
  };
  prototype.ngOnDestroy = function (this: object) {
    for (const subscription of live.get(this) ?? []) subscription.unsubscribe();
    ngOnDestroy?.call(this);
  };
}
