import { ExpressionError, type ExpressionPosition } from "./ExpressionError";
import {
  CALL_REFUSED,
  type Callable,
  CONSTRUCTION_REFUSED,
  getMember,
  isBlocked,
  isFunctionConstructor,
} from "./members";
import { BINARY_OPERATORS, UNARY_OPERATORS } from "./operators";
import { countCall, type Scope } from "./scope";

/** A node of the syntax tree. */
export abstract class Expression {
  constructor(readonly position: ExpressionPosition) {}

  abstract eval(scope: Scope): unknown;

  protected fail(message: string): ExpressionError {
    return new ExpressionError(message, this.position);
  }

  /** Gives a failure of the work this node's position. */
  protected guard<T>(work: () => T): T {
    try {
      return work();
    } catch (error) {
      throw this.fail(error instanceof Error ? error.message : String(error));
    }
  }

  protected unreadable(object: unknown, name: string): ExpressionError {
    return this.fail(`Cannot read property '${name}' of ${object}`);
  }
}

export class Identifier extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly name: string,
  ) {
    super(position);
  }

  getName(): string {
    return this.name;
  }

  eval(scope: Scope): unknown {
    if (!Object.hasOwn(scope, this.name)) throw this.fail(`Unknown identifier '${this.name}'`);
    return scope[this.name];
  }
}

export class Literal extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly value: unknown,
  ) {
    super(position);
  }

  eval(): unknown {
    return this.value;
  }
}

export class ArrayLiteral extends Expression {
  /** A number among the elements counts holes. */
  constructor(
    position: ExpressionPosition,
    readonly elements: readonly (Expression | number)[],
  ) {
    super(position);
  }

  eval(scope: Scope): unknown[] {
    const array: unknown[] = [];
    for (const element of this.elements) {
      if (typeof element === "number") array.length += element;
      else array.push(element.eval(scope));
    }
    return array;
  }
}

export interface Property {
  readonly key: Identifier | Literal;
  readonly value: Expression;
}

export class ObjectLiteral extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly properties: readonly Property[],
  ) {
    super(position);
  }

  eval(scope: Scope): object {
    // Not by assignment, which would make a key "__proto__" set the prototype.
    return Object.fromEntries(
      this.properties.map(({ key, value }) => [
        key instanceof Identifier ? key.name : String(key.value),
        value.eval(scope),
      ]),
    );
  }
}

export class MemberExpression extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly object: Expression,
    readonly propertyName: Expression,
    readonly optional = false,
  ) {
    super(position);
  }

  getObject(): Expression {
    return this.object;
  }

  getPropertyName(): Expression {
    return this.propertyName;
  }

  evalOperands(scope: Scope): [object: unknown, name: string] {
    const object = this.object.eval(scope);
    const name = this.propertyName.eval(scope);
    return [object, this.guard(() => String(name))];
  }

  eval(scope: Scope): unknown {
    const [object, name] = this.evalOperands(scope);
    if (object != null) return getMember(object, name);
    if (!this.optional) throw this.unreadable(object, name);
  }
}

export class CallExpression extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly func: Expression,
    readonly args: readonly Expression[],
    readonly optional = false,
  ) {
    super(position);
  }

  eval(scope: Scope): unknown {
    const args = this.args.map((arg) => arg.eval(scope));
    const [receiver, func] = this.evalCallee(scope);
    if (isBlocked(func)) throw this.fail(CALL_REFUSED);
    if (func == null && this.optional) return undefined;
    if (typeof func !== "function") throw this.fail("Value is not a function");
    return this.guard(() => Reflect.apply(func, receiver, args));
  }

  private evalCallee(scope: Scope): [receiver: unknown, func: unknown] {
    if (!(this.func instanceof MemberExpression)) return [null, this.func.eval(scope)];
    const [object, name] = this.func.evalOperands(scope);
    if (object == null) throw this.unreadable(object, name);
    const func = getMember(object, name);
    if (func != null && typeof func !== "function")
      throw this.fail(`Property '${name}' is not a function`);
    return [object, func];
  }
}

export class NewExpression extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly init: Expression,
    readonly args: readonly Expression[],
  ) {
    super(position);
  }

  eval(scope: Scope): unknown {
    const args = this.args.map((arg) => arg.eval(scope));
    const init = this.evalConstructor(scope);
    if (typeof init !== "function") throw this.fail("Argument is not a constructor");
    if (isFunctionConstructor(init)) throw this.fail(CONSTRUCTION_REFUSED);
    return this.guard(() => Reflect.construct(init, args));
  }

  private evalConstructor(scope: Scope): unknown {
    if (!(this.init instanceof MemberExpression)) return this.init.eval(scope);
    const [object, name] = this.init.evalOperands(scope);
    if (!object) throw this.unreadable(object, name);
    const init = getMember(object, name);
    if (typeof init !== "function") throw this.fail(`Property '${name}' is not a constructor`);
    return init;
  }
}

export class FunctionExpression extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly params: readonly Identifier[],
    readonly expression: Expression,
  ) {
    super(position);
  }

  eval(scope: Scope): Callable {
    return (...args) => {
      const bound = Object.fromEntries(this.params.map(({ name }, index) => [name, args[index]]));
      return countCall(scope, () => this.expression.eval({ ...scope, ...bound }));
    };
  }
}

export class UnaryExpression extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly operator: string,
    readonly operand: Expression,
  ) {
    super(position);
  }

  eval(scope: Scope): unknown {
    const operand = this.operand.eval(scope) as number;
    const operate = UNARY_OPERATORS.get(this.operator);
    if (!operate) throw this.fail(`Unknown operator '${this.operator}'`);
    return this.guard(() => operate(operand));
  }
}

export class BinaryExpression extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly operator: string,
    readonly left: Expression,
    readonly right: Expression,
  ) {
    super(position);
  }

  /** Both sides are always evaluated, also for "&&", "||" and "??". */
  eval(scope: Scope): unknown {
    const left = this.left.eval(scope) as number;
    const right = this.right.eval(scope) as number;
    const operate = BINARY_OPERATORS.get(this.operator);
    if (!operate) throw this.fail(`Unknown operator '${this.operator}'`);
    return this.guard(() => operate(left, right));
  }
}

export class ConditionalExpression extends Expression {
  constructor(
    position: ExpressionPosition,
    readonly condition: Expression,
    readonly trueExpression: Expression,
    readonly falseExpression: Expression,
  ) {
    super(position);
  }

  eval(scope: Scope): unknown {
    return (this.condition.eval(scope) ? this.trueExpression : this.falseExpression).eval(scope);
  }
}
