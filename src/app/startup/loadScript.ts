/** Where the classic scripts lie. */
export let publicPath = "./scripts/";

export function setPublicPath(path: string): void {
  publicPath = path;
}

/** Loads one of the scripts that run outside the application's modules, once it is needed. */
export function loadScript(name: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement("script");
    script.src = publicPath + name;
    script.onload = () => resolve();
    script.onerror = () => reject(new Error(`Unable to load the script ${script.src}`));
    document.head.append(script);
  });
}
