import "./utils/zones/zones";
import { NgModule, provideZoneChangeDetection } from "@angular/core";
import { getTestBed } from "@angular/core/testing";
import { BrowserTestingModule, platformBrowserTesting } from "@angular/platform-browser/testing";

/** Screens find out about changes as they do in the application. */
@NgModule({ providers: [provideZoneChangeDetection()] })
class ZoneModule {}

getTestBed().initTestEnvironment([BrowserTestingModule, ZoneModule], platformBrowserTesting());
