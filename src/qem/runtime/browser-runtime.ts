/*
 * Provides the runtime for a plain web page and enters it under its id as soon as the module is
 * loaded. Its services are created in `initialize`, once the document has been parsed; the file
 * system is fetched on demand instead.
 */
import { register } from "@/nuvel/core/registry";
import { Runtime } from "../core/runtime";
import type { PictureFileSystem } from "../io/file-system";
import { HybridPicture } from "../io/hybrid";
import { NuvelUiToaster } from "../notification/nuvel-ui-toaster";
import { DefaultPopupWindow } from "../popupwindow/default-popup-window";
import { BrowserUpdateService } from "../update/browser-update-service";
import { AbstractRuntime } from "./abstract-runtime";

/** A plain browser: the page itself shows toasts, and the server keeps what a container would keep. */
export class BrowserRuntime extends AbstractRuntime {
  static {
    register(this, "qem.runtime.BrowserRuntime");
  }

  static readonly ID = "browser";

  constructor() {
    super(BrowserRuntime.ID);
  }

  /** Pictures come behind the first screen. */
  override getFileSystem(): PictureFileSystem {
    // Works without `initialize`. While there is no file system yet, the field stays empty, the
    // base getter throws, and a later call looks again.
    this.fileSystem ??= HybridPicture.fileSystem as PictureFileSystem;
    return super.getFileSystem();
  }

  protected override async createServices(): Promise<void> {
    await documentReady();
    this.updateService = new BrowserUpdateService(this);
    this.toaster = new NuvelUiToaster();
    this.popupWindow = new DefaultPopupWindow();
  }
}

export function documentReady(): Promise<void> {
  return new Promise((resolve) => {
    // DOMContentLoaded doesn't fire again for a parsed document, so waiting for it then would
    // never end.
    if (document.readyState !== "loading") resolve();
    else document.addEventListener("DOMContentLoaded", () => resolve(), { once: true });
  });
}

Runtime.RUNTIMES[BrowserRuntime.ID] = new BrowserRuntime();
