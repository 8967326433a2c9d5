/** Whether scheme, host and port of an address are the page's. */
export function isSameOrigin(address: string): boolean {
  return URL.canParse(address, document.baseURI)
    ? new URL(address, document.baseURI).origin === location.origin
    : false;
}
