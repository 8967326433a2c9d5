/** The bits that a whole number needs in two's complement, without the sign bit. */
export function bitLength(integer: number): number {
  if (!Number.isInteger(integer)) throw new TypeError(`Expected integer but got ${integer}`);
  if (integer === 0) return 0;

  const magnitude = Math.abs(integer);
  const bits = Math.ceil(Math.log2(magnitude));
  // A large magnitude just above a power of two has the same logarithm as that power.
  const fits = integer < 0 ? magnitude <= 2 ** bits : magnitude < 2 ** bits;
  return fits ? bits : bits + 1;
}
