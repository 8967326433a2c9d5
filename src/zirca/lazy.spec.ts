/*
 * Checks when `lazy` runs its initializer and how `expose` builds nested objects from dotted
 * names.
 */
import { expect, it } from "vitest";
import { expose, global } from "./expose";
import { lazy } from "./lazy";

it("creates a member on its first read, once an owner", () => {
  let created = 0;
  const create = () => {
    created++;
    return {};
  };
  class Shape {
    @lazy(create) static readonly SHARED: object;
    @lazy(create) readonly own!: object;
  }
  class Path extends Shape {}

  expect(created).toBe(0);
  expect(Path.SHARED).toBe(Shape.SHARED);
  const shape = new Shape();
  expect(shape.own).toBe(shape.own);
  expect(new Shape().own).not.toBe(shape.own);
  // One for `SHARED`, which `Path` and `Shape` have in common, and one for each of the two shapes;
  // repeated reads add none.
  expect(created).toBe(3);
  expect(() => Object.assign(Shape, { SHARED: null })).toThrow(TypeError);
});

it("exposes values and classes under dotted names", () => {
  @expose("test.exposed.Shape")
  class Shape {}

  expose("test.exposed.value", 1);
  expose("test.exposed.value", 2);
  // A name ending in a dot leaves no entry behind.
  expose("test.", 3);
  expect(global.test).toEqual({ exposed: { Shape, value: 2 } });
  delete global.test;
});
