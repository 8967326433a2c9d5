import { IllegalStateError } from "@/nuvel/core/errors";
import { getObjectByName } from "@/nuvel/core/registry";

/** For classes that need the runtime themselves: importing them would close a circle. */
export function findClass<Type>(name: string): Type {
  const found = getObjectByName(name);
  if (!found) throw new IllegalStateError(`The class ${name} has not been loaded`);
  return found as Type;
}
