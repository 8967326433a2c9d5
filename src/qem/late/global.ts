import * as additions from "./index";

/*
 * The entry of the late script. Its modules reach the first script through the globals `nuvel` and `qem` and import
 * only types from it: a second copy of a class would break `instanceof`. The build refuses such an import.
 */

type Namespace = Record<string, unknown>;

function extend(namespace: Namespace, module: object): void {
  for (const [name, value] of Object.entries(module)) {
    if (Object.prototype.toString.call(value) === "[object Module]") {
      namespace[name] ??= {};
      extend(namespace[name] as Namespace, value);
    } else {
      namespace[name] = value;
    }
  }
}

extend(qem, additions);
qem.cart.provideCompositionModel(qem.composition);
