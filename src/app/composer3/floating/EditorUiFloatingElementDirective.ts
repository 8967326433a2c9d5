import { type AfterViewInit, Directive, Input, type OnDestroy, output } from "@angular/core";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { Element } from "@/zirca-ui/Element";
import "./floating.css";

const DIRECTIONS_BY_CLASS = {
  "EditorUI-floatingTop": ["NORTH_WEST", "NORTH", "NORTH_EAST"],
  "EditorUI-floatingBottom": ["SOUTH_WEST", "SOUTH", "SOUTH_EAST"],
  "EditorUI-floatingLeft": ["NORTH_WEST", "WEST", "SOUTH_WEST"],
  "EditorUI-floatingRight": ["NORTH_EAST", "EAST", "SOUTH_EAST"],
  "EditorUI-floatingCenter": ["NORTH", "SOUTH"],
};

/** Pins a control to an edge or a corner of the editor's main content. */
@Directive({
  selector: "[editorUiFloatingElement]",
  host: { "[class.EditorUI-floatingIncreasedGap]": "editorUiFloatingIncreasedGap" },
})
export class EditorUiFloatingElementDirective implements AfterViewInit, OnDestroy {
  private readonly host = injectHostElement();
  private readonly resizes = Element.from(this.host).onResize.subscribe(() => this.update());
  private direction = "";

  /** Lifts a control at the bottom above another. */
  @Input() editorUiFloatingIncreasedGap = false;
  readonly onUpdate = output();

  /** Such as "south_east", in any case. */
  @Input()
  set editorUiFloatingElement(direction: string) {
    this.direction = direction.toUpperCase();
    this.update();
  }

  ngAfterViewInit(): void {
    this.update();
  }

  ngOnDestroy(): void {
    this.resizes.unsubscribe();
  }

  update(): void {
    const { classList, style } = this.host;
    classList.add("EditorUI-floating");
    for (const [name, directions] of Object.entries(DIRECTIONS_BY_CLASS)) {
      classList.toggle(name, directions.includes(this.direction));
    }
    style.left = classList.contains("EditorUI-floatingCenter")
      ? `calc(50% - ${this.host.getBoundingClientRect().width / 2}px)`
      : "";
    this.onUpdate.emit();
  }
}
