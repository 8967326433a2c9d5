import { type ComponentRef, ElementRef, Injectable, inject } from "@angular/core";
import { firstValueFrom, merge, type Observable, Subject } from "rxjs";
import { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { DynamicComponentsService } from "../../shared/DynamicComponentsService";
import { TutorialBubbleContentComponent } from "../../shared/notices/TutorialBubbleContentComponent";
import { TutorialActions } from "../../shared/tutorial/TutorialActions";
import { TutorialHighlighter } from "../../shared/tutorial/TutorialHighlighter";
import { TutorialIntroComponent } from "../../shared/tutorial/TutorialIntroComponent";
import { keepText } from "../../utils/keepText";

/** The entries of the local storage that tell that a tour was done. */
export const TUTORIAL_KEYS = {
  PHOTOBOOK_WIZARD: "vrx.tutorial.photobookWizard",
  MOBILE_PHOTOMANAGER: "vrx.tutorial.mobilePhotoManager",
} as const;
type TutorialKey = (typeof TUTORIAL_KEYS)[keyof typeof TUTORIAL_KEYS];

export const HighlightedElementClass = "tutorial-highlighted";

/** Milliseconds between the dimming and the bubble. */
const BUBBLE_DELAY = 200;

export interface TutorialStep {
  readonly highlightedElement: HTMLElement | ElementRef<HTMLElement>;
  readonly tutorialText: string;
  /** Pixels. */
  readonly highlighterPadding?: number;
  /** Presses on the element reach it and don't end the step. True by default. */
  readonly allowElementInteraction?: boolean;
  /** Seconds. */
  readonly autoCloseTimeout?: number;
  /** No other follows that could be skipped. */
  readonly isLast?: boolean;
}

/** Runs guided tours: an intro, then steps that each dim everything but one element and explain it. */
@Injectable({ providedIn: "root" })
export class TutorialService {
  private readonly components = inject(DynamicComponentsService);

  tutorialActive = false;
  readonly onTutorialEnd$ = new Subject<void>();

  private introScreen: ComponentRef<TutorialIntroComponent> | null = null;
  private highlightedElement: HTMLElement | null = null;
  private highlighter: ComponentRef<TutorialHighlighter> | null = null;
  private highlightedInteractionAllowed = false;
  private tutorialPopover: ComponentRef<PopoverComponent> | null = null;
  private openingTimer?: number;
  private pointerDisconnector: AbortController | null = null;
  /** Also when the bubble goes before it has opened. */
  private readonly onPopoverGone$ = new Subject<void>();
  private readonly introLayer: nuvel.ui.Layer = {
    end: () => {
      this.endTutorial();
      return "ended";
    },
    getModalElement: () => this.introScreen?.location.nativeElement ?? null,
  };
  private readonly stepLayer: nuvel.ui.Layer = {
    end: () => {
      this.focusExplained();
      this.endTutorial();
      return "ended";
    },
    // Nothing else is lit, so that keys must reach nothing else.
    getModalElement: () =>
      (this.highlightedInteractionAllowed ? null : this.getBubble()) ?? this.highlightedElement,
  };

  isTutorialNeeded(key: TutorialKey): boolean {
    return localStorage.getItem(key) !== "true";
  }

  setTutorialDone(key: TutorialKey): void {
    keepText(localStorage, key, "true");
  }

  startTutorial(title: string, message: string): Promise<void> {
    this.tutorialActive = true;
    return this.showIntroScreen(title, message);
  }

  async endTutorial(): Promise<void> {
    this.closePopover();
    this.unhighlight();
    this.closeIntroScreen();
    this.tutorialActive = false;
    this.onTutorialEnd$.next();
  }

  /** Completes when the step is over, and at once while no tour is active. */
  async showTutorialForElement(step: TutorialStep): Promise<void> {
    if (!this.tutorialActive) return;
    const { highlightedElement: given, allowElementInteraction = true } = step;
    const element = given instanceof ElementRef ? given.nativeElement : given;
    this.highlightElement(element, allowElementInteraction, step.highlighterPadding);
    this.openPopoverAtElement(element, step.tutorialText, step.autoCloseTimeout, !step.isLast);
    await this.waitFor(this.onPopoverGone$);
    this.unhighlight();
  }

  private waitFor(event: Observable<void>): Promise<void> {
    return firstValueFrom(merge(event, this.onTutorialEnd$));
  }

  async showIntroScreen(title: string, message: string): Promise<void> {
    const intro = this.components.createComponent({
      componentType: TutorialIntroComponent,
      inputs: { title, message },
      forceDetectChanges: true,
    });
    this.introScreen = intro;
    intro.instance.onSkip.subscribe(() => this.endTutorial());
    this.appendToBody(intro);
    nuvel.ui.layers.add(this.introLayer);
    intro.location.nativeElement.querySelector("push-button")?.focus();
    await this.waitFor(intro.instance.onContinue);
    await this.closeIntroScreen();
  }

  async closeIntroScreen(): Promise<void> {
    const intro = this.introScreen;
    if (!intro) return;
    this.introScreen = null;
    nuvel.ui.layers.remove(this.introLayer);
    intro.instance.fadeOut().then(() => intro.destroy());
    await this.waitFor(intro.instance.afterClose);
  }

  highlightElement(element: HTMLElement, interactionAllowed: boolean, padding = 0): void {
    this.unhighlight();
    element.classList.add(HighlightedElementClass);
    this.highlightedElement = element;
    this.highlightedInteractionAllowed = interactionAllowed;
    this.highlighter = this.components.createComponent({
      componentType: TutorialHighlighter,
      inputs: { anchorElement: element, padding },
    });
    this.appendToBody(this.highlighter);
    nuvel.ui.layers.add(this.stepLayer);
    this.connectPointerHandler();
  }

  unhighlight(): void {
    this.highlightedElement?.classList.remove(HighlightedElementClass);
    const { highlighter } = this;
    highlighter?.instance.fadeOut().then(() => highlighter.destroy());
    this.highlightedElement = this.highlighter = null;
    this.highlightedInteractionAllowed = false;
    nuvel.ui.layers.remove(this.stepLayer);
    this.disconnectPointerHandler();
  }

  openPopoverAtElement(
    element: HTMLElement,
    text: string,
    autoCloseTimeout?: number,
    canSkip = false,
  ): void {
    const popover = this.createPopoverComponent(text, autoCloseTimeout, canSkip);
    this.tutorialPopover = popover;
    popover.instance.afterClose.subscribe(() => this.discardPopover(popover));
    this.openingTimer = window.setTimeout(() => {
      popover.instance.openAtElement(element);
      // Above its own bubble, which is a layer as well: keys are for the topmost.
      nuvel.ui.layers.add(this.stepLayer);
      this.focusBubble(text);
    }, BUBBLE_DELAY);
  }

  private getBubble(): HTMLElement | null {
    return this.tutorialPopover?.instance.getOverlayElement() ?? null;
  }

  /** Not the element itself: on a touch screen, a text field would bring up the keyboard over the tour. */
  private focusBubble(text: string): void {
    const bubble = this.getBubble();
    if (!bubble) return;
    bubble.setAttribute("role", "dialog");
    bubble.ariaLabel = text;
    bubble.tabIndex = -1;
    bubble.focus({ preventScroll: true });
  }

  createPopoverComponent(
    text: string,
    autoClose?: number,
    canSkip = false,
  ): ComponentRef<PopoverComponent> {
    const content = this.components.createComponent({
      componentType: TutorialBubbleContentComponent,
      inputs: { text },
      forceDetectChanges: true,
    });
    const actions = this.components.createComponent({
      componentType: TutorialActions,
      inputs: { canSkip },
      forceDetectChanges: true,
    });
    actions.instance.onSkip.subscribe(() => this.endTutorial());
    const parts = [content, actions];
    const popover = this.components.createComponent({
      componentType: PopoverComponent,
      inputs: { autoClose, hasBackdrop: false },
      childNodes: [parts.map(({ location }) => location.nativeElement)],
      forceDetectChanges: true,
    });
    popover.onDestroy(() => {
      for (const part of parts) part.destroy();
    });
    return popover;
  }

  async closePopover(): Promise<void> {
    const popover = this.tutorialPopover;
    if (!popover) return;
    clearTimeout(this.openingTimer);
    if (popover.instance.open) {
      popover.instance.close();
      await this.waitFor(popover.instance.afterClose);
    }
    this.discardPopover(popover);
  }

  private discardPopover(popover: ComponentRef<PopoverComponent>): void {
    if (popover !== this.tutorialPopover) return;
    this.tutorialPopover = null;
    popover.destroy();
    this.onPopoverGone$.next();
  }

  appendToBody(component: ComponentRef<unknown>): void {
    document.body.append(component.location.nativeElement);
  }

  handlePointerDown(event: MouseEvent | TouchEvent): void {
    const touch = "touches" in event ? event.touches[0] : null;
    const { x, y } = touch ? { x: touch.pageX, y: touch.pageY } : (event as MouseEvent);
    const holds = (element?: HTMLElement | null) => {
      const box = element?.getBoundingClientRect();
      return !!box && x >= box.left && x <= box.right && y >= box.top && y <= box.bottom;
    };
    if (holds(this.getBubble())) return;
    if (this.highlightedInteractionAllowed && holds(this.highlightedElement)) return;
    event.stopPropagation();
    this.closePopover();
  }

  connectPointerHandler(): void {
    this.pointerDisconnector = new AbortController();
    const options = { capture: true, signal: this.pointerDisconnector.signal };
    const presses = window.PointerEvent
      ? (["pointerdown"] as const)
      : (["mousedown", "touchstart"] as const);
    for (const type of presses) {
      document.addEventListener(type, (event) => this.handlePointerDown(event), options);
    }
    document.addEventListener("keydown", (event) => this.handleKey(event), options);
  }

  /** Enter and Space lead on. What is pressed with them in the lit element happens too. */
  private handleKey(event: KeyboardEvent): void {
    const target = event.target as HTMLElement;
    const isWriting = event.isComposing || target.matches("input[type=text], textarea");
    if (event.key !== "Enter" && (event.key !== " " || isWriting)) return;
    if (target.matches("tutorial-actions > .skip")) return;
    const isForElement =
      this.highlightedInteractionAllowed && this.highlightedElement?.contains(target);
    if (!isForElement) {
      event.preventDefault();
      event.stopPropagation();
    }
    this.leadOnByKey();
  }

  private leadOnByKey(): void {
    this.focusExplained();
    this.closePopover();
  }

  /** The Tab key goes on from the element that was explained. */
  private focusExplained(): void {
    const element = this.highlightedElement;
    if (element && !element.contains(document.activeElement)) {
      nuvel.ui.findTabStops(element)[0]?.focus();
    }
  }

  disconnectPointerHandler(): void {
    this.pointerDisconnector?.abort();
    this.pointerDisconnector = null;
  }
}
