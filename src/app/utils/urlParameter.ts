/** Appends a parameter to the URL's query. */
export function addUrlParameter(url: string, name: string, value: string | number): string {
  return `${url}${url.indexOf("?") > 0 ? "&" : "?"}${name}=${encodeURIComponent(value)}`;
}
