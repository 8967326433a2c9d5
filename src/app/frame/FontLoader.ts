import { Component, Input } from "@angular/core";
import { downgrade } from "../utils/bridge/marks";
import { getWebFontsStyleSheet, registerWebFonts } from "../vrx/fonts";
import { vrxApp } from "../vrx/VistrelXApp";

/** Registers the web fonts that the operator offers, once it knows the server's URL. */
@downgrade()
@Component({ selector: "font-loader", template: "" })
export class FontLoader {
  private handled = false;

  @Input()
  set baseUrl(url: string | undefined) {
    if (!url || this.handled) return;
    // Older designs ask for them again.
    this.loadFonts(url).catch((error) => console.warn("The shop's fonts are not known:", error));
  }

  private async loadFonts(baseUrl: string): Promise<void> {
    const link = Object.assign(document.createElement("link"), {
      rel: "stylesheet",
      type: "text/css",
      href: getWebFontsStyleSheet(baseUrl),
    });
    document.head.append(link);
    const origin = /^http.?:\/\/[^/]*/.exec(baseUrl)?.[0];
    const script = document.createElement("script");
    script.src = `${origin ? `${origin}/` : ""}qem-opdata/scripts/fonts.js`;
    document.body.append(script);

    await registerWebFonts(vrxApp, baseUrl);
    this.handled = true;
  }
}
