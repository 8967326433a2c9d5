import { Directive, EventEmitter, Input, Output } from "@angular/core";
import { createStyleClass } from "../branding/styleClass";
import { injectHostElement } from "../hostElement";
import { preventSelection } from "../pointer/presses";

/** A target that takes a carried item as a whole. It takes part where a container lists it in `uiDropzones`. */
@Directive({ selector: "[uiDropzone]", exportAs: "uiDropzone" })
export class DropzoneDirective {
  /** The zone's class while an item is over it. */
  @Input("uiDropzoneHoverEffect") hoverStyle = createStyleClass({
    "": { boxShadow: "inset 0 0 14px 4px black !important" },
  });
  /** The carried copy's class meanwhile. */
  @Input("uiDropzoneElementEffect") elementEffect = createStyleClass({
    "&&": { opacity: 0.3, transform: "scale(0.5) !important" },
  });
  @Output("uiDropzoneDrop") readonly onDrop = new EventEmitter<void>();

  readonly element = injectHostElement();
  isDropTarget = false;

  constructor() {
    preventSelection(this.element);
    Object.assign(this.element.style, { zIndex: "11", cursor: "grab" });
  }
}
