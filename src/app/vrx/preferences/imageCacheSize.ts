const mebibyte = 1024 * 1024;
const defaultSize = 256 * mebibyte;

const sizesByBrowser: Record<string, { size?: number; byOS?: Record<string, number> }> = {
  Chrome: { size: 1024 * mebibyte },
  Firefox: { size: 512 * mebibyte, byOS: { "Mac OS": 256 * mebibyte } },
  Safari: { byOS: { "Mac OS": 128 * mebibyte } },
};

/** How many bytes of decoded images a browser bears, by the names that the user-agent parser gives. */
export function imageCacheSizeWeb(browserName?: string, osName?: string): number {
  const sizes = sizesByBrowser[browserName ?? ""];
  return sizes?.byOS?.[osName ?? ""] ?? sizes?.size ?? defaultSize;
}

export function imageCacheSizeContainer(_platform: string): number {
  return defaultSize;
}
