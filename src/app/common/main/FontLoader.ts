import { Component, Input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { unregisterDisabledFonts } from "../../vrx/startup/fonts";
import { vrxApp } from "../../vrx/VistrelXApp";

/** Registers the web fonts that the operator offers, once it knows the server's address. */
@downgrade()
@Component({ selector: "font-loader", template: "" })
export class FontLoader {
  private handled = false;

  @Input()
  set baseUrl(url: string | undefined) {
    if (url && !this.handled) this.loadFonts(url);
  }

  private async loadFonts(baseUrl: string): Promise<void> {
    const styleSheet = `${baseUrl}qem/webFonts/css`;
    const link = Object.assign(document.createElement("link"), {
      rel: "stylesheet",
      type: "text/css",
      href: styleSheet,
    });
    document.head.append(link);
    const origin = /^http.?:\/\/[^/]*/.exec(baseUrl)?.[0];
    const script = document.createElement("script");
    script.src = `${origin ? `${origin}/` : ""}qem-opdata/scripts/fonts.js`;
    document.body.append(script);

    console.debug("Registering default web fonts...");
    nuvel.fontRegistry.registerWebFont("Roboto", "");

    console.debug("Registering operator specific web fonts...");
    const names = await qem.get<readonly string[]>(`${baseUrl}qem/webFonts`);
    if (names.length > 0) {
      nuvel.fontRegistry.setSortOrder(nuvel.FontRegistry.SORTORDER_ALPHABETIC);
      nuvel.fontRegistry.filterFonts(names);
      for (const name of names) nuvel.fontRegistry.registerWebFont(name, styleSheet);
    }
    // Start-up has done so too, but this list may have come later and brought them back.
    unregisterDisabledFonts(vrxApp);
    this.handled = true;
  }
}
