import type { Element, ViewPage } from "../../composition";

type PointerEvent = nuvel.ui.events.PointerEvent;

class ViewerEvent {
  constructor(private readonly pointerEvent: PointerEvent) {}

  getPointerEvent(): PointerEvent {
    return this.pointerEvent;
  }
}

class ElementEvent extends ViewerEvent {
  constructor(
    pointerEvent: PointerEvent,
    private readonly element: Element,
  ) {
    super(pointerEvent);
  }

  getElement(): Element {
    return this.element;
  }
}

export class ElementTappedEvent extends ElementEvent {}

export class ElementHeldEvent extends ElementEvent {}

export class VoidTappedEvent extends ViewerEvent {}

export class PageTappedEvent extends ViewerEvent {
  constructor(
    pointerEvent: PointerEvent,
    private readonly viewPage: ViewPage,
  ) {
    super(pointerEvent);
  }

  getViewPage(): ViewPage {
    return this.viewPage;
  }
}
