import { Component } from "@angular/core";
import { combineLatest, debounceTime, type Subscription } from "rxjs";
import type { Composition } from "@/composer/composition/Composition";
import { View2D } from "@/composer/model/View2D";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { sleep } from "@/zirca/async";
import { keepText } from "../../utils/keepText";
import { shakeAnimation } from "../ui/animations";
import { AbstractWarningIndicator, CHANGE_DEBOUNCE } from "./AbstractWarningIndicator";
import { badgeImports, badgeTemplate } from "./badgeTemplate";
import { collectPictureQualityMetrics, describeBadQuality } from "./pictureQuality";

const SHOWN_KEY = "vrx.qualityIndicator.shown";
/** In milliseconds. */
const OPENING_DELAY = 300;

/** Warns of pictures that are too small to print well. The first time in a session it explains itself unasked. */
@Component({
  selector: "print-quality-indicator",
  imports: [badgeImports],
  template: badgeTemplate(
    "hasPictures && badQuality",
    "app.printQualityIndicator.bad",
    `<p class="explanation" [style.font-size]="fontSizeClass">{{ qualityIndicatorItems.at(0)?.text }}</p>`,
  ),
  styleUrl: "./indicator.css",
  animations: [shakeAnimation],
  host: { "[class.bad-quality]": "badQuality" },
})
export class PrintQualityIndicator extends AbstractWarningIndicator {
  private composition: Composition | null = null;
  private printResolution: number | null = null;

  hasPictures = false;
  badQuality = false;
  qualityIndicatorItems: readonly { readonly text: string }[] = [];

  getCartItemSetterSubscription(cartItem: CompositionCartItem): Subscription {
    return combineLatest([cartItem.observeCompositionContent(), cartItem.observePrintResolution()])
      .pipe(debounceTime(CHANGE_DEBOUNCE))
      .subscribe(([composition, printResolution]) => {
        this.composition = composition;
        this.printResolution = printResolution;
        this.update();
      });
  }

  async update(): Promise<void> {
    const { view, composition, printResolution } = this;
    if (!composition || !printResolution) return;
    const judged = view instanceof View2D ? view : composition;
    const metrics = collectPictureQualityMetrics(judged, printResolution);
    this.hasPictures = metrics.some(({ isEmpty }) => !isEmpty);
    if (this.hasPictures) {
      const bad = metrics.filter(({ isBadQuality }) => isBadQuality);
      this.badQuality = bad.length > 0;
      const describe = () =>
        view
          ? describeBadQuality(bad)
          : nuvel.message("app.printQualityIndicator.popOver.multiplePages.bad");
      this.qualityIndicatorItems = this.badQuality ? [{ text: describe() }] : [];
    }
    this.markForCheck();
    this.openOverlay();
  }

  async openOverlay(): Promise<void> {
    await sleep(OPENING_DELAY);
    const trigger = this.overlayTrigger;
    if (this.isDestroyed || !trigger || !this.hasPictures || !this.badQuality) return;
    if (sessionStorage.getItem(SHOWN_KEY) !== null) return;
    keepText(sessionStorage, SHOWN_KEY, "true");
    // Opening what the user has opened already would close it.
    if (!trigger.overlay?.open) trigger.openOverlay();
  }
}
