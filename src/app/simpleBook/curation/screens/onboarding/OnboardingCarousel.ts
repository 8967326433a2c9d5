import { Component, contentChildren, inject, signal } from "@angular/core";
import type { SwipeEvent } from "@/vrx-ui/touch/SwipeableDirective";
import { SharedModule } from "../../../../shared/SharedModule";
import { OnboardingCard } from "./OnboardingCard";
import { OnboardingService } from "./OnboardingService";

/** Pixels that a swipe must go to turn the card. */
const SWIPE_DISTANCE = 50;

/** Its cards side by side, one in sight. */
@Component({
  selector: "curation-onboarding-carousel",
  imports: [SharedModule],
  template: `
    <div
      class="cards"
      uiSwipeable
      [style.translate]="shift() - 100 * index() + '%'"
      [style.transition-duration.ms]="duration()"
      (onSwipe)="handleSwipe($event)"
      (transitionend)="duration.set(0)"
    >
      <ng-content />
    </div>
    <label><input type="checkbox" (change)="toggleOnboardingStatus()" /> {{ "app.curation.onboarding.hide" | message }}</label>
    <div class="buttons">
      <button type="button" class="btn quiet" (click)="close()">{{ "app.curation.onboarding.skip" | message }}</button>
      <button type="button" class="btn" (click)="isLastCard() ? close() : next()">
        {{ (isLastCard() ? "app.curation.onboarding.start" : "app.curation.onboarding.next") | message }}
      </button>
    </div>
  `,
  styles: `
    :host { display: flex; flex-direction: column; height: 100%; overflow: clip; }
    .cards { flex: auto; display: flex; transition-property: translate; }
    label, .buttons { display: flex; align-items: center; justify-content: center; gap: var(--s3); padding: var(--s3); }
    .buttons { padding-bottom: var(--s8); }
  `,
})
export class OnboardingCarousel {
  private readonly onboarding = inject(OnboardingService);
  private readonly cards = contentChildren(OnboardingCard);

  readonly index = signal(0);
  /** How far the finger has pulled the cards, in percent. */
  protected readonly shift = signal(0);
  protected readonly duration = signal(0);

  protected handleSwipe({ moveVector: { x }, isFinished }: SwipeEvent): void {
    if (isFinished) {
      this.slideBy(Math.abs(x) > SWIPE_DISTANCE ? -Math.sign(x) : 0);
    } else {
      this.duration.set(0);
      this.shift.set((100 * x) / document.documentElement.clientWidth);
    }
  }

  private slideBy(step: number): void {
    const turns = step !== 0 && this.cards()[this.index() + step] !== undefined;
    this.duration.set(turns ? 200 : 100);
    this.shift.set(0);
    if (turns) this.index.update((index) => index + step);
  }

  next(): void {
    this.slideBy(1);
  }

  isLastCard(): boolean {
    return this.index() === this.cards().length - 1;
  }

  toggleOnboardingStatus(): void {
    this.onboarding.toggleOnboardingStatus();
  }

  close(): void {
    this.onboarding.hideOnboaring();
  }
}
