/*
 * Stacks titled sections and gives the open one the height that the titles leave. A press on a
 * title toggles its section, which first collapses its siblings and then slides open through
 * Collapsible. The state events that rise from the sections make the accordion lay itself out
 * again, as do a resize and a change of children.
 */
import { register } from "../../core/registry";
import { Component } from "../component";
import { Collapsible } from "./collapsible";
import { createTitle, ensureChild } from "./title";

/** A title and the content that its press opens. */
export class AccordionSection extends Collapsible {
  static {
    register(this, "nuvel.ui.AccordionSection");
  }

  /**
   * Collapsible appends the state, so "section" becomes "sectionExpanded", one of the names that
   * Accordion listens for.
   */
  protected readonly eventPrefix = "section";
  private readonly title: Component;
  private readonly content: Component;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.title = createTitle(ensureChild(this.element, "h1"), () => this.toggle());
    this.content = Component.fromElement(ensureChild(this.element, "div"));
    // This has to follow the content, because it may hide the element that getSlider takes from
    // there.
    this.initState();
  }

  protected override createElement(): HTMLElement {
    return document.createElement("li");
  }

  getTitle(): Component {
    return this.title;
  }

  getContent(): Component {
    return this.content;
  }

  protected override getSlider(): HTMLElement {
    return this.content.getElement();
  }

  /** The others give up their room. */
  override expand(): this {
    const accordion = this.getParent();
    // A section that is open or opening skips the loop, which would otherwise close the section
    // itself. A sibling caught while opening first finishes its slide, then collapses.
    if (!this.isExpanded() && accordion instanceof Accordion) {
      for (const section of accordion.getSections()) {
        section.collapse();
      }
    }
    return super.expand();
  }
}

/** Sections of which at most one shows its content, in all the room that the titles leave. */
export class Accordion extends Component {
  static {
    register(this, "nuvel.ui.Accordion");
  }

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.onResize().add(this.updateLayout, this);
    this.onChildrenModified().add(this.updateLayout, this);
    for (const type of ["sectionExpanded", "sectionCollapsed"]) {
      this.on(type, (event) => {
        // An accordion around this one must not take the event for one of its own sections.
        event.stopPropagation();
        this.updateLayout();
      });
    }
    this.updateLayout();
  }

  protected override createElement(): HTMLElement {
    return document.createElement("ul");
  }

  getSections(): AccordionSection[] {
    return Component.fromElements(this.container.children, AccordionSection);
  }

  updateLayout(): void {
    const sections = this.getSections();
    const height = this.getHeight();
    const titlesHeight = sections.reduce(
      (sum, section) => sum + section.getTitle().getOuterHeight(),
      0,
    );
    let neededHeight = titlesHeight;
    for (const section of sections) {
      const content = section.getContent();
      // Closed sections are sized too. With a height of 300 and titles of 60, each content gets
      // 240, or its minimum height if that is more.
      content.setOuterHeight(Math.max(content.getMinHeight(), height - titlesHeight));
      neededHeight += section.isExpanded() ? content.getMinHeight() : 0;
    }
    // With a height of 100, titles of 60 and an open content of at least 80, 140 are needed and
    // the accordion scrolls.
    this.element.style.overflow = height > neededHeight ? "hidden" : "auto";
    this.toggleClass("collapsed", !sections.some((section) => section.isExpanded()));
  }
}
