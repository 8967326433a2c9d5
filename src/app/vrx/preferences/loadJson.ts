/**
 * Reads a JSON file that lies beside the page. Files served by a container or from the local file system
 * answer with status 0.
 */
export function loadJson<T>(uri: string | URL): Promise<T> {
  console.debug(`Retrieving ${uri}...`);
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open("GET", String(uri));
    request.overrideMimeType("application/json");
    request.onloadend = () => {
      if (request.status !== 200 && request.status !== 0) {
        reject(new Error(`Unable to load ${uri}`));
        return;
      }
      console.debug(`Parsing ${uri}...`);
      try {
        resolve(JSON.parse(request.responseText));
      } catch (error) {
        reject(`Could not parse ${uri}: ${(error as Error).message}`);
      }
    };
    request.send();
  });
}
