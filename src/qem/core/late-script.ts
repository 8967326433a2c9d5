import { IOError } from "@/nuvel/core/errors";
import { SharedLoad } from "./shared-load";

/** Empty where the libraries run as modules: in the web edition and in tests. */
const ownUrl = (document.currentScript as HTMLScriptElement | null)?.src ?? "";

const lateScript = new SharedLoad<unknown>();

/**
 * Adds the older design model, editors and picture widgets to the global `qem`. The first screen needs none of
 * them, so they are a script of their own. A load that failed may be tried again.
 */
export async function loadLateScript(): Promise<void> {
  await lateScript.get(() =>
    ownUrl ? runScript(new URL("older-late.js", ownUrl).href) : import("../late/global"),
  );
}

function runScript(src: string): Promise<unknown> {
  return new Promise((onload, reject) => {
    const script = Object.assign(document.createElement("script"), { src, onload });
    script.onerror = () => {
      script.remove();
      reject(new IOError(`Unable to load the script ${src}`));
    };
    document.head.append(script);
  });
}
