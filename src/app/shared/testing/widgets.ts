import { provideHttpClient } from "@angular/common/http";
import type { Provider, Type } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { onTestFinished } from "vitest";
import { render } from "@/vrx-ui/testing/driver";
import "@/locales/fr";
import "../../styles/application.css";
import { createApp } from "../../testing/application";
import type { Branding } from "../../vrx/preferences/PreferencesFile";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** A screen of shared widgets in the page, with the application's texts and style sheet. */
export function renderWidgets<T>(
  screen: Type<T>,
  { branding = {}, providers = [] }: { branding?: Branding; providers?: Provider[] } = {},
) {
  nuvel.setLocale("fr");
  nuvel.setMessages(nuvel.localizedMessages["fr"]!);
  onTestFinished(() => void TestBed.resetTestingModule());
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: VistrelXApp, useValue: createApp({ branding }) },
      ...providers,
    ],
  });
  return render(screen);
}
