import { afterEach, describe, expect, it, vi } from "vitest";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { applyScopeIfSafe, isApplySafe } from "./applyScope";
import { component, directive, inject, input, output, service } from "./marks";
import { ScopedListenerList } from "./ScopedListenerList";

@component({
  template:
    "<button ng-click='priceLabel.buy()'>{{ priceLabel.product }}: {{ priceLabel.amount }}</button>",
  bindings: { product: "@" },
})
class PriceLabel {
  product = "";
  @input("price") amount = 0;
  @output() bought!: () => void;

  buy(): void {
    this.bought();
  }
}

@directive()
@inject("$element")
class MarkedRow {
  constructor(element: JQuery) {
    element.addClass("marked");
  }
}

@service()
@inject("first", "second")
class BaseService {
  readonly names: readonly string[];

  constructor(...names: string[]) {
    this.names = names;
  }
}

@service()
@inject("own")
class DerivedService extends BaseService {}

afterEach(() => document.querySelector("price-label")?.remove());

describe("a marked class", () => {
  it("joins older templates under its name, with the bindings of its properties", () => {
    expect([PriceLabel, MarkedRow]).toHaveLength(2);
    const { compile } = startOlderFramework();
    const onBought = vi.fn();
    const { scope, element } = compile(
      `<price-label marked-row product="Livre" price="value" bought="onBought()"></price-label>`,
      { value: 24, onBought },
    );
    expect([element.text(), element.hasClass("marked")]).toEqual(["Livre: 24", true]);
    scope.value = 39;
    scope.$digest();
    element.find("button").trigger("click");
    expect([element.text(), onBought.mock.calls.length]).toEqual(["Livre: 39", 1]);
  });

  it("is constructed with its own dependencies before those of its base", () => {
    const { injector } = startOlderFramework({ first: "a", second: "b", own: "c" });
    expect(injector.get<BaseService>("DerivedService").names).toEqual(["c", "a", "b"]);
    expect(injector.get<BaseService>("BaseService").names).toEqual(["a", "b"]);
    expect(DerivedService.name).toBe("DerivedService");
  });
});

it("never starts a propagation inside a running one", () => {
  const { $rootScope } = startOlderFramework();
  const scope = $rootScope.$new();
  const answers: boolean[] = [];
  scope.$apply(() => {
    answers.push(isApplySafe(scope));
    applyScopeIfSafe(scope);
  });
  expect([...answers, isApplySafe(scope)]).toEqual([false, true]);
});

it("ends a listener with its scope", () => {
  const { $rootScope } = startOlderFramework();
  const scope = $rootScope.$new();
  const list = new ScopedListenerList<string>();
  const [bound, free] = [vi.fn(), vi.fn()];
  list.add(bound, null, scope).add(free);
  list.trigger("first");
  scope.$destroy();
  list.trigger("second");
  expect([bound.mock.calls, free.mock.calls]).toEqual([[["first"]], [["first"], ["second"]]]);
});
