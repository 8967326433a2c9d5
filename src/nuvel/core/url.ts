/** Whether scheme, host and port of an address are the page's. */
export function isSameOrigin(address: string): boolean {
  try {
    return new URL(address, document.baseURI).origin === location.origin;
  } catch {
    // Not a URL. Asking `URL.canParse` beforehand would need Safari 17.
    return false;
  }
}
