/*
 * Wires up the curation: its routes, its store and the services behind its screens. The screens
 * ask for the abstract SDK and container, and the factories here choose the implementation, so
 * that a single token switches both together.
 */
import { InjectionToken, inject, NgModule } from "@angular/core";
import { StoreModule } from "@ngrx/store";
import { CurationRoutingModule } from "./CurationRoutingModule";
import { AbstractContainer } from "./sdk/AbstractContainer";
import { AbstractCurationSdk } from "./sdk/AbstractCurationSdk";
import { BatteryService } from "./sdk/BatteryService";
import { BypassSecurityPipe } from "./sdk/BypassSecurityPipe";
import { CurationDateFormatterPipe } from "./sdk/CurationDateFormatterPipe";
import { MockedContainer } from "./sdk/doubles/MockedContainer";
import { MockedCurationSdk } from "./sdk/doubles/MockedCurationSdk";
import { IosContainer } from "./sdk/IosContainer";
import { LoadAssetImagePipe } from "./sdk/LoadAssetImagePipe";
import { Storyo } from "./sdk/Storyo";
import { UrlStylePipe } from "./sdk/UrlStylePipe";
import { CurationService } from "./service/CurationService";
import { curationFeatureStore } from "./service/eventStore";

/** With true, made-up photos stand in for the device's. */
export const USE_MOCK = new InjectionToken<boolean>("USE_MOCK");

/** On iOS, a book can begin with the pictures that the device suggests. */
@NgModule({
  imports: [CurationRoutingModule, StoreModule.forRoot({}), curationFeatureStore],
  providers: [
    { provide: USE_MOCK, useValue: false },
    {
      provide: AbstractCurationSdk,
      // A factory runs in an injection context, so inject() works here. The choice is made when
      // the SDK is first asked for, and one instance then serves this injector.
      useFactory: () => (inject(USE_MOCK) ? new MockedCurationSdk() : new Storyo()),
    },
    {
      provide: AbstractContainer,
      // Follows the same token as the SDK; made-up photos need the container that belongs to them.
      useFactory: () => (inject(USE_MOCK) ? new MockedContainer() : new IosContainer()),
    },
    BatteryService,
    BypassSecurityPipe,
    CurationDateFormatterPipe,
    CurationService,
    LoadAssetImagePipe,
    UrlStylePipe,
  ],
})
export class CurationModule {}
