import type {
  KeyHandler,
  KeyInterceptorService,
} from "../../services/keyboard/KeyInterceptorService";

/** Above the stack of panels, which the menu covers. */
const keyPriority = 3;

/** The panel that slides in over the screens: while it is open, they get neither focus nor keys. */
export class SlideMenu implements KeyHandler {
  private opener: Element | null = null;
  private isOpen = false;

  constructor(
    private readonly element: HTMLElement,
    private readonly keys: Pick<KeyInterceptorService, "register" | "unregister">,
    private readonly close: () => void,
  ) {}

  setOpen(open: boolean): void {
    if (open === this.isOpen) return;
    this.isOpen = open;
    this.element.classList.toggle("open", open);
    for (const sibling of this.element.parentElement?.children ?? []) {
      if (sibling !== this.element) sibling.toggleAttribute("inert", open);
    }
    if (open) {
      this.keys.register(this, keyPriority);
      this.opener = document.activeElement;
      this.element.querySelector("button")?.focus({ preventScroll: true });
    } else {
      this.keys.unregister(this);
      // A dialog that the menu opened keeps the focus.
      const hasFocus = this.element.contains(document.activeElement);
      if (hasFocus && this.opener instanceof HTMLElement) this.opener.focus();
      this.opener = null;
    }
  }

  handleKey(event: KeyboardEvent): boolean {
    if (event.key !== "Escape") return false;
    this.close();
    return true;
  }
}
