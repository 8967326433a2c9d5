import jQuery from "jquery";
import { Component } from "../component";
import { getMotionTime } from "../motion";

/** Milliseconds. */
const SLIDE_TIME = 150;

type State = "collapsed" | "expanding" | "expanded" | "collapsing";
const STATES: readonly State[] = ["collapsed", "expanding", "expanded", "collapsing"];

/** Opens and closes a part of itself, and tells of it under a name of its own. */
export abstract class Collapsible extends Component {
  /** Begins the names of the events that rise to the widget around it, as in "nodeExpanded". */
  protected abstract readonly eventPrefix: string;

  /** What slides open. */
  protected abstract getSlider(): HTMLElement;

  isExpanded(): boolean {
    return this.hasClass("expanded") || this.hasClass("expanding");
  }

  expand(): this {
    jQuery(this.getSlider()).finish();
    return this.hasClass("expanded") ? this : this.slide("expanding", "expanded");
  }

  collapse(): this {
    jQuery(this.getSlider()).finish();
    return this.hasClass("expanded") ? this.slide("collapsing", "collapsed") : this;
  }

  toggle(): this {
    return this.isExpanded() ? this.collapse() : this.expand();
  }

  /** The first state; markup can name "expanded". */
  protected initState(): void {
    if (!this.hasClass("expanded")) {
      this.showState("collapsed");
      this.getSlider().style.display = "none";
    }
  }

  private slide(during: State, after: State): this {
    this.setState(during);
    const finish = () => {
      if (!this.isDestroyed()) {
        this.setState(after);
      }
    };
    const slider = jQuery(this.getSlider());
    if (after === "expanded") {
      slider.slideDown(getMotionTime(SLIDE_TIME), finish);
    } else {
      slider.slideUp(getMotionTime(SLIDE_TIME), finish);
    }
    return this;
  }

  /** Its own listeners hear "expanded", those around it also whose it is. */
  private setState(state: State): void {
    this.showState(state);
    this.triggerHandler(state);
    if (!this.isDestroyed()) {
      this.trigger(this.eventPrefix + state.charAt(0).toUpperCase() + state.slice(1), this);
    }
  }

  private showState(state: State): void {
    for (const other of STATES) {
      this.toggleClass(other, other === state);
    }
  }
}
