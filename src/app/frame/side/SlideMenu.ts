/** The panel that slides in over the screens: while it is open, they get neither focus nor keys. */
export class SlideMenu implements nuvel.ui.Layer {
  private opener: Element | null = null;
  private isOpen = false;

  constructor(
    readonly element: HTMLElement,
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
      nuvel.ui.layers.add(this);
      this.opener = document.activeElement;
      this.element.querySelector("button")?.focus({ preventScroll: true });
    } else {
      nuvel.ui.layers.remove(this);
      // A dialog that the menu opened keeps the focus.
      const hasFocus = this.element.contains(document.activeElement);
      if (hasFocus && this.opener instanceof HTMLElement) this.opener.focus();
      this.opener = null;
    }
  }

  end(): "ended" {
    this.close();
    return "ended";
  }
}
