/** Straightens a picture taken with a wide lens. `output` must not share memory with `input`. */
export function defish(
  input: ArrayLike<number>,
  output: Uint8ClampedArray | Float32Array,
  width: number,
  height: number,
  components: number,
  strength: number,
  zoom: number,
): void {
  const centerX = Math.floor(width / 2);
  const centerY = Math.floor(height / 2);
  const diagonal = Math.hypot(width, height);

  let position = 0;
  for (let y = 0; y < height; y++) {
    const dy = (centerY - y) * zoom;
    for (let x = 0; x < width; x++) {
      const dx = (centerX - x) * zoom;
      const radius = (Math.sqrt(dx * dx + dy * dy) / diagonal) * strength;
      const theta = radius === 0 ? 1 : Math.atan(radius) / radius;
      const sourceX = Math.min(Math.max(width / 2 - theta * dx, 0), width);
      const sourceY = Math.min(Math.max(height / 2 - theta * dy, 0), height);

      // The source may lie on the far border, where the last column or row stands in for the next.
      const left = Math.min(Math.floor(sourceX), width - 1);
      const right = Math.min(Math.ceil(sourceX), width - 1);
      const top = Math.min(Math.floor(sourceY), height - 1) * width;
      const bottom = Math.min(Math.ceil(sourceY), height - 1) * width;
      const shareX = sourceX - Math.floor(sourceX);
      const shareY = sourceY - Math.floor(sourceY);

      for (let i = 0; i < components; i++) {
        const above =
          input[(top + left) * components + i] * (1 - shareX) +
          input[(top + right) * components + i] * shareX;
        const below =
          input[(bottom + left) * components + i] * (1 - shareX) +
          input[(bottom + right) * components + i] * shareX;
        output[position++] = above * (1 - shareY) + below * shareY;
      }
    }
  }
}
