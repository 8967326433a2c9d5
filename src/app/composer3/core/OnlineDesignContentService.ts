import { Injectable, inject } from "@angular/core";
import { BehaviorSubject } from "rxjs";
import type { BackgroundImage } from "@/composer/composition/background/BackgroundImage";
import type { Sticker } from "@/composer/composition/design/Sticker";
import type { Frame } from "@/composer/composition/frame/Frame";
import type { DesignCategory } from "@/composer/content/DesignCategory";
import { DesignContentService } from "@/composer/content/DesignContentService";
import { DesignedLayouts } from "@/composer/content/DesignedLayouts";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { VistrelXApp } from "../../vrx/VistrelXApp";

export enum DesignContentType {
  sticker,
  background,
  frame,
  layout,
}

export interface DesignContentByType {
  [DesignContentType.sticker]: Sticker[];
  [DesignContentType.background]: BackgroundImage[];
  [DesignContentType.frame]: Frame[];
  [DesignContentType.layout]: DesignedLayouts;
}

/** The service and each category hand out the kinds by the same names. */
const getters = {
  [DesignContentType.sticker]: "getStickers",
  [DesignContentType.background]: "getBackgrounds",
  [DesignContentType.frame]: "getFrames",
  [DesignContentType.layout]: "getLayouts",
} as const;

/** The service keeps a failure until it is reset. Customers get another try with the next panel they open. */
async function ask<T>(load: (service: DesignContentService) => Promise<T>): Promise<T> {
  const service = DesignContentService.getInstance();
  try {
    return await load(service);
  } catch (error) {
    service.reset();
    throw error;
  }
}

/** Hands out the retailer's stickers, backgrounds, frames and layouts: only those switched on, and only online. */
@Injectable({ providedIn: "root" })
export class OnlineDesignContentService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly deviceStatus = inject(DeviceStatusService);

  readonly stickersEnabled = this.isSwitchedOn("tenzoStickers");
  readonly designedBackgroundsEnabled = this.isSwitchedOn("tenzoDesignedBackgrounds");
  readonly framesEnabled = this.isSwitchedOn("tenzoFrames");
  readonly designedLayoutsEnabled = this.isSwitchedOn("tenzoDesignedLayouts");
  readonly deviceOnlineStatus$ = new BehaviorSubject(this.deviceStatus.getDeviceOnline());

  constructor() {
    this.deviceStatus.addOnlineListener((online) => this.deviceOnlineStatus$.next(online));
  }

  isOnline(): boolean {
    return this.deviceOnlineStatus$.value;
  }

  assertContentTypeEnabled(type: DesignContentType): boolean {
    switch (type) {
      case DesignContentType.sticker:
        return this.stickersEnabled;
      case DesignContentType.background:
        return this.designedBackgroundsEnabled;
      case DesignContentType.frame:
        return this.framesEnabled;
      case DesignContentType.layout:
        return this.designedLayoutsEnabled;
      default:
        throw new Error(`Handling for design type ${type} is not defined`);
    }
  }

  loadContent<Type extends DesignContentType>(type: Type): Promise<DesignContentByType[Type]>;
  async loadContent(type: DesignContentType): Promise<DesignContentByType[DesignContentType]> {
    if (this.isAvailable(type)) {
      return ask<DesignContentByType[typeof type]>((service) => service[getters[type]]());
    }
    return type === DesignContentType.layout ? new DesignedLayouts([]) : [];
  }

  /** Those that hold something of the kind. */
  async loadCategories(type: DesignContentType): Promise<DesignCategory[]> {
    if (!this.isAvailable(type)) return [];
    const categories = await ask((service) => service.getCategories());
    return categories.filter((category) => {
      const content = category[getters[type]]();
      return (content instanceof DesignedLayouts ? content.getAll() : content).length > 0;
    });
  }

  private isAvailable(type: DesignContentType): boolean {
    return this.isOnline() && this.assertContentTypeEnabled(type);
  }

  private isSwitchedOn(toggle: string): boolean {
    return this.vrxApp.getBrandingValue<boolean>(["featureToggles", toggle], false);
  }
}
