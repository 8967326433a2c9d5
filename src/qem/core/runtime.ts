import { config } from "@/nuvel/core/config";
import { IllegalArgumentError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import type { ContainerRuntime } from "./container-runtime";

const BROWSER = "browser";

/** Leads to the one runtime of the container in which the page runs. */
export class Runtime {
  static {
    register(this, "qem.runtime.Runtime");
  }

  /** Under this context the container keeps the pictures that are being downloaded to the device. */
  static readonly DOWNLOAD_CONTEXT = "download-tmp";
  static readonly LOCAL_FONTS_STYLE_ELEMENT_ID = "qem-runtime-local-fonts";

  /** The runtimes whose scripts have loaded, by their ids. */
  static readonly RUNTIMES: Record<string, ContainerRuntime> = {};

  static get(id?: string | null): ContainerRuntime {
    const wanted = id || config.getOptString("qem.runtime.id") || detectContainer() || BROWSER;
    const runtime = Runtime.RUNTIMES[wanted] ?? Runtime.RUNTIMES[BROWSER];
    if (!runtime) {
      throw new IllegalArgumentError(`Runtime for the given ID cannot be found: ${wanted}`);
    }
    return runtime;
  }

  /** Makes this the runtime of all who ask without an id. */
  static set(id: string): void {
    config.setValue("qem.runtime.id", id);
  }

  static has(): boolean {
    return config.getOptString("qem.runtime.id") !== null;
  }
}

function detectContainer(): string | null {
  const { garrow, _osx, _win32, chrome } = globalThis as {
    garrow?: { phone?: unknown };
    _osx?: unknown;
    _win32?: unknown;
    chrome?: { app?: { runtime?: unknown } };
  };
  if (garrow?.phone) return "phone";
  if (_osx) return "osx";
  if (_win32) return "windows";
  return chrome?.app?.runtime ? "chrome" : null;
}
