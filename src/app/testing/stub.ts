/** Some of a type's members, each with the parameters and results of the real one. */
type Some<T> = T extends (...args: infer Args) => infer Result
  ? (...args: Args) => Result extends Promise<infer Value> ? Promise<Some<Value>> : Some<Result>
  : T extends object
    ? { readonly [Key in keyof T]?: T[Key] | Some<T[Key]> }
    : T;

/** Stands for a neighbour of which a test needs a few members. The compiler checks them against the real ones. */
export function stub<T>(members: NoInfer<Some<T>> | NoInfer<T>): T {
  return members as T;
}
