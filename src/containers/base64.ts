/**
 * Turns a blob into a data URL or bare Base64 by way of a `FileReader`, and Base64 back into a
 * blob without a type.
 */
export function toDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
}

export async function toBase64(blob: Blob): Promise<string> {
  const url = await toDataUrl(blob);
  // The payload starts after the header's comma.
  return url.slice(url.indexOf(",") + 1);
}

export function fromBase64(text: string): Blob {
  return new Blob([Uint8Array.from(atob(text), (character) => character.charCodeAt(0))]);
}
