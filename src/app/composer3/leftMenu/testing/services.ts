import type { Type } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { BehaviorSubject } from "rxjs";
import { onTestFinished } from "vitest";
import { Composer3Service } from "../../core/Composer3Service";
import { OnlineDesignContentService } from "../../core/OnlineDesignContentService";

/** A panel's service in an editor that is online, with the given members of its two neighbours. */
export function createService<Service>(
  type: Type<Service>,
  composer3: Partial<Composer3Service> = {},
  content: Partial<OnlineDesignContentService> = {},
): Service {
  const { deviceOnlineStatus$ = new BehaviorSubject(true) } = content;
  const isOnline = () => deviceOnlineStatus$.value;
  onTestFinished(() => void TestBed.resetTestingModule());
  TestBed.configureTestingModule({
    providers: [
      { provide: Composer3Service, useValue: composer3 },
      {
        provide: OnlineDesignContentService,
        useValue: { ...content, deviceOnlineStatus$, isOnline },
      },
    ],
  });
  return TestBed.inject(type);
}
