import { Component, inject } from "@angular/core";
import { SharedModule } from "../../../../shared/SharedModule";
import { OnboardingCard } from "./OnboardingCard";
import { OnboardingCarousel } from "./OnboardingCarousel";
import { OnboardingService } from "./OnboardingService";

/** Tells what curation does, before its first use. */
@Component({
  selector: "curation-onboarding",
  imports: [OnboardingCard, OnboardingCarousel, SharedModule],
  template: `
    <curation-onboarding-carousel>
      @for (card of cards; track card) {
        <curation-onboarding-card>
          <ui-svg-icon [imageUrl]="'images/curation/' + card | assetUrl" [size]="96" />
          <p>{{ "app.curation.onboarding." + card | message }}</p>
        </curation-onboarding-card>
      }
    </curation-onboarding-carousel>
  `,
  styles: `
    :host { position: fixed; inset: 0; z-index: 92; background: var(--paper); }
    ui-svg-icon { color: var(--accent); }
    p { max-width: 22em; font-size: var(--t20); }
  `,
  host: { "(document:keydown.escape)": "close()" },
})
export class Onboarding {
  private readonly onboarding = inject(OnboardingService);
  protected readonly cards = [
    ...[1, 2, 3, 4, 5].map((n) => `onboarding${n}`),
    "feedback_onboarding",
  ];

  toggleOnboardingStatus(): void {
    this.onboarding.toggleOnboardingStatus();
  }

  close(): void {
    this.onboarding.hideOnboaring();
  }
}
