import { DestroyedError } from "./errors";
import { isUnreadSignal, Signal } from "./Signal";

/**
 * A base class whose objects refuse every use after their `destroy`. A subclass does its own
 * clean-up first and calls the base `destroy` last.
 */
export class DefaultDestroyable {
  isDestroyed(): boolean {
    return false;
  }

  /**
   * Clears the object's signals, makes every other member raise `DestroyedError` and freezes the
   * object. Signals declared with the decorator stay readable, so that a late disconnect is harmless.
   */
  destroy(): void {
    const members = membersOf(this);
    Reflect.defineProperty(this, "isDestroyed", { value: () => true });

    // Before any member is replaced, since what ends a signal's feed may still need the others.
    for (const [key, member] of members) {
      // A declared signal that was never read has to exist before the object is frozen.
      const value = isUnreadSignal(member) ? Reflect.get(this, key) : member.value;
      if (value instanceof Signal) clear(value);
    }
    for (const key of members.keys()) {
      // Has no effect on fixed members, which are `isDestroyed` and the declared signals.
      if (key !== "constructor") Reflect.defineProperty(this, key, destroyedMember);
    }
    Object.freeze(this);
  }
}

function clear(signal: Signal<unknown>): void {
  try {
    signal.clear();
  } catch (error) {
    console.error(`A signal of a destroyed object failed to end: ${error}`, error);
  }
}

function refuse(): never {
  throw new DestroyedError();
}

const destroyedMember: PropertyDescriptor = { get: refuse, set: refuse };

/** The fields of an object and what it has from its classes, the nearest declaration of each. */
function membersOf(object: object): Map<string | symbol, PropertyDescriptor> {
  const members = new Map<string | symbol, PropertyDescriptor>();
  for (
    let owner = object;
    owner !== null && owner !== Object.prototype;
    owner = Object.getPrototypeOf(owner)
  ) {
    for (const key of Reflect.ownKeys(owner)) {
      if (!members.has(key)) members.set(key, Reflect.getOwnPropertyDescriptor(owner, key)!);
    }
  }
  return members;
}
