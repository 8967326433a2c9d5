import { createHTML, loadHTML } from "./document";
import { Element } from "./Element";

// Typed as a bare list, since the class-level `from` differs from that of arrays.
const List = Array as new () => Element[];

/** A list of wrapped elements, with operations on all of them. */
export class Elements extends List {
  /** What `map`, `filter` and the like give is an ordinary list. */
  static get [Symbol.species](): ArrayConstructor {
    return Array;
  }

  static from(elements: Iterable<HTMLElement> | ArrayLike<HTMLElement>): Elements {
    const list = new Elements();
    for (const element of Array.from(elements)) list.push(Element.from(element));
    return list;
  }

  /** Leaves out texts, comments and elements that are not HTML. */
  static fromNodeList(nodes: Iterable<Node> | ArrayLike<Node>): Elements {
    return Elements.from(Array.from(nodes).filter((node) => node instanceof HTMLElement));
  }

  static fromString(html: string): Elements {
    return Elements.fromNodeList(createHTML(html).body.children);
  }

  static async fromFile(file: string): Promise<Elements> {
    return Elements.fromNodeList((await loadHTML(file)).body.children);
  }

  static fromClass(className: string): Elements {
    return Elements.fromNodeList(document.getElementsByClassName(className));
  }

  static select(selector: string): Elements {
    return Elements.fromNodeList(document.querySelectorAll(selector));
  }

  remove(): this {
    for (const element of this) element.remove();
    return this;
  }

  addClass(name: string): this {
    for (const element of this) element.addClass(name);
    return this;
  }

  removeClass(name: string): this {
    for (const element of this) element.removeClass(name);
    return this;
  }

  toggleClass(name: string, state?: boolean | null): this {
    for (const element of this) element.toggleClass(name, state);
    return this;
  }
}
